import { Component, input } from '@angular/core';
import type { FileDialogBase, FileDialogData } from '../file-dialog-base';
import { DialogFrame, labelIfVisible } from '@framework/screens/dialogs/dialog-frame';

/** The title and the two buttons around the content of the crop and camera dialogs. */
@Component({
  selector: 'kel-image-dialog-frame',
  imports: [DialogFrame],
  templateUrl: './image-dialog-frame.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ImageDialogFrame {
  readonly of = input.required<FileDialogBase<FileDialogData>>();

  protected readonly labelIfVisible = labelIfVisible;
}
