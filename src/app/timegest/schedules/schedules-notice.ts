import { Component, inject, input } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { ownTexts } from '@core/config/own-texts';
import { PeopleGrid } from '../planner/people-grid';
import type { HuxNgSchedulesBase } from './schedules-base';

/** Says why a schedules view shows no days. */
@Component({
  selector: 'schedules-notice',
  imports: [MatButton],
  template: `
    @if (view().unread()) {
      <p class="unread">
        <span role="alert">{{ texts().unread[view().mode()] }}</span>
        <button matButton (click)="view().update(); grid?.focus()">{{ texts().retry }}</button>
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
  protected readonly texts = ownTexts({
    pt: {
      unread: {
        W: 'Não foi possível ler a semana.',
        M: 'Não foi possível ler o mês.',
        Y: 'Não foi possível ler o ano.',
      },
      retry: 'Tentar de novo',
    },
    en: {
      unread: {
        W: 'The week could not be read.',
        M: 'The month could not be read.',
        Y: 'The year could not be read.',
      },
      retry: 'Try again',
    },
  });
}
