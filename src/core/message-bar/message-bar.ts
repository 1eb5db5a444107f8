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
import { fromEvent, NEVER, startWith, switchMap, timer, type Subscription } from 'rxjs';
import { KelNgHttpSnackbar, SNACKBAR_DATA, type SnackbarData } from './snackbar';

/** How long important messages stay: the result of a save, the failure of a screen. */
export const LONG_MESSAGE_MS = 6000;

/**
 * The message bar at the bottom of the screen. A new message replaces the current one.
 *
 * This is part of the first load, since messages are often needed just when the network fails.
 * Material's snack bar would be an eighth of that load, so this one uses the browser's popover.
 */
@Injectable({ providedIn: 'root' })
export class MessageBar implements OnDestroy {
  readonly #injector = inject(Injector);
  readonly #page = inject(DOCUMENT);
  readonly #region = liveRegion(this.#page);
  #bar?: ComponentRef<KelNgHttpSnackbar>;
  #shown?: SnackbarData;
  #end?: Subscription;

  show(data: SnackbarData, duration = 4000): void {
    // A late reply may arrive after the application was destroyed.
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
    // While the page is hidden, the message waits: the user is in another tab or app.
    const timeInView = fromEvent(this.#page, 'visibilitychange').pipe(
      startWith(undefined),
      switchMap(() => (this.#page.hidden ? NEVER : timer(duration))),
    );
    this.#end = (data.isPassing ? timer(duration) : timeInView).subscribe(() => this.close());
  }

  /** Whether the message that shows contains `text`. */
  shows(text: string): boolean {
    return (this.#shown?.message ?? '').includes(text);
  }

  /** Shows a message. If a success message still shows, as after a save, adds this one below. */
  showBelowSuccess(data: SnackbarData, duration?: number): void {
    const { message = '', status } = this.#shown ?? {};
    if (message.includes(data.message)) return;
    const above = Number(status) > 0 ? { status, message: `${message}\n${data.message}` } : {};
    this.show({ ...data, ...above }, duration);
  }

  /** Adds the number of an error report below the current message, since it arrives later. */
  showReport(data: SnackbarData, duration?: number): void {
    const { message = '' } = this.#shown ?? {};
    const added = message.includes(data.message) ? '' : data.message;
    this.show({ ...data, message: [message, added].filter(Boolean).join('\n') }, duration);
  }

  /**
   * For an operation that takes some time. Call this when it starts, and the returned function when
   * it succeeds. If a failure of something else shows by then, it stays, above the success message.
   */
  laterSuccess(): (message: string, duration?: number) => void {
    const former = this.#shown;
    return (message, duration) => {
      const shown = this.#shown;
      const isUnread = shown !== former && Number(shown?.status) <= 0;
      if (shown && isUnread) {
        const both = { message: `${shown.message}\n${message}`, isPassing: false };
        this.show({ ...shown, ...both }, LONG_MESSAGE_MS);
      } else this.show({ message, status: 1 }, duration);
    };
  }

  /** Text alone, without an icon. */
  showText(message: string, duration?: number): void {
    this.show({ message }, duration);
  }

  ngOnDestroy(): void {
    this.#end?.unsubscribe();
    this.#region.remove();
  }

  close(): void {
    this.#end?.unsubscribe();
    this.#bar?.destroy();
    this.#bar = undefined;
    this.#shown = undefined;
    this.#region.replaceChildren();
  }
}

/** Screen readers only read out what is added to a live region that already exists. */
function liveRegion(page: Document): HTMLElement {
  const region = page.createElement('div');
  region.setAttribute('aria-live', 'assertive');
  return page.body.appendChild(region);
}
