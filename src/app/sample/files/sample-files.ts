import { Component, inject } from '@angular/core';
import { FormControl } from '@angular/forms';
import { KelNgUiPreloader } from '../../../core/preloader/kel-ng-ui-preloader';
import { KelNgUiFileButtonMobile } from '../../../framework/files/mobile/kel-ng-ui-file-button-mobile';
import { KelNgUiFileUploadMobile } from '../../../framework/files/mobile/kel-ng-ui-file-upload-mobile';
import { KelNgUiFileCropImg } from '../../../framework/files/uploader/kel-ng-ui-file-crop-img';
import { KelNgUiFileUploader } from '../../../framework/files/uploader/kel-ng-ui-file-uploader';
import { KelNgUiFileUploaderButton } from '../../../framework/files/uploader/kel-ng-ui-file-uploader-button';
import { FormBase } from '../../../framework/views/bases/form-base';
import { ToolbarService } from '../../../framework/views/toolbar/toolbar-service';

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
  /** A request of Beatriz's on the stand-in server, with one document. */
  protected readonly process = '504';
  protected readonly processFiles = new FormControl();
  readonly #toolbar = inject(ToolbarService);

  constructor() {
    super();
    this.viewName.set('FenwaAmostras_ficheiros');
    this.content.set({ id: 1 });
    this.mode.set('edit');
  }

  override setConfigurations(): void {
    this.#toolbar.setHeaderLocation({ name: this.labelText('N1'), order: 2 });
    super.setConfigurations();
  }

  override configFab(): void {}
}
