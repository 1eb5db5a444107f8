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

/** Runs `again` when the address is opened once more, as by the menu's entry of the open screen. */
export function whenOpenedAgain(again: () => void): void {
  inject(Router)
    .events.pipe(takeUntilDestroyed())
    .subscribe((event) => event instanceof NavigationEnd && again());
}

/**
 * Runs `again` once the device is connected again, when the user comes back after some minutes or has signed
 * in again above the screen, and when the server answers again after a return. Call it in an injection context.
 */
export function whenWorthATry(again: () => void, signIns = inject(AuthService).holdEnded): void {
  const connections = inject(DeviceNetwork).connected.pipe(skip(1));
  const { serverBack } = inject(ChangedElsewhere);
  merge(connections, returnsLate(), serverBack, signIns)
    .pipe(filter(Boolean), takeUntilDestroyed())
    .subscribe(again);
}

/**
 * So soon after a sign-in above the screen, what was refused before it may come to show only now: the screen
 * has waited for its user's rights.
 */
const SOON_MS = 30_000;

@Injectable({ providedIn: 'root' })
class LastTry {
  isOpen = false;
  /** Whether a button that missed the sign-in has made up for it since the user last came back. */
  madeUp = false;

  constructor() {
    returnsLate().subscribe(() => (this.madeUp = false));
  }
}

/**
 * The button beside whatever could not be read. Whoever places it takes it away while reading. It
 * presses itself when that may help.
 */
@Component({
  selector: 'try-again',
  imports: [MatButton],
  template: `<button #button matButton type="button" (click)="press()">{{ text() }}</button>`,
})
export class TryAgain {
  /** Emits true when the user has asked for another try, and may be led to what comes. */
  readonly again = output<boolean>();

  readonly #lastTry = inject(LastTry);
  protected readonly text = ownTexts(TRY_AGAIN_TEXTS);
  private readonly button = viewChild.required<string, ElementRef<HTMLElement>>('button', {
    read: ElementRef,
  });

  constructor() {
    const { held, heldUntil, holdEnded } = inject(AuthService);
    const isSoon = Date.now() - heldUntil < SOON_MS;
    // A server that refuses this very read would have its user sign in for ever.
    const isVain = isSoon && this.#lastTry.madeUp && held();
    whenOpenedAgain(() => this.again.emit(true));
    whenWorthATry(() => this.again.emit(false), isVain ? EMPTY : holdEnded);
    if (isSoon && !this.#lastTry.madeUp && !held()) {
      afterNextRender(() => {
        this.#lastTry.madeUp = true;
        this.again.emit(false);
      });
    }
    // The button that was pressed has gone, and with it the focus. After another failure its
    // successor takes over.
    afterNextRender(() => {
      if (!this.#lastTry.isOpen || !isFocusAdrift(document)) return;
      this.#lastTry.isOpen = false;
      this.button().nativeElement.focus();
    });
  }

  protected press(): void {
    this.#lastTry.isOpen = true;
    this.again.emit(true);
  }
}
