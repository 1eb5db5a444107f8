import { computed, Directive, signal } from '@angular/core';
import { controlState } from '../control-state';
import { FileDialogBase } from '../file-dialog-base';
import { filesIn, isImage } from '../file-facts';
import type { UploaderDialogData } from './uploader-dialog-data';
import { labelIfVisible } from '@framework/screens/dialogs/dialog-frame';

/** A dialog around one list of files. It has no result: the files live in the opener's control. */
@Directive()
export abstract class AttachDialogBase extends FileDialogBase<UploaderDialogData> {
  protected readonly labelIfVisible = labelIfVisible;
  readonly #control = controlState(signal(this.data.controller));
  /** The images that a reader sees in full above the list. They may come later. */
  protected readonly imageFiles = computed(
    () => (this.mode() === 'view' ? filesIn(this.#control().value).filter(isImage) : []),
    {
      equal: (one, other) => one.length === other.length && one.every((it, at) => it === other[at]),
    },
  );

  /** Closing loses nothing, so Escape and a press beside the dialog ask no more than its button. */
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
