import { Component } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { AttachDialogBase } from '../attach/attach-dialog-base';
import { KelNgUiFileCropImg } from './image-tile';
import { KelNgUiFileUploader } from './uploader';

/** The browser's uploader in a dialog. Open it with `UploaderDialogData`. */
@Component({
  selector: 'kel-ng-ui-file-uploader-dialog',
  imports: [KelNgUiFileCropImg, KelNgUiFileUploader, MatButton, MatDialogModule],
  templateUrl: './uploader-dialog.html',
})
export class KelNgUiFileUploaderDialog extends AttachDialogBase {
  readonly images = this.imageFiles.map((file) => new FormControl([file]));

  constructor() {
    super();
    this.ownDialog.updateSize(this.isExtraSmall ? '90vw' : '60vw');
  }
}
