import type { ComponentType } from '@angular/cdk/portal';
import {
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  output,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { injectDialog } from '@core/inject-dialog';
import type { ViewConfig } from '@framework/view-config/view-config';
import { controlState } from '../control-state';
import { injectFileActionNames } from '../file-action-names';
import { controlOrOwn, type Setting } from '../file-settings';
import { StoredFiles } from '../stored-files';
import type { ProcessId, WfmDocument } from '../wfm-document';
import type { UploaderDialogData } from './uploader-dialog-data';

/** Loads a workflow process's documents into a control, and opens a dialog on that control. */
@Directive({ host: { '[attr.id]': 'null' } })
export abstract class AttachButtonBase implements OnChanges {
  readonly id = input<string | null>();
  readonly label = input<Setting>();
  /** The view for the dialog. `UploaderDialogData` lists the keys that it must contain. */
  readonly viewConfig = input<ViewConfig | null>();
  readonly controller = input(controlOrOwn(null), { transform: controlOrOwn });
  readonly mode = input('');
  readonly wfProcId = input<ProcessId>();
  readonly docsChange = output<WfmDocument[]>();

  readonly #stored = new StoredFiles((documents) => {
    if (!this.#destroyRef.destroyed) this.docsChange.emit(documents);
  });
  readonly docs = this.#stored.documents;
  protected readonly unread = this.#stored.unread;

  protected abstract readonly dialog: ComponentType<unknown>;
  protected readonly control = controlState(this.controller);
  /**
   * In the mode "view", true while the list is loading. The button shows meanwhile: without it, the
   * user would think that nothing is attached.
   */
  protected readonly isListing = computed(() => this.mode() === 'view' && this.#stored.isListing());
  protected readonly shown = computed(
    () => this.mode() !== 'view' || this.isListing() || this.docs().length > 0 || !!this.unread(),
  );
  protected readonly iconClass = computed(() =>
    this.control().valid || this.control().disabled ? 'has-files' : 'no-files',
  );
  protected readonly name = computed(() => {
    const part = this.viewConfig()?.[this.mode() === 'view' ? 'view' : 'edit'];
    return this.label() || part?.['attachBtn']?.label || this.#names().attachments;
  });

  readonly #names = injectFileActionNames();
  readonly #dialogs = injectDialog();
  readonly #destroyRef = inject(DestroyRef);

  ngOnChanges({ mode, wfProcId, controller }: SimpleChanges): void {
    // In a new mode, only the process's own files show: those that the user has added are dropped.
    if (mode && !mode.firstChange) this.controller().markAsPristine();
    if (mode || wfProcId || controller) this.#load();
  }

  openUploader(): void {
    const data: UploaderDialogData = {
      wfProcId: this.wfProcId(),
      viewConfig: this.viewConfig(),
      mode: this.mode(),
      controller: this.controller(),
      unread: this.unread,
      readAgain: () => this.#load(),
    };
    this.#dialogs.open(this.dialog, { data });
  }

  #load(): void {
    this.#stored.load(this.wfProcId(), {
      control: this.controller(),
      multiple: !!this.viewConfig()?.insert['upload']?.multiple,
      name: this.name(),
    });
  }
}
