import { Component, computed } from '@angular/core';
import { FormControl } from '@angular/forms';
import { AttachDialogBase } from '../attach/attach-dialog-base';
import { UnreadFiles } from '../attach/unread-files';
import { KelNgUiFileCropImg } from './image-tile';
import { KelNgUiFileUploader } from './uploader';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/** Open this dialog with `UploaderDialogData`. */
@Component({
  selector: 'kel-ng-ui-file-uploader-dialog',
  imports: [DialogFrame, KelNgUiFileCropImg, KelNgUiFileUploader, UnreadFiles],
  templateUrl: './uploader-dialog.html',
})
export class KelNgUiFileUploaderDialog extends AttachDialogBase {
  readonly images = computed(() => this.imageFiles().map((file) => new FormControl([file])));

  constructor() {
    super();
    this.ownDialog.updateSize(this.isExtraSmall ? '90vw' : '60vw');
  }
}
