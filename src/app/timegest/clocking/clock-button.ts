import { Component, computed, input, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TRY_AGAIN_TEXTS, whenOpenedAgain, whenWorthATry } from '@framework/screens/try-again';
import { asText } from '@framework/values/texts';
import { clockIcon, registerClockIcons } from '../markings/clock-icons';
import type { MarkOutcome } from './clock-state';
import type { TimeClock } from './time-clock';

/**
 * The button that clocks in or out. Below it, a message says whether the last click was recorded.
 */
@Component({
  selector: 'clock-button',
  imports: [KelNgUiPreloader, MatButton, MatIcon],
  templateUrl: './clock-button.html',
  styleUrl: './clock-button.scss',
  host: { '[class.round]': "appearance() === 'outlined'" },
})
export class ClockButton {
  readonly clock = input.required<TimeClock>();
  readonly entryLabel = input('', { transform: asText });
  readonly exitLabel = input('', { transform: asText });
  /** The outlined button is large and round. */
  readonly appearance = input.required<'outlined' | 'filled'>();
  readonly pressed = output();

  readonly #tryAgain = ownTexts(TRY_AGAIN_TEXTS);
  protected readonly texts = ownTexts({
    pt: {
      readFailed: 'De momento, não é possível marcar entrada nem saída.',
      sending: 'A registar…',
      E: 'Entrada registada.',
      S: 'Saída registada.',
      refused: 'A marcação não ficou registada.',
      unknown: 'A marcação não foi confirmada. Veja nas marcações de hoje se ficou registada.',
      wait: 'Pode marcar de novo dentro de um minuto.',
    },
    en: {
      readFailed: "You can't clock in or out right now.",
      sending: 'Saving…',
      E: 'Entry recorded.',
      S: 'Exit recorded.',
      refused: 'Your clocking was not recorded.',
      unknown: "Your clocking wasn't confirmed. Check whether it's in today's clockings.",
      wait: 'You can clock in or out again in a minute.',
    },
  });
  protected readonly state = computed(() => this.clock().state());
  protected readonly icon = computed(() => clockIcon(this.state().direction()));
  protected readonly label = computed(() => {
    const direction = this.state().direction();
    if (!direction) return this.#tryAgain();
    return direction === 'E' ? this.entryLabel() : this.exitLabel();
  });
  protected readonly news = computed<MarkOutcome | 'sending' | 'readFailed' | undefined>(() => {
    const { sending, readFailed, asking, outcome } = this.state();
    if (sending()) return 'sending';
    return readFailed() && !asking() ? 'readFailed' : outcome();
  });
  protected readonly counted = computed(() => this.news() === 'E' || this.news() === 'S');
  /**
   * Whether the button is disabled: while `locked`, and while the direction is loading. A direction
   * that is already known can be clicked meanwhile, unless the last mark was not confirmed.
   */
  protected readonly isOff = computed(() => {
    const { asking, direction, locked, outcome } = this.state();
    return locked() || (asking() && (!direction() || outcome() === 'unknown'));
  });

  constructor() {
    registerClockIcons();
    whenOpenedAgain(() => this.state().readFailed() && this.press());
    whenWorthATry(() => this.state().readFailed() && void this.clock().loadNextDirection());
  }

  protected press(): void {
    if (this.isOff()) return;
    if (this.state().direction()) this.pressed.emit();
    else void this.clock().loadNextDirection();
  }
}
