import {
  afterNextRender,
  Component,
  ElementRef,
  inject,
  Injectable,
  output,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButton } from '@angular/material/button';
import { NavigationEnd, Router } from '@angular/router';
import { EMPTY, filter, merge, skip } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { ownTexts } from '@core/config/own-texts';
import { isFocusAdrift } from '@core/keep-focus';
import { returnsLate } from '@core/returns-late';
import { DeviceNetwork } from '@device/device-network';

export const TRY_AGAIN_TEXTS = { pt: 'Tentar de novo', en: 'Try again' };

/** Runs `again` when the user opens the same screen once more, for instance by its menu entry. */
export function whenOpenedAgain(again: () => void): void {
  inject(Router)
    .events.pipe(takeUntilDestroyed())
    .subscribe((event) => event instanceof NavigationEnd && again());
}

/**
 * Runs `again` when a new try may succeed: the device is online again, the user returns to the app
 * after some minutes, the server responds again after such a return, or the user has signed in
 * again over the open screen. Call it in an injection context.
 */
export function whenWorthATry(again: () => void, signIns = inject(AuthService).holdEnded): void {
  const connections = inject(DeviceNetwork).connected.pipe(skip(1));
  const { serverBack } = inject(ChangedElsewhere);
  merge(connections, returnsLate(), serverBack, signIns)
    .pipe(filter(Boolean), takeUntilDestroyed())
    .subscribe(again);
}

/**
 * If an error appears this soon after the user has signed in again over the open screen, the screen
 * reads again at once. The lost session may have caused the error: a screen that waits for the
 * user's rights shows it only after the sign-in.
 */
const SOON_MS = 30_000;

@Injectable({ providedIn: 'root' })
class LastTry {
  shouldFocusNext = false;
  /** True after that automatic retry (see `SOON_MS`), until the user returns after some minutes. */
  hasRetried = false;

  constructor() {
    returnsLate().subscribe(() => (this.hasRetried = false));
  }
}

/**
 * The "try again" button beside something that could not be read. The parent component must remove
 * it while reading. It also emits `again` by itself when a new try may succeed.
 */
@Component({
  selector: 'try-again',
  imports: [MatButton],
  template: `<button #button matButton type="button" (click)="press()">{{ text() }}</button>`,
})
export class TryAgain {
  /** Emits true if the user asked for the new try: then the focus may move to its result. */
  readonly again = output<boolean>();

  readonly #lastTry = inject(LastTry);
  protected readonly text = ownTexts(TRY_AGAIN_TEXTS);
  private readonly button = viewChild.required<string, ElementRef<HTMLElement>>('button', {
    read: ElementRef,
  });

  constructor() {
    const { held, heldUntil, holdEnded } = inject(AuthService);
    const isSoon = Date.now() - heldUntil < SOON_MS;
    // If the session was lost again after the automatic retry, don't retry after the next sign-in:
    // this could repeat forever.
    const isVain = isSoon && this.#lastTry.hasRetried && held();
    whenOpenedAgain(() => this.again.emit(true));
    whenWorthATry(() => this.again.emit(false), isVain ? EMPTY : holdEnded);
    if (isSoon && !this.#lastTry.hasRetried && !held()) {
      afterNextRender(() => {
        this.#lastTry.hasRetried = true;
        this.again.emit(false);
      });
    }
    // The clicked button was removed during the read, and the focus with it. If the read has failed
    // again, this new button takes the focus.
    afterNextRender(() => {
      if (!this.#lastTry.shouldFocusNext || !isFocusAdrift(document)) return;
      this.#lastTry.shouldFocusNext = false;
      this.button().nativeElement.focus();
    });
  }

  protected press(): void {
    this.#lastTry.shouldFocusNext = true;
    this.again.emit(true);
  }
}
