import { Component, computed, inject, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { asFlag } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';
import { RecordScreen } from './record-screen';

/**
 * An entry of a card's menu. With `key`, the view gives its label and decides whether it shows.
 * With `label`, it always shows. Without `run` it's disabled, and only says why there is nothing to
 * choose.
 */
export type CardAction = ({ key: string } | { label: string }) & { icon?: string; run?(): void };

/** For a card that is one button. A screen reader reads `label` and then the card's headings. */
export interface CardPress {
  label: string;
  icon?: string;
  run(): void;
}

/**
 * One record of a list: icon, headings, badge and menu above its values. Content with the attribute
 * `cardOverline` goes above the headings, `cardAside` to the right of them, and `cardFoot` below
 * the values. Labels from the view need `[recordScreen]`.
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
  /** A badge with the screen's own text. `badgeState` is its CSS class, next to `wfm-status`. */
  readonly badge = input('', { transform: asText });
  readonly badgeState = input('pending');
  /** Added to the name of the menu's button, to tell cards with the same headings apart. */
  readonly apart = input('', { transform: asText });
  readonly actions = input<readonly CardAction[]>([]);
  /** Shows the menu's button even if it has no entries. */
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
