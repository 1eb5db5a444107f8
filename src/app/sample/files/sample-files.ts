import { Component, inject } from '@angular/core';
import { FormControl } from '@angular/forms';
import { AuthService } from '@core/auth/auth-service';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelNgUiFileButtonMobile } from '@framework/files/mobile/file-button-mobile';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { KelNgUiFileCropImg } from '@framework/files/uploader/image-tile';
import { KelNgUiFileUploader } from '@framework/files/uploader/uploader';
import { KelNgUiFileUploaderButton } from '@framework/files/uploader/uploader-button';
import { FormBase } from '@framework/screens/bases/form-base';

/** By employee number: a request with one document on the mock server. */
const SAMPLE_REQUESTS: Record<string, string> = { 1007: '504', 1008: '501', 1009: '502' };

/** Each file component in its states. Nothing is saved. */
@Component({
  selector: 'app-sample-files',
  imports: [
    KelNgUiFileButtonMobile,
    KelNgUiFileCropImg,
    KelNgUiFileUploader,
    KelNgUiFileUploaderButton,
    KelNgUiFileUploadMobile,
    KelNgUiPreloader,
  ],
  templateUrl: './sample-files.html',
  styleUrl: './sample-files.scss',
})
export class SampleFiles extends FormBase {
  protected readonly process = SAMPLE_REQUESTS[inject(AuthService).getAuthUser().userCode];
  protected readonly processFiles = new FormControl();

  constructor() {
    super();
    this.viewName.set('FenwaAmostras_ficheiros');
    this.content.set({ id: 1 });
    this.mode.set('edit');
  }

  override configFab(): void {}
}
