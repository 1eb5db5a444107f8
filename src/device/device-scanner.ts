import { Injectable } from '@angular/core';
import { defer, Observable, Subject, switchMap } from 'rxjs';
import { isNative } from './platform';

/** Reads QR codes, with the camera's picture behind the page. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneScanner() : new BrowserScanner()),
})
export abstract class DeviceScanner {
  /** Asks for permission to use the camera. Rejects if the device can't scan. */
  abstract prepare(): Promise<{ authorized: boolean; denied: boolean }>;
  /** The text of each code read while the picture shows. */
  abstract scan(): Observable<string>;
  abstract show(): Promise<void>;
  abstract hide(): Promise<void>;
  abstract openSettings(): Promise<void>;
}

class PhoneScanner implements DeviceScanner {
  readonly #plugin = import('@capacitor-mlkit/barcode-scanning');

  async prepare() {
    const { BarcodeScanner } = await this.#plugin;
    if (!(await BarcodeScanner.isSupported()).supported) throw new Error('No camera');
    const { camera } = await BarcodeScanner.requestPermissions();
    return { authorized: camera === 'granted', denied: camera === 'denied' };
  }

  scan() {
    return defer(() => this.#plugin).pipe(
      switchMap(
        ({ BarcodeScanner }) =>
          new Observable<string>((texts) => {
            const listener = BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) =>
              barcodes.forEach((code) => texts.next(code.rawValue ?? '')),
            );
            return () => listener.then((handle) => handle.remove());
          }),
      ),
    );
  }

  async show() {
    const { BarcodeScanner, BarcodeFormat } = await this.#plugin;
    await BarcodeScanner.startScan({ formats: [BarcodeFormat.QrCode] });
  }

  async hide() {
    await (await this.#plugin).BarcodeScanner.stopScan();
  }

  async openSettings() {
    await (await this.#plugin).BarcodeScanner.openSettings();
  }
}

interface Detector {
  detect(video: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}
/** Only some browsers have a barcode detector. */
declare const BarcodeDetector: new (options: { formats: string[] }) => Detector;

class BrowserScanner implements DeviceScanner {
  readonly #texts = new Subject<string>();
  readonly #video = document.createElement('video');
  #detector?: Detector;
  #camera?: MediaStream;

  // `denied` stays false, since a page can't open the browser's settings. If the user refuses the
  // camera, this rejects.
  async prepare() {
    this.#detector = new BarcodeDetector({ formats: ['qr_code'] });
    this.#camera ??= await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment' },
    });
    return { authorized: true, denied: false };
  }

  scan() {
    return this.#texts.asObservable();
  }

  async show() {
    const video = Object.assign(this.#video, { srcObject: this.#camera, playsInline: true });
    video.style.cssText =
      'position:fixed;inset:0;z-index:-1;width:100%;height:100%;object-fit:cover';
    document.body.append(video);
    await video.play();
    this.#readNextFrame();
  }

  async hide() {
    this.#camera?.getTracks().forEach((track) => track.stop());
    this.#camera = undefined;
    this.#video.remove();
  }

  async openSettings() {}

  #readNextFrame(): void {
    this.#video.requestVideoFrameCallback(async () => {
      const codes = await this.#detector?.detect(this.#video).catch(() => []);
      codes?.forEach((code) => this.#texts.next(code.rawValue));
      if (this.#camera) this.#readNextFrame();
    });
  }
}
