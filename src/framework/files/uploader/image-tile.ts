import { Component, computed, effect, input, signal } from '@angular/core';
import { FormControl, type AbstractControl } from '@angular/forms';
import { MatIcon } from '@angular/material/icon';
import { readDataUrl } from '@device/data-url';
import { FormBase } from '@framework/screens/bases/form-base';
import type { UploaderDialogData } from '../attach/uploader-dialog-data';
import { controlState } from '../control-state';
import { injectFileActionNames } from '../file-action-names';
import { filesIn } from '../file-facts';
import { controlOrOwn } from '../file-settings';
import { cssImage, shapeClasses } from '../image/image-shape';

/**
 * Shows the first file of a control as a picture. Except in the mode "view", a click lets the user
 * change it.
 */
@Component({
  selector: 'kel-ng-ui-file-crop-img',
  imports: [MatIcon],
  templateUrl: './image-tile.html',
  styleUrl: '../image/image-tile.scss',
  host: { '[attr.id]': 'null' },
})
export class KelNgUiFileCropImg extends FormBase {
  readonly controller = input(new FormControl<File[]>([]) as AbstractControl, {
    transform: controlOrOwn,
  });

  readonly imageBase64 = signal('');

  readonly #control = controlState(this.controller);
  protected readonly file = computed(() => filesIn(this.#control().value).at(0));
  protected readonly background = computed(() => cssImage(this.imageBase64()));
  protected readonly names = injectFileActionNames();
  protected readonly shape = computed(() => ({
    ...shapeClasses(this.loaded() && this.getLabel('imageType')),
    'no-file': !this.imageBase64(),
  }));

  constructor() {
    super();
    effect(() => void this.#show(this.file()));
  }

  async openUploader(): Promise<void> {
    const data: UploaderDialogData = {
      viewConfig: this.viewConfig(),
      mode: this.mode() ?? '',
      controller: this.controller(),
    };
    // The dialog is imported on demand: it shows tiles itself, so a plain import would be a cycle.
    const { KelNgUiFileUploaderDialog } = await import('./uploader-dialog');
    this.dialog.open(KelNgUiFileUploaderDialog, { data });
  }

  /** Does nothing: the surrounding screen controls the floating button and the dialog's closing. */
  protected override beforeStart(): void {}

  override configFab(): void {}

  async #show(file: File | undefined): Promise<void> {
    const image = file ? await readDataUrl(file).catch(() => '') : '';
    if (file === this.file()) this.imageBase64.set(image);
  }
}
