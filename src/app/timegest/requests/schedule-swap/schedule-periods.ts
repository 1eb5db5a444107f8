import { Component, computed, input } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import type { ScheduleRecord } from './schedule-swap-request';

/** A bar for each period of the chosen schedule. */
@Component({
  selector: 'schedule-periods',
  template: `
    @for (period of periods(); track period.name) {
      <div class="period">
        <div class="kel-label">{{ period.name }}</div>
        <div class="hours">
          <span>{{ period.entry }}</span>
          <span>{{ period.exit }}</span>
        </div>
      </div>
    }
  `,
  styles: `
    /*
     * Reserves the room for both periods. They may appear when the user leaves the schedule's field
     * by clicking a button. Without this, the button would move away before the click ends.
     */
    :host {
      display: block;
      min-height: calc(2 * (50px + var(--kel-space-4)));
    }

    .period {
      margin-bottom: var(--kel-space-4);
    }

    .hours {
      display: flex;
      justify-content: space-between;
      margin-top: var(--kel-space-1);
      padding-top: var(--kel-space-1);
      border-top: 6px solid var(--mat-sys-primary);
    }
  `,
})
export class SchedulePeriods {
  readonly schedule = input<ScheduleRecord | string | null>();
  /** The two headings, where a view has its own. */
  readonly names = input<string[]>();

  readonly #names = ownTexts({
    pt: ['1º Periodo', '2º Periodo'],
    en: ['1st Period', '2nd Period'],
  });

  protected readonly periods = computed(() => {
    const schedule = this.schedule();
    if (!schedule || typeof schedule === 'string') return [];
    const [first, second] = this.names() ?? this.#names();
    return [
      { name: first, entry: schedule.HE1, exit: schedule.HS1 },
      { name: second, entry: schedule.HE2, exit: schedule.HS2 },
    ].filter(({ entry }) => entry);
  });
}
