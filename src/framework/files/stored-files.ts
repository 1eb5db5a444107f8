import { inject, signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { FormReads } from '@framework/screens/bases/form-reads';
import { filesIn } from './file-facts';
import { KelNgUiFileService } from './file-service';
import type { ProcessId, WfmDocument } from './wfm-document';

/** The links of the stored files that a control has been given. Whatever else it holds is the user's. */
const given = new WeakMap<AbstractControl, Set<string>>();

interface Target {
  control: AbstractControl;
  /** Off: a file that the user adds takes the place of those that are stored. */
  multiple: boolean;
  /** What the form calls these files. */
  name: string;
}

/**
 * Puts a process's files into a control, beside those that the user has added. Make it in an injection
 * context.
 */
export class StoredFiles {
  readonly #service = inject(KelNgUiFileService);
  readonly #latest = new Latest();

  readonly #lost = signal<{ unread: WfmDocument[]; target: Target } | undefined>(undefined);

  readonly documents = signal<WfmDocument[]>([]);
  /** Which documents there are is still being read. */
  readonly isListing = signal(false);

  constructor(readonly tell: (documents: WfmDocument[]) => void = () => {}) {}

  /** What the control lacks since it could not be read; an empty list when not even the names are known. */
  readonly unread = (): WfmDocument[] | undefined => {
    const lost = this.#lost();
    return lost && !isReplaced(lost.target) ? lost.unread : undefined;
  };

  load(wfProcId: ProcessId, target: Target): void {
    const { control, multiple, name } = target;
    const read = () => this.#read(wfProcId, target);
    // A save replaces what is stored, so its form waits until all of that has come.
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
    // A list that could not be read is not an empty one: hosts would wipe their description.
    if (complete || documents.length) this.tell(documents);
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

/** Stored files that the control has already held, and the user has taken out, stay out. */
function fill(control: AbstractControl, links: string[], files: File[]): void {
  const former = control.dirty ? given.get(control) : undefined;
  const added = control.dirty ? filesIn(control.value) : [];
  given.set(control, new Set([...(former ?? []), ...links]));
  control.setValue([...files.filter((_, index) => !former?.has(links[index])), ...added]);
}
