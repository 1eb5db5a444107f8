import { computed, Directive, signal } from '@angular/core';
import { controlState } from '../control-state';
import { FileDialogBase } from '../file-dialog-base';
import { filesIn, isImage } from '../file-facts';
import type { UploaderDialogData } from './uploader-dialog-data';
import { labelIfVisible } from '@framework/screens/dialogs/dialog-frame';

/** A dialog with a list of files. It has no result, but changes the opener's control directly. */
@Directive()
export abstract class AttachDialogBase extends FileDialogBase<UploaderDialogData> {
  protected readonly labelIfVisible = labelIfVisible;
  readonly #control = controlState(signal(this.data.controller));
  /** In view mode, the images to show in full above the list. They may still be loading. */
  protected readonly imageFiles = computed(
    () => (this.mode() === 'view' ? filesIn(this.#control().value).filter(isImage) : []),
    {
      equal: (one, other) => one.length === other.length && one.every((it, at) => it === other[at]),
    },
  );

  /** Closes without a question, also after Escape or a click beside the dialog: nothing is lost. */
  override close(): void {
    this.closeD();
  }

  override onFileAccept(files?: File[]): void {
    this.data.controller.markAsDirty();
    super.onFileAccept(files);
  }

  override onFileRemove(files?: File[]): void {
    this.data.controller.markAsDirty();
    super.onFileRemove(files);
  }
}
