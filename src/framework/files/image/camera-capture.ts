import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { Latest } from '@core/latest';

/** The ids of the computer's cameras. Empty if the browser doesn't list them. */
export async function listCameras(): Promise<string[]> {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => []);
  return (devices ?? []).filter(({ kind }) => kind === 'videoinput').map((d) => d.deviceId);
}

/**
 * The live picture of one of the computer's cameras. The camera is on for as long as this component
 * exists.
 */
@Component({
  selector: 'kel-camera-capture',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<video
    #video
    autoplay
    playsinline
    [muted]="true"
    (loadeddata)="ready.set(true)"
  ></video>`,
  styles: `
    video {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class CameraCapture {
  readonly aspectRatio = input.required<number>();
  /** The id of the camera that has just started. */
  readonly cameraSwitched = output<string>();
  readonly initError = output<Error>();

  /** Whether the camera delivers a picture yet. */
  readonly ready = signal(false);

  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  #stream?: MediaStream;
  #deviceId = '';
  readonly #attempts = new Latest();

  constructor() {
    afterNextRender(() => void this.#start());
    inject(DestroyRef).onDestroy(() => this.#stop());
  }

  /** The current picture as a JPEG data URL. `quality` is between 0 and 1. */
  snapshot(quality: number): string {
    const video = this.video().nativeElement;
    const canvas = document.createElement('canvas');
    // Not every camera keeps to the ratio that it was asked for.
    canvas.width = Math.min(video.videoWidth, Math.round(video.videoHeight * this.aspectRatio()));
    canvas.height = Math.round(canvas.width / this.aspectRatio());
    const [left, top] = [canvas.width - video.videoWidth, canvas.height - video.videoHeight];
    canvas.getContext('2d')?.drawImage(video, left / 2, top / 2);
    return canvas.toDataURL('image/jpeg', quality);
  }

  async showNext(): Promise<void> {
    const isLatest = this.#attempts.join();
    const cameras = await listCameras();
    if (!isLatest()) return;
    await this.#start(cameras[(cameras.indexOf(this.#deviceId) + 1) % cameras.length]);
  }

  async #start(deviceId?: string): Promise<void> {
    this.#stop();
    const isLatest = this.#attempts.join();
    // Keep the id even if this camera fails to start, so that the next switch skips it.
    this.#deviceId = deviceId ?? '';
    try {
      const stream = await navigator.mediaDevices.getUserMedia({
        video: {
          aspectRatio: this.aspectRatio(),
          ...(deviceId ? { deviceId: { exact: deviceId } } : { facingMode: 'environment' }),
        },
      });
      // The dialog may have closed before the user allowed the camera.
      if (!isLatest()) return release(stream);
      this.video().nativeElement.srcObject = this.#stream = stream;
      this.#deviceId = stream.getVideoTracks()[0]?.getSettings().deviceId ?? this.#deviceId;
      this.cameraSwitched.emit(this.#deviceId);
    } catch (failure) {
      if (isLatest()) this.initError.emit(failure as Error);
    }
  }

  #stop(): void {
    this.#attempts.drop();
    this.ready.set(false);
    release(this.#stream);
  }
}

function release(stream: MediaStream | undefined): void {
  stream?.getTracks().forEach((track) => track.stop());
}
