import { Directive } from '@angular/core';
import { FileDialogBase } from '../file-dialog-base';
import { filesIn, isImage } from '../file-facts';
import type { UploaderDialogData } from './uploader-dialog-data';
import { labelIfVisible } from '@framework/screens/dialogs/dialog-frame';

/** A dialog around one list of files. It has no result: the files live in the opener's control. */
@Directive()
export abstract class AttachDialogBase extends FileDialogBase<UploaderDialogData> {
  protected readonly labelIfVisible = labelIfVisible;
  /** The images that a reader sees in full above the list. */
  protected readonly imageFiles =
    this.mode() === 'view' ? filesIn(this.data.controller.value).filter(isImage) : [];

  override onFileAccept(files?: File[]): void {
    this.data.controller.markAsDirty();
    super.onFileAccept(files);
  }

  override onFileRemove(files?: File[]): void {
    this.data.controller.markAsDirty();
    super.onFileRemove(files);
  }
}
