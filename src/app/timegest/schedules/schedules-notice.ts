import { Component, inject, input } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from '@framework/screens/try-again';
import { PeopleGrid } from '../planner/people-grid';
import type { HuxNgSchedulesBase } from './schedules-base';

/** Says why a schedules view shows no days. */
@Component({
  selector: 'schedules-notice',
  imports: [TryAgain],
  template: `
    @if (view().unread()) {
      <p class="unread">
        <span role="alert">{{ readFailedTexts()[view().mode()] }}</span>
        <try-again (again)="view().update(); $event && grid?.focus()" />
      </p>
    } @else if (view().isEmpty()) {
      <h3 class="kel-no-data">{{ view().labelText('noData') }}</h3>
    }
  `,
  styles: `
    .unread {
      margin: 0;
      padding: var(--kel-space-4);
      color: var(--mat-sys-error);
      text-align: center;
    }

    .kel-no-data {
      padding: var(--kel-space-12) var(--kel-space-4);
    }
  `,
})
export class SchedulesNotice {
  readonly view = input.required<HuxNgSchedulesBase>();

  protected readonly grid = inject(PeopleGrid, { optional: true });
  protected readonly readFailedTexts = ownTexts({
    pt: {
      W: 'Não foi possível carregar os horários da semana.',
      M: 'Não foi possível carregar os horários do mês.',
      Y: 'Não foi possível carregar os horários do ano.',
    },
    en: {
      W: "The week's schedules couldn't be loaded.",
      M: "The month's schedules couldn't be loaded.",
      Y: "The year's schedules couldn't be loaded.",
    },
  });
}
