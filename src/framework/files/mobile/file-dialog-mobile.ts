import { Component, computed, effect, inject, signal } from '@angular/core';
import { AttachDialogBase } from '../attach/attach-dialog-base';
import { UnreadFiles } from '../attach/unread-files';
import { FileMobileService } from '../file-mobile-service';
import { shapeClasses } from '../image/image-shape';
import { KelNgUiFileUploadMobile } from './file-upload-mobile';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/** The phone's file list in a dialog. Open it with `UploaderDialogData`. */
@Component({
  selector: 'kel-ng-ui-file-dialog-mobile',
  imports: [DialogFrame, KelNgUiFileUploadMobile, UnreadFiles],
  templateUrl: './file-dialog-mobile.html',
  styleUrl: '../image/image-tile.scss',
})
export class KelNgUiFileDialogMobile extends AttachDialogBase {
  readonly images = signal<{ address: string; name: string }[]>([]);

  protected readonly shape = computed(() => shapeClasses(this.getLabel('imageType')));
  readonly #device = inject(FileMobileService);

  constructor() {
    super();
    this.ownDialog.updateSize(this.isExtraSmall ? '80vw' : '60vw');
    effect(() => {
      const files = this.imageFiles();
      this.images.set([]);
      for (const file of files) void this.#showImage(file, files);
    });
  }

  async #showImage(file: File, files: File[]): Promise<void> {
    const address = await this.#device.readFile(file);
    if (!address || files !== this.imageFiles()) return;
    this.images.update((images) => [...images, { address, name: file.name }]);
  }
}
