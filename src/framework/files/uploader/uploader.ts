import type { ComponentType } from '@angular/cdk/portal';
import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  viewChildren,
} from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import type { MatDialogConfig } from '@angular/material/dialog';
import { MatIcon } from '@angular/material/icon';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { fileFromDataUrl, readDataUrl } from '@device/data-url';
import { KelNgUtilService } from '../util-service';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { controlState } from '../control-state';
import { shortTypeOf } from '../file-facts';
import type { Flag } from '../file-settings';
import type { CropDialogData, WebcamDialogData } from '../image/image-dialog-data';
import { KelNgUiFileService } from '../file-service';
import { FileListBase } from '../list/file-list-base';
import { FileRows } from '../list/file-rows';
import { FileDropZone } from './file-drop-zone';

/**
 * The browser's file input: a list of files above a drop zone, with cropping and the computer's
 * camera.
 */
@Component({
  selector: 'kel-ng-ui-file-uploader',
  imports: [FileDropZone, FileRows, KelNgUiPreloader, KelNgValidationMsg, MatIcon, MatIconButton],
  templateUrl: './uploader.html',
  styleUrl: './uploader.scss',
})
export class KelNgUiFileUploader extends FileListBase {
  readonly canWebcam = input<Flag>();

  /** The caption's lines, with the number of files in the place of "##N##". */
  readonly labels = computed(() =>
    (this.label() || '').replaceAll('##N##', String(this.files().length)).split('\n'),
  );

  protected readonly texts = ownTexts({
    pt: { insecure: 'A câmara só funciona numa ligação segura (https).' },
    en: { insecure: 'The camera only works on a secure connection (https).' },
  });

  private readonly refusals = viewChildren<ElementRef<HTMLElement>>('refusal');

  readonly #dialogs = injectDialog();
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #control = controlState(this.controller);
  #askingForImage = false;

  constructor() {
    super();
    // In a dialog, the message may be below the visible part.
    afterRenderEffect(() =>
      this.refusals().at(-1)?.nativeElement.scrollIntoView({ block: 'nearest' }),
    );
  }

  hasValidationError(): boolean {
    return this.#control().invalid;
  }

  isSecure(): boolean {
    return KelNgUiFileService.isSecure();
  }

  getSize(bytes: number): string {
    const kilobytes = Math.round(bytes / 1024);
    return kilobytes > 1024 ? `${Math.round(bytes / 1024 / 1024)} MB` : `${kilobytes} KB`;
  }

  override decodeMimeType(subtype: string): string {
    return shortTypeOf(subtype);
  }

  downloadFile(file: File): void {
    KelNgUtilService.downloadFile(file);
  }

  removeError(index: number): void {
    this.errorMessages.update((messages) => messages.filter((_, place) => place !== index));
    this.keepFocus();
  }

  async cropFile(index: number): Promise<void> {
    const file = this.files()[index];
    const data: CropDialogData = {
      ...this.#imageSettings(),
      imageWidthResize: this.imageWidthResize(),
      imageHeightResize: this.imageHeightResize(),
      mode: 'edit',
      file,
    };
    const base64 = await this.#askForImage(
      import('../image/crop-dialog').then((m) => m.KelNgUiFileCropDialogComponent),
      { width: '500px', data },
    );
    if (!base64) return;
    const cropped = { base64, file: fileFromDataUrl(base64, file.name) };
    const entries = this.uploadedFiles().map((entry) => (entry.file === file ? cropped : entry));
    this.fileAccept.emit(this.change(entries));
  }

  async webCam(): Promise<void> {
    const data: WebcamDialogData = { ...this.#imageSettings(), mode: 'insert' };
    const photo = await this.#askForImage(
      import('../image/webcam-dialog').then((m) => m.KelNgUiFileWebcamDialogComponent),
      { maxWidth: '90vw', data },
    );
    if (photo) this.onFileInput({ files: [fileFromDataUrl(photo, 'imgTmp.jpeg')] });
  }

  protected takeDropped(files: File[]): void {
    this.onFileInput({ files: this.multiple() ? files : files.slice(0, 1) });
  }

  protected readPreview(file: File): Promise<string | undefined> {
    return readDataUrl(file).catch(() => this.refuse(this.names().unreadable(file.name)));
  }

  protected override refuse(reason: string): undefined {
    // The uploader's dialog may have closed while the file was read.
    if (this.lifetime.destroyed) return super.refuse(reason);
    this.addError(reason);
  }

  #imageSettings() {
    return {
      imageType: this.imageType(),
      imageQuality: this.imageQuality(),
      viewConfig: this.viewConfig(),
    };
  }

  /**
   * Opens a dialog that returns an image. If the uploader is in a dialog itself, hides that dialog
   * meanwhile, and shows it again before the focus returns to it.
   */
  async #askForImage(dialog: Promise<ComponentType<unknown>>, config: MatDialogConfig) {
    if (this.#askingForImage) return undefined;
    this.#askingForImage = true;
    const pane = this.dialogRef() && this.#element.closest<HTMLElement>('.cdk-overlay-pane');
    try {
      const opened = this.#dialogs.open<unknown, string>(await dialog, config);
      if (pane) pane.style.display = 'none';
      return await firstValueFrom(opened.beforeClosed(), { defaultValue: undefined });
    } finally {
      if (pane) pane.style.display = 'flex';
      this.#askingForImage = false;
    }
  }

  // Public API: organisations' own screens use these.

  isIE(): boolean {
    return KelNgUiFileService.isIE();
  }
}
