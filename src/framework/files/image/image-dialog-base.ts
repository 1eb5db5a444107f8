import { Directive, signal } from '@angular/core';
import { FormControl } from '@angular/forms';
import type { ViewMode } from '@framework/view-config/view-config';
import { injectFileActionNames } from '../file-action-names';
import { FileDialogBase } from '../file-dialog-base';
import type { WebcamDialogData } from './image-dialog-data';
import { aspectRatioOf } from './image-shape';

/** A dialog that makes one image, and closes with it as a JPEG data URL. */
@Directive()
export abstract class ImageDialogBase<D extends WebcamDialogData> extends FileDialogBase<D> {
  readonly imageType = this.data.imageType || this.labelOf('imageType') || 'panoramic';
  readonly aspectRatio = aspectRatioOf(this.imageType);

  protected readonly names = injectFileActionNames();
  protected readonly image = signal('');

  /** Removes the fields of the opener's view, whose rules would keep the user from confirming. */
  override setInitialValueCheck(): void {
    const form = this.form();
    for (const key of Object.keys(form.controls)) form.removeControl(key, { emitEvent: false });
    form.addControl('controller', new FormControl(''));
    super.setInitialValueCheck();
  }

  override async submit(): Promise<void> {
    this.ownDialog.close(this.image());
  }

  /** Keeps the image. The form is dirty while there is one, so that Escape asks before closing. */
  protected hold(image: string): void {
    this.image.set(image);
    this.form().patchValue({ controller: image });
    if (image) this.form().markAsDirty();
    else this.form().markAsPristine();
  }

  /**
   * Reads a label from the part of the opener's view for the opener's `mode`. `getLabel` may read
   * another part: see `FileDialogData.id`.
   */
  protected labelOf(key: string): string | undefined {
    return this.data.viewConfig?.[this.data.mode.toLowerCase() as ViewMode]?.[key]?.label;
  }
}
