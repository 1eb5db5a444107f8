import {
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  type AfterViewInit,
  type ElementRef,
} from '@angular/core';
import Pad, { type Options, type PointGroup } from 'signature_pad';
import { ownTexts } from '@core/config/own-texts';
import { asSwitch } from '../field-values';

export interface SignaturePadOptions extends Options {
  canvasWidth?: number;
  canvasHeight?: number;
}

/** A canvas to sign on. Its operations can be used once its view is ready. */
@Component({
  selector: 'signature-pad',
  template: `<canvas
    #canvas
    role="img"
    [attr.id]="id()"
    [attr.aria-label]="texts().name"
    [class.required]="missing()"
  ></canvas>`,
  styles: `
    :host,
    canvas {
      display: block;
    }

    canvas {
      border-radius: var(--mat-sys-corner-extra-small);
      outline: 1px solid var(--mat-sys-outline);
      outline-offset: -1px;
      // The signature is black, so it needs a white background even in high-contrast mode.
      background: #fff;
      forced-color-adjust: none;
    }

    .required {
      outline-color: var(--mat-sys-error);
    }
  `,
  host: { '[attr.id]': 'null' },
})
export class SignaturePad implements AfterViewInit {
  readonly options = input<SignaturePadOptions>({});
  readonly id = input<string>();
  readonly isRequired = input(false, { transform: asSwitch('isRequired') });
  readonly onBeginEvent = output<boolean>();
  readonly onEndEvent = output<boolean>();

  protected readonly texts = ownTexts({ pt: { name: 'Assinatura' }, en: { name: 'Signature' } });
  protected readonly missing = computed(() => this.isRequired() && this.#empty());
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  readonly #empty = signal(true);
  #pad!: Pad;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#pad?.off());
  }

  ngAfterViewInit(): void {
    const { canvasWidth, canvasHeight, ...options } = this.options();
    if (canvasWidth) this.set('canvasWidth', canvasWidth);
    if (canvasHeight) this.set('canvasHeight', canvasHeight);
    this.#pad = new Pad(this.canvas().nativeElement, options);
    this.#pad.addEventListener('beginStroke', () => this.onBeginEvent.emit(true));
    this.#pad.addEventListener('endStroke', () => {
      this.#empty.set(false);
      this.onEndEvent.emit(true);
    });
  }

  toDataURL(imageType?: string, quality?: number): string {
    return this.#pad.toDataURL(imageType, quality);
  }

  fromDataURL(dataUrl: string, options: Parameters<Pad['fromDataURL']>[1] = {}): Promise<void> {
    this.#empty.set(false);
    return this.#pad.fromDataURL(dataUrl, options);
  }

  clear(): void {
    this.#pad.clear();
    this.#empty.set(true);
  }

  isEmpty(): boolean {
    return this.#pad.isEmpty();
  }

  off(): void {
    this.#pad.off();
  }

  on(): void {
    this.#pad.on();
  }

  set<K extends keyof SignaturePadOptions>(option: K, value: SignaturePadOptions[K]): void {
    const canvas = this.canvas().nativeElement;
    if (option === 'canvasWidth') canvas.width = Number(value);
    else if (option === 'canvasHeight') canvas.height = Number(value);
    else Object.assign(this.#pad, { [option]: value });
  }

  // Public API: organisations' own screens use these.

  toData(): PointGroup[] {
    return this.#pad.toData();
  }

  fromData(points: PointGroup[]): void {
    this.#pad.fromData(points);
    this.#empty.set(this.isEmpty());
  }

  queryPad(): Pad {
    return this.#pad;
  }

  /** Sets the canvas's resolution to that of the device's screen, and clears it. */
  resizeCanvas(): void {
    const canvas = this.canvas().nativeElement;
    const { offsetWidth, offsetHeight } = canvas;
    const ratio = Math.max(window.devicePixelRatio || 1, 1);
    // Without a fixed CSS size, the canvas would grow on the screen together with its resolution.
    Object.assign(canvas.style, { width: `${offsetWidth}px`, height: `${offsetHeight}px` });
    canvas.width = offsetWidth * ratio;
    canvas.height = offsetHeight * ratio;
    canvas.getContext('2d')?.scale(ratio, ratio);
    this.clear();
  }
}
