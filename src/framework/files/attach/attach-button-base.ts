import type { ComponentType } from '@angular/cdk/portal';
import {
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  output,
  signal,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { injectDialog } from '@core/inject-dialog';
import type { ViewConfig } from '@framework/view-config/view-config';
import { Latest } from '@core/latest';
import { controlState } from '../control-state';
import { injectFileActionNames } from '../file-action-names';
import { controlOrOwn, type Setting } from '../file-settings';
import { KelNgUiFileService } from '../file-service';
import type { ProcessId, WfmDocument } from '../wfm-document';
import type { UploaderDialogData } from './uploader-dialog-data';

/** Loads a workflow process's documents into a control, and opens a dialog on that control. */
@Directive({ host: { '[attr.id]': 'null' } })
export abstract class AttachButtonBase implements OnChanges {
  readonly id = input<string | null>();
  readonly label = input<Setting>();
  /** The view for the dialog. `UploaderDialogData` lists the keys that it must hold. */
  readonly viewConfig = input<ViewConfig | null>();
  readonly controller = input(controlOrOwn(null), { transform: controlOrOwn });
  readonly mode = input('');
  readonly wfProcId = input<ProcessId>();
  readonly docsChange = output<WfmDocument[]>();

  readonly docs = signal<WfmDocument[]>([]);
  /** Every file of the process has arrived. */
  readonly complete = signal(false);
  /** What could not be read; an empty list when not even the names are known. */
  protected readonly unread = signal<WfmDocument[] | undefined>(undefined);

  protected abstract readonly dialog: ComponentType<unknown>;
  protected readonly control = controlState(this.controller);
  protected readonly shown = computed(
    () => this.mode() !== 'view' || this.docs().length > 0 || !!this.unread(),
  );
  protected readonly iconClass = computed(() =>
    this.control().valid || this.control().disabled ? 'has-files' : 'no-files',
  );
  protected readonly name = computed(() => {
    const part = this.viewConfig()?.[this.mode() === 'view' ? 'view' : 'edit'];
    return this.label() || part?.['attachBtn']?.label || this.#names().attachments;
  });

  readonly #names = injectFileActionNames();
  readonly #documents = inject(KelNgUiFileService);
  readonly #dialogs = injectDialog();
  readonly #destroyRef = inject(DestroyRef);
  readonly #loads = new Latest();
  #hasLoaded = false;

  ngOnChanges(changes: SimpleChanges): void {
    if (!this.#hasLoaded || changes['mode'] || changes['wfProcId'] || changes['controller']) {
      void this.#load();
    }
  }

  openUploader(): void {
    const data: UploaderDialogData = {
      wfProcId: this.wfProcId(),
      viewConfig: this.viewConfig(),
      mode: this.mode(),
      controller: this.controller(),
      unread: this.unread,
      readAgain: () => void this.#load(),
    };
    this.#dialogs.open(this.dialog, { data });
  }

  /** Sets the control back to the process's files: what was added since is dropped. */
  async #load(): Promise<void> {
    const isLatest = this.#loads.begin();
    // Drawn anew in a form that was hidden, as during a save: the user's files are still in the control.
    const resumed = (!this.#hasLoaded || !!this.unread()) && this.controller().dirty;
    this.#hasLoaded = true;
    const { documents, files, complete, unread } = await this.#documents.getAttachments(
      this.wfProcId(),
    );
    if (!isLatest() || this.#destroyRef.destroyed) return;
    this.docs.set(documents);
    this.complete.set(complete);
    this.unread.set(complete ? undefined : unread);
    // A list that could not be read is not an empty one: hosts would wipe their description.
    if (complete || documents.length) this.docsChange.emit(documents);
    if (!resumed) this.controller().setValue(files);
  }
}
