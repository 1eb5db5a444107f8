import {
  Component,
  DOCUMENT,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
  type OnDestroy,
} from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import type { Subscription } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { DeviceScanner } from '@device/device-scanner';

/** Reads one QR code. The camera's picture is behind the page, so the page is hidden meanwhile. */
@Component({
  selector: 'kel-ng-ui-qr-scanner',
  imports: [MatButton, MatIcon, MatIconButton],
  template: `
    <button
      #trigger
      matIconButton
      type="button"
      [attr.aria-label]="texts().scan"
      (click)="doScan()"
    >
      <mat-icon>qr_code_scanner</mat-icon>
    </button>
    <button
      #fabCancel
      class="cancel"
      matButton="filled"
      type="button"
      (click)="cancelScan(); triggerButton().nativeElement.focus()"
    >
      <mat-icon>close</mat-icon>
      {{ texts().cancel }}
    </button>
  `,
  styleUrl: './qr-scanner.scss',
})
export class KelNgUiQrScanner implements OnDestroy {
  readonly #scanner = inject(DeviceScanner);
  readonly #api = inject(HttpApiService);
  readonly #document = inject(DOCUMENT);
  #scan?: Subscription;
  #destroyed = false;

  readonly componentstoHidden = input<readonly ElementRef<HTMLElement>[]>([]);
  readonly QRScannerIndispMsg = input('');
  readonly scanAccept = output<string>();

  readonly fabCancel = viewChild('fabCancel', { read: ElementRef<HTMLElement> });
  protected readonly triggerButton = viewChild.required('trigger', { read: ElementRef });
  protected readonly texts = ownTexts({
    pt: { scan: 'Ler código QR', cancel: 'Cancelar' },
    en: { scan: 'Scan a QR code', cancel: 'Cancel' },
  });

  async doScan(): Promise<void> {
    try {
      const { authorized, denied } = await this.#scanner.prepare();
      // The user may have left while the device was asking for the camera.
      if (this.#destroyed) await this.#scanner.hide();
      else if (authorized) await this.#start();
      else if (denied) await this.#scanner.openSettings();
    } catch (error) {
      console.warn('The QR scanner is unavailable', error);
      if (this.#scan) this.cancelScan();
      this.#api.handleErrorMessage(this.QRScannerIndispMsg(), {}, 0);
    }
  }

  cancelScan(text?: string): void {
    this.fabCancel()?.nativeElement.style.setProperty('visibility', 'hidden');
    this.setVisibility('visible');
    if (text) this.scanAccept.emit(text);
    const paintPage = () => this.#setPageBackground('#fff');
    this.#scanner.hide().then(paintPage, paintPage);
    this.#scan?.unsubscribe();
    this.#scan = undefined;
  }

  setVisibility(value: 'hidden' | 'visible'): void {
    const elements = [
      this.#document.querySelector<HTMLElement>('kel-ng-ui-toolbar'),
      this.#document.querySelector<HTMLElement>('mat-sidenav'),
      ...this.componentstoHidden().map((reference) => reference.nativeElement),
    ];
    for (const element of elements) element?.style.setProperty('visibility', value);
  }

  ngOnDestroy(): void {
    this.#destroyed = true;
    this.cancelScan();
  }

  async #start(): Promise<void> {
    if (this.#scan) return;
    this.setVisibility('hidden');
    this.#setPageBackground('transparent');
    this.#scan = this.#scanner.scan().subscribe((text) => this.cancelScan(text));
    await this.#scanner.show();
    // The scan may already have ended, because a code was read at once.
    const cancel = this.#scan && this.fabCancel()?.nativeElement;
    cancel?.style.setProperty('visibility', 'visible');
    cancel?.focus();
  }

  #setPageBackground(colour: string): void {
    const { documentElement, body } = this.#document;
    for (const element of [documentElement, body]) element.style.backgroundColor = colour;
  }
}
