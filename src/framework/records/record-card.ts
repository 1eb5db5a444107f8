import { Component, computed, inject, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { asFlag } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';
import { RecordScreen } from './record-screen';

/**
 * An entry of a card's menu. A view key gives its label and says whether it is offered; one with a
 * label of its own is always offered. Without `run` it only says why there is nothing to choose.
 */
export type CardAction = ({ key: string } | { label: string }) & { icon?: string; run?(): void };

/** What a card does as one button. Its headings follow `label` in the button's name. */
export interface CardPress {
  label: string;
  icon?: string;
  run(): void;
}

/**
 * One record of a list: icon, headings, badge and menu above its values, and below them whatever
 * has the attribute `cardFoot`; `cardAside` stands right of the headings. View keys need `recordScreen`.
 * What has the attribute `cardOverline` stands above the heading.
 */
@Component({
  selector: 'record-card',
  imports: [MatIcon, MatIconButton, MatMenuModule],
  templateUrl: './record-card.html',
  styleUrl: './record-card.scss',
  host: { class: 'kel-card', role: 'article', '[attr.aria-label]': 'heading() || null' },
})
export class RecordCard {
  readonly icon = input('');
  readonly heading = input('', { transform: asText });
  /** In small type after the heading. */
  readonly unit = input('', { transform: asText });
  readonly subheading = input('', { transform: asText });
  /** The badge of a change that waits for approval, with the view's label `badge`. */
  readonly pending = input(false, { transform: asFlag });
  /** A badge with a text of the screen's own, and its look: a class of `wfm-status`. */
  readonly badge = input('', { transform: asText });
  readonly badgeState = input('pending');
  /** What tells the card from others with the same headings, for the name of its menu. */
  readonly apart = input('', { transform: asText });
  readonly actions = input<readonly CardAction[]>([]);
  /** The menu's button stays while no action is offered. */
  readonly keepsMenu = input(false);
  /** Makes the whole card one button, in place of its menu. */
  readonly press = input<CardPress>();

  readonly #screen = inject(RecordScreen, { optional: true })?.recordScreen;

  protected readonly badgeText = computed(
    () => this.badge() || (this.pending() && this.#screen?.().getLabel('badge')) || '',
  );
  protected readonly offered = computed(() => {
    const screen = this.#screen?.();
    return this.actions().flatMap((action) => {
      if (!('key' in action)) return { action, label: action.label };
      return screen?.isVisible(action.key)
        ? { action, label: screen.getLabel(action.key) || '' }
        : [];
    });
  });
  readonly #options = ownTexts({ pt: 'Opções', en: 'Options' });
  protected readonly menuName = computed(() =>
    [this.#options(), this.heading(), this.subheading(), this.apart()].filter(Boolean).join(' '),
  );
}
