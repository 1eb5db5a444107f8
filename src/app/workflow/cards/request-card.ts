import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, Directive, effect, inject, input, model } from '@angular/core';
import type { ServerRow } from '@core/http/read-reply';
import { ViewField } from '@framework/fields/view-field/view-field';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { asText } from '@framework/values/texts';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewConfig } from '@framework/view-config/view-config';
import { shownDay } from '../approval/shown-day';
import { shownValues, type CardLayout, type ShownValue, type WordsOf } from './card-layout';

/**
 * A longer text takes the card's full width. In one column it would wrap after almost every word.
 */
const MOST_IN_A_COLUMN = 32;

/**
 * The base of cards that show one record of a request. The parent page passes the record and the
 * view, so that the card has nothing to read first.
 */
@Directive({ host: { '[style.display]': '"block"' } })
export abstract class RequestCardBase {
  /** The record to show. After a change, `ActingCardBase` replaces it by the new version. */
  readonly card = model.required<ServerRow>();
  readonly viewConfig = input<ViewConfig>();

  abstract layout(): CardLayout;

  isVisible(key: string): boolean {
    return !!fieldRule(this.viewConfig(), 'view', key)?.visible;
  }

  getLabel(key: string): string {
    return this.viewConfig()?.view[key]?.label ?? '';
  }
}

/** Renders any request card: its headings, its menu and the values that the view makes visible. */
@Component({
  selector: 'request-card',
  imports: [NgTemplateOutlet, RecordCard, ViewField],
  template: `
    <record-card
      [icon]="layout().icon ?? ''"
      [heading]="record()[layout().title]"
      [subheading]="subtitle()"
      [apart]="record()[layout().apart ?? '']"
      [actions]="actions()"
      [keepsMenu]="keepsMenu()"
    >
      <ng-container *ngTemplateOutlet="grid; context: { $implicit: values() }" />
      @if (more().length) {
        <ng-container *ngTemplateOutlet="grid; context: { $implicit: more() }" />
      }
    </record-card>

    <ng-template #grid let-shown>
      <div class="fields">
        @for (one of shown; track $index) {
          <view-field
            [class.long]="isLong(one)"
            [label]="one.label"
            [value]="one.value"
            [blank]="one.blank"
          />
        }
      </div>
    </ng-template>
  `,
  styleUrl: './request-card.scss',
})
export class RequestCard {
  readonly of = input.required<RequestCardBase>();
  /** A second grid, of values that have no view key. */
  readonly more = input<readonly ShownValue[]>([]);
  readonly actions = input<readonly CardAction[]>([]);
  readonly keepsMenu = input(false);

  readonly #domains = inject(DomainsParamsService);
  readonly #wordsOf: WordsOf = (domain, code) =>
    this.#domains.knownDomainValues(domain)?.find(({ value }) => value === code)?.meaning || code;

  protected readonly record = computed(() => this.of().card());
  protected readonly layout = computed(() => this.of().layout());
  protected readonly values = computed(() =>
    shownValues(this.layout().fields, this.record(), this.of(), this.#wordsOf),
  );
  protected readonly subtitle = computed(() => {
    const { subtitle = '' } = this.layout();
    return typeof subtitle === 'string'
      ? shownDay(this.record()[subtitle])
      : subtitle(this.record());
  });

  constructor() {
    effect(() => {
      for (const { key, domain } of this.layout().fields) {
        if (domain && this.of().isVisible(key)) void this.#domains.getDomainValues(domain);
      }
    });
  }

  protected isLong({ value }: ShownValue): boolean {
    return asText(value).length > MOST_IN_A_COLUMN;
  }
}
