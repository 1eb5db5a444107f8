import { Component, input } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import type { FileDialogBase, FileDialogData } from '../file-dialog-base';

/** The title and the two buttons around the content of the crop and camera dialogs. */
@Component({
  selector: 'kel-image-dialog-frame',
  imports: [MatButton, MatDialogModule],
  templateUrl: './image-dialog-frame.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ImageDialogFrame {
  readonly of = input.required<FileDialogBase<FileDialogData>>();
}
