import { Component, inject } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelNgUtilService } from '../util-service';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { FileMobileService } from '../file-mobile-service';
import { FileListBase } from '../list/file-list-base';
import { FileRows } from '../list/file-rows';

/**
 * The phone's file input: a list of files, above buttons to choose a file and to take a photo.
 * Projected content is placed beside these buttons.
 */
@Component({
  selector: 'kel-ng-ui-file-upload-mobile',
  imports: [FileRows, KelNgUiPreloader, KelNgValidationMsg, MatButton, MatIcon],
  templateUrl: './file-upload-mobile.html',
  styleUrl: './file-upload-mobile.scss',
})
export class KelNgUiFileUploadMobile extends FileListBase {
  readonly #device = inject(FileMobileService);
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);

  override onFileInput(input: { files: ArrayLike<unknown> | null }): void {
    this.errorMessages.set([]);
    super.onFileInput(input);
    if (this.errorMessages().length) this.#http.handleErrorMessage(this.errorMessages(), null, 0);
  }

  async camera(): Promise<void> {
    const photo = await this.#device.camera();
    if (photo) this.onFileInput({ files: [photo] });
  }

  downloadFile(file: File): void {
    if (this.#config.isAppMobile()) void this.#device.createFile(file);
    else KelNgUtilService.downloadFile(file);
  }

  getSize(bytes: number): string {
    const kilobytes = Math.round(bytes / 1024);
    if (kilobytes > 1024) return `${Math.round(bytes / 1024 / 1024)} MB`;
    return kilobytes < 1 ? `${bytes} B` : `${kilobytes} kB`;
  }

  protected override start(control: AbstractControl): Promise<void> {
    control.markAsTouched();
    return super.start(control);
  }

  protected readPreview(file: File): Promise<string | undefined> {
    return this.#device.readFile(file);
  }
}
