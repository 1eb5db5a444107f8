import { Component, computed, input } from '@angular/core';
import { MatDivider } from '@angular/material/divider';
import type { MarkingRecord, MarksList } from '@app/timegest/markings/clock-marking';
import { DayMarkings } from '@app/timegest/markings/day-markings';
import { asRows } from '@core/http/read-reply';
import type { ViewConfig } from '@framework/view-config/view-config';

const MOST_ENTRIES = 11;

/** The days of the list's first entries. The days of one entry are sorted as texts. */
export function markingDays(list: MarksList) {
  return list.slice(0, MOST_ENTRIES).flatMap((entry) =>
    Object.keys(entry)
      .sort()
      .map((day, index) => ({
        day,
        marks: asRows<MarkingRecord>(entry[day]?.Marks) ?? [],
        schedule: entry[day]?.Sch,
        opensEntry: index === 0,
      })),
  );
}

/** An employee's clock markings over a period, day by day. */
@Component({
  selector: 'marking-days',
  imports: [DayMarkings, MatDivider],
  template: `
    @for (one of days(); track $index) {
      @if (hasSch() || !one.opensEntry) {
        <mat-divider />
      }
      <assiduidadeMarcacoes
        [date]="one.day"
        [marcacoes]="one.marks"
        [viewConfig]="viewConfig()"
        [hasBalance]="false"
        [hasSch]="hasSch()"
        [sch]="one.schedule"
      />
    }
  `,
  styles: ':host { display: grid; gap: var(--kel-space-4) }',
})
export class MarkingDays {
  readonly list = input.required<MarksList>();
  readonly viewConfig = input<ViewConfig>();
  /** Also shows each day's schedule. Then every day has a line above it, even the first. */
  readonly hasSch = input(false);

  protected readonly days = computed(() => markingDays(this.list()));
}
