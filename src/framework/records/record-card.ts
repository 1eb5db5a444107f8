import { Component, computed, inject, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { asFlag } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';
import { RecordScreen } from './record-screen';

/** An entry of a card's menu. The view key gives its label, and says whether it is offered. */
export interface CardAction {
  key: string;
  icon: string;
  run(): void;
}

/** One record of a list: icon, headings, badge and menu above its values. Give it `recordScreen`. */
@Component({
  selector: 'record-card',
  imports: [MatIcon, MatIconButton, MatMenuModule],
  templateUrl: './record-card.html',
  styleUrl: './record-card.scss',
  host: { class: 'kel-card', role: 'article', '[attr.aria-label]': 'heading() || null' },
})
export class RecordCard {
  readonly icon = input.required<string>();
  readonly heading = input('', { transform: asText });
  readonly subheading = input('', { transform: asText });
  readonly pending = input(false, { transform: asFlag });
  readonly actions = input<readonly CardAction[]>([]);

  protected readonly screen = inject(RecordScreen).recordScreen;
  protected readonly offered = computed(() =>
    this.actions().filter(({ key }) => this.screen().isVisible(key)),
  );
  protected readonly menuName = ownTexts({ pt: 'Opções', en: 'Options' });
}
