import { afterNextRender, Component, ElementRef, inject, Injector, signal } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatSlider, MatSliderThumb } from '@angular/material/slider';
import { ImageCropperComponent, type ImageTransform } from 'ngx-image-cropper';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { ImageDialogBase } from './image-dialog-base';
import type { CropDialogData } from './image-dialog-data';
import { ImageDialogFrame } from './image-dialog-frame';

/** Cuts an image to a fixed shape. Load it with `import()`, and open it with `CropDialogData`. */
@Component({
  selector: 'kel-ng-ui-file-crop-dialog',
  imports: [
    ImageCropperComponent,
    ImageDialogFrame,
    KelNgUiPreloader,
    MatIcon,
    MatSlider,
    MatSliderThumb,
  ],
  templateUrl: './crop-dialog.html',
  styleUrl: './crop-dialog.scss',
})
export class KelNgUiFileCropDialogComponent extends ImageDialogBase<CropDialogData> {
  readonly imageQuality = this.#number('imageQuality', 92);
  readonly resizeToWidth = this.#number('imageWidthResize', 256);
  /** Used only without a width: the aspect ratio is fixed, so one side is enough. */
  readonly resizeToHeight = this.resizeToWidth ? 0 : this.#number('imageHeightResize', 0);

  readonly croppedImage = this.image.asReadonly();
  readonly transform = signal<ImageTransform>({});
  readonly showCropper = signal(false);

  protected readonly failed = signal(false);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);

  constructor() {
    super();
    if (!this.isExtraSmall) this.ownDialog.updateSize('60vw');
  }

  imageCropped({ base64 }: { base64?: string | null }): void {
    this.hold(base64 ?? '');
  }

  imageLoaded(): void {
    this.showCropper.set(true);
  }

  /** Gives the cropper's frame a role: without one, screen readers skip the frame's name. */
  cropperReady(): void {
    afterNextRender(
      () => this.#element.querySelector('.ngx-ic-cropper')?.setAttribute('role', 'application'),
      { injector: this.#injector },
    );
  }

  loadImageFailed(): void {
    this.failed.set(true);
    const method = 'KelNgUiFileCropDialogComponent.loadImageFailed()';
    const request = { url: '', method, data: this.data.file, options: {} };
    this.httpService.handleErrorMessage('Load Image Failed', request, -1);
  }

  onZoom({ value }: { value: number }): void {
    this.transform.update((transform) => ({ ...transform, scale: value }));
  }

  /**
   * The number from the dialog's data, else from the view, else `fallback`. Only the data can set
   * 0, as the text "0".
   */
  #number(
    key: 'imageQuality' | 'imageWidthResize' | 'imageHeightResize',
    fallback: number,
  ): number {
    const given = Number(this.data[key] || NaN);
    return Number.isNaN(given) ? Number(this.labelOf(key)) || fallback : given;
  }
}
