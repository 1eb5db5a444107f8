import { Component, inject, input, linkedSignal } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { KelNgUiCardresume } from '@framework/fields/resume-card/resume-card';
import type { CalendarResume } from '../events/event-records';
import { balanceCards, withoutFigures, yearCards, type SummaryCard } from './summary-cards';

interface SummaryScreen {
  isVisible(key: string): boolean;
  labelText(key: string): string;
}

/**
 * The cards with a year's figures, in one strip. While they reload, the cards stay and show dashes.
 */
@Component({
  selector: 'year-summary',
  imports: [KelNgUiCardresume],
  template: `
    @for (card of cards(); track card.key) {
      @if (screen().isVisible(card.key)) {
        <kel-ng-ui-cardresume
          compact
          [class.wide]="card.isWide"
          [context]="screen()"
          [title]="screen().labelText(card.key + 'titulo')"
          [mainLabel]="screen().labelText(card.key + 'mainLabel')"
          [secLabel]="screen().labelText(card.key + 'secLabel')"
          [mainValue]="card.main"
          [secValue]="card.secondary"
          [label2ClickFunction]="card.opens ?? ''"
        />
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 1px;
      overflow: hidden;
      border-radius: var(--mat-sys-corner-medium);
    }

    :host(:empty) {
      display: none;
    }

    // The widths don't depend on the figures, so nothing moves when they load. All seven cards fit
    // into one row at 1280 px, beside the open menu.
    kel-ng-ui-cardresume {
      flex: 1 1 7.75rem;

      &.wide {
        flex-basis: 9.25rem;
      }
    }
  `,
  host: { '[attr.aria-busy]': '!resume()' },
})
export class YearSummary {
  readonly screen = input.required<SummaryScreen>();
  /** "" while it is loading. */
  readonly resume = input.required<CalendarResume | ''>();

  readonly #isApp = inject(ConfigService).isAppMobile();

  protected readonly cards = linkedSignal<CalendarResume | '', SummaryCard[]>({
    source: this.resume,
    computation: (resume, before) => {
      if (!resume) return before?.value.map(withoutFigures) ?? [];
      return [...yearCards(resume), ...(this.#isApp ? [] : balanceCards(resume))];
    },
  });
}
