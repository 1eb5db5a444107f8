import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import type { Dayjs } from 'dayjs';
import { injectCalendarLocale, type Direction, type PeriodMode } from './periods';
import { injectPlannerTexts } from './planner-texts';

/** Arrows to the previous and next period, and between them the menus of months and years. */
@Component({
  selector: 'period-nav',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MatButton, MatIconButton, MatIcon, MatMenuModule, MatTooltip],
  templateUrl: './period-nav.html',
  styleUrl: './period-nav.scss',
  host: { '[class.steps-first]': '!!todayLabel()' },
})
export class PeriodNav {
  readonly date = input.required<Dayjs>();
  readonly years = input.required<number[]>();
  readonly mode = input<PeriodMode>('W');
  /**
   * The label of a button that goes back to today. If set, this button is between the arrows, and
   * the title after them.
   */
  readonly todayLabel = input('');
  /** The word between month and year. */
  readonly ofLabel = input('');
  readonly titleOnly = input(false);

  readonly stepped = output<Direction>();
  readonly todayChosen = output();
  /** January is 0. */
  readonly monthChosen = output<number>();
  readonly yearChosen = output<number>();

  protected readonly texts = injectPlannerTexts();
  protected readonly locale = injectCalendarLocale();
  protected readonly month = computed(() =>
    this.locale().monthNames[this.date().month()].toUpperCase(),
  );
}
