import { Component, inject, signal, viewChild } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatDivider } from '@angular/material/divider';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import type { ViewConfig } from '@framework/view-config/view-config';
import { CameraCapture, listCameras } from './camera-capture';
import { ImageDialogBase } from './image-dialog-base';
import type { WebcamDialogData } from './image-dialog-data';
import { ImageDialogFrame } from './image-dialog-frame';

/**
 * Takes one photo with the computer's camera. Load it with `import()`, and open it with
 * `WebcamDialogData`.
 */
@Component({
  selector: 'kel-ng-ui-file-webcam-dialog',
  imports: [CameraCapture, ImageDialogFrame, MatDivider, MatIcon, MatIconButton],
  templateUrl: './webcam-dialog.html',
  styleUrl: './webcam-dialog.scss',
})
export class KelNgUiFileWebcamDialogComponent extends ImageDialogBase<WebcamDialogData> {
  /** The setting holds the digits after the decimal point: "5" is 0.5, and "100" is 0.1. */
  readonly imageQuality =
    Number(`0.${this.data.imageQuality || this.labelOf('imageQuality')}`) || 0.92;

  readonly webcamImage = this.image.asReadonly();
  readonly multipleWebcamsAvailable = signal(false);
  deviceId = '';
  readonly #presses = inject(RepeatedPresses);

  protected readonly failed = signal(false);
  private readonly capture = viewChild.required(CameraCapture);
  readonly #notAllowed = ownTexts({
    pt: 'Acesso à camera não foi autorizado pelo utilizador',
    en: 'Access to the camera was not allowed',
  });

  constructor() {
    super();
    this.ownDialog.updateSize(this.aspectRatio === 1 ? '525px' : '685px');
  }

  override async getViewConfig(): Promise<ViewConfig | undefined> {
    await this.#countCameras();
    return super.getViewConfig();
  }

  triggerSnapshot(): void {
    this.#presses.swallowRest();
    if (this.capture().ready()) this.handleImage(this.capture().snapshot(this.imageQuality));
  }

  handleImage(snapshot: string): void {
    this.hold(snapshot);
  }

  removeSnapshot(): void {
    this.hold('');
  }

  showNextWebcam(): void {
    void this.capture().showNext();
  }

  cameraWasSwitched(id: string): void {
    console.log(`active device: ${id}`);
    this.deviceId = id;
    this.failed.set(false);
    // Browsers list a second camera only after the user has allowed the first.
    void this.#countCameras();
  }

  handleInitError(error: Error): void {
    this.failed.set(true);
    if (error.name !== 'NotAllowedError') return;
    const method = 'KelNgUiFileWebcamDialogComponent.NotAllowedError';
    this.httpService.handleErrorMessage(this.#notAllowed(), { url: '', method, options: {} }, 0);
    this.closeD();
  }

  async #countCameras(): Promise<void> {
    this.multipleWebcamsAvailable.set((await listCameras()).length > 1);
  }
}
