import {
  ApplicationRef,
  createComponent,
  DOCUMENT,
  inject,
  Injectable,
  Injector,
  type ComponentRef,
  type OnDestroy,
} from '@angular/core';
import { KelNgHttpSnackbar, SNACKBAR_DATA, type SnackbarData } from './snackbar';

/** How long a message stays that must not be missed: the result of a save, a screen's failure. */
export const LONG_MESSAGE_MS = 6000;

/**
 * The bar at the bottom of the screen. A new message replaces the one that shows.
 *
 * It must be in the first load, since a message is often due just when the network has gone.
 * Material's would be an eighth of that load, so this one is the browser's own popover.
 */
@Injectable({ providedIn: 'root' })
export class MessageBar implements OnDestroy {
  readonly #injector = inject(Injector);
  readonly #region = liveRegion(inject(DOCUMENT));
  #bar?: ComponentRef<KelNgHttpSnackbar>;
  #shown?: SnackbarData;
  #timer?: ReturnType<typeof setTimeout>;

  show(data: SnackbarData, duration = 4000): void {
    // A late reply may outlive the application.
    if (!this.#region.isConnected) return;
    this.close();
    this.#shown = data;
    const app = this.#injector.get(ApplicationRef);
    this.#bar = createComponent(KelNgHttpSnackbar, {
      environmentInjector: app.injector,
      elementInjector: Injector.create({ providers: [{ provide: SNACKBAR_DATA, useValue: data }] }),
    });
    app.attachView(this.#bar.hostView);
    const element: HTMLElement = this.#bar.location.nativeElement;
    this.#region.append(element);
    // As a popover the bar lies above any open dialog. An older web view shows it by its z-index.
    element.showPopover?.();
    this.#timer = setTimeout(() => this.close(), duration);
  }

  /** Whether `text` is, or is part of, the message that shows. */
  shows(text: string): boolean {
    return (this.#shown?.message ?? '').includes(text);
  }

  /** For what befalls the next screen after a save: a success that still shows stays above it. */
  showBelowSuccess(data: SnackbarData, duration?: number): void {
    const { message = '', status } = this.#shown ?? {};
    if (message.includes(data.message)) return;
    const above = Number(status) > 0 ? { status, message: `${message}\n${data.message}` } : {};
    this.show({ ...data, ...above }, duration);
  }

  /** For the number of an error report, which comes late: what a screen said meanwhile stays above it. */
  showReport(data: SnackbarData, duration?: number): void {
    const { message = '' } = this.#shown ?? {};
    const added = message.includes(data.message) ? '' : data.message;
    this.show({ ...data, message: [message, added].filter(Boolean).join('\n') }, duration);
  }

  /**
   * For the success of what takes its time. A failure that came up since then is about something
   * else, and stays above it to be read.
   */
  laterSuccess(): (message: string, duration?: number) => void {
    const former = this.#shown;
    return (message, duration) => {
      const shown = this.#shown;
      const isUnread = shown !== former && Number(shown?.status) <= 0;
      if (shown && isUnread) {
        this.show({ ...shown, message: `${shown.message}\n${message}` }, LONG_MESSAGE_MS);
      } else this.show({ message, status: 1 }, duration);
    };
  }

  /** Text alone, without an icon. */
  showText(message: string, duration?: number): void {
    this.show({ message }, duration);
  }

  ngOnDestroy(): void {
    clearTimeout(this.#timer);
    this.#region.remove();
  }

  close(): void {
    clearTimeout(this.#timer);
    this.#bar?.destroy();
    this.#bar = undefined;
    this.#shown = undefined;
    this.#region.replaceChildren();
  }
}

/** Screen readers read out only what comes into a region that was there before. */
function liveRegion(page: Document): HTMLElement {
  const region = page.createElement('div');
  region.setAttribute('aria-live', 'assertive');
  return page.body.appendChild(region);
}
