import { inject, signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { FormReads } from '@framework/screens/bases/form-reads';
import { filesIn } from './file-facts';
import { KelNgUiFileService } from './file-service';
import type { ProcessId, WfmDocument } from './wfm-document';

/** For each control, the links of the stored files loaded into it. The user added all others. */
const given = new WeakMap<AbstractControl, Set<string>>();

interface Target {
  control: AbstractControl;
  /** If false, a file that the user adds replaces the stored ones. */
  multiple: boolean;
  /** The name of these files in the form's messages. */
  name: string;
}

/**
 * Loads a process's files into a control, in addition to those that the user has added. Create it
 * in an injection context.
 */
export class StoredFiles {
  readonly #service = inject(KelNgUiFileService);
  readonly #latest = new Latest();

  readonly #lost = signal<{ unread: WfmDocument[]; target: Target } | undefined>(undefined);

  readonly documents = signal<WfmDocument[]>([]);
  /** Whether the list of documents is still loading. */
  readonly isListing = signal(false);

  constructor(readonly onDocuments: (documents: WfmDocument[]) => void = () => {}) {}

  /**
   * The documents that the control lacks, because they could not be read. An empty list if not even
   * their names are known, and `undefined` if nothing is missing.
   */
  readonly unread = (): WfmDocument[] | undefined => {
    const lost = this.#lost();
    return lost && !isReplaced(lost.target) ? lost.unread : undefined;
  };

  load(wfProcId: ProcessId, target: Target): void {
    const { control, multiple, name } = target;
    const read = () => this.#read(wfProcId, target);
    // A save replaces all stored files, so the form can't be saved until they have all been loaded.
    const reads = FormReads.of(control);
    reads.drop(control);
    if (!wfProcId || isReplaced(target)) return void read().catch(nothingIfUnread);
    reads.ask({ owner: control, target: multiple ? this : control, name }, read);
  }

  async #read(wfProcId: ProcessId, target: Target): Promise<void> {
    const isLatest = this.#latest.begin();
    this.isListing.set(true);
    const list = (documents: WfmDocument[]) => {
      if (!isLatest()) return;
      this.documents.set(documents);
      this.isListing.set(false);
    };
    const reading = this.#service.getAttachments(wfProcId, list);
    const { documents, files, complete, unread } = await reading;
    if (!isLatest()) return;
    this.#lost.set(complete ? undefined : { unread, target });
    // If the list could not be read, don't report it as empty: the screen would clear the
    // documents' description.
    if (complete || documents.length) this.onDocuments(documents);
    if (!isReplaced(target)) {
      const arrived = documents.filter((it) => it.link && !unread.includes(it));
      fill(
        target.control,
        arrived.map(({ link }) => link),
        files,
      );
    }
    if (!complete) throw new ReadFailure('A stored file is missing');
  }
}

function isReplaced({ control, multiple }: Target): boolean {
  return !multiple && control.dirty;
}

/** Writes the stored files into the control, but not those that the user has removed from it. */
function fill(control: AbstractControl, links: string[], files: File[]): void {
  const former = control.dirty ? given.get(control) : undefined;
  const added = control.dirty ? filesIn(control.value) : [];
  given.set(control, new Set([...(former ?? []), ...links]));
  control.setValue([...files.filter((_, index) => !former?.has(links[index])), ...added]);
}
