import { Component, inject, signal } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import type { OpenAddDialog, OpenEventsDialog } from '@app/timegest/team/consult-base';
import type { EventsConsultType } from '@app/timegest/team/consult-records';
import { ConsultWeek } from '@app/timegest/team/consult-week';
import { ownTexts } from '@core/config/own-texts';

/**
 * The team views that no other screen opens: a manager's team, and planning availability for
 * overtime or on call.
 */
@Component({
  selector: 'app-sample-team',
  imports: [ConsultWeek, MatButtonToggleModule],
  template: `
    <mat-button-toggle-group
      hideSingleSelectionIndicator
      [attr.aria-label]="texts().label"
      [(value)]="type"
    >
      @for (one of types; track one) {
        <mat-button-toggle [value]="one">{{ texts()[one] }}</mat-button-toggle>
      }
    </mat-button-toggle-group>
    <!-- The component doesn't load anew when its type changes, so each type gets a new one. -->
    @for (one of types; track one) {
      @if (one === type()) {
        <hux-ng-events-mobile
          [type]="one"
          [selection]="one !== 'GE'"
          [openEventsDialog]="openEvents"
          [openAddDialog]="one === 'GE' ? undefined : openAdd"
        />
      }
    }
  `,
  styles: 'mat-button-toggle-group { margin-bottom: var(--kel-card-gap); }',
})
export class SampleTeam {
  readonly #events = inject(TimegestEventsService);

  protected readonly types = ['GE', 'T', 'E'] as const;
  protected readonly type = signal<EventsConsultType>('GE');
  protected readonly texts = ownTexts({
    pt: { label: 'Consulta', GE: 'Equipa', T: 'Suplementar', E: 'Prevenção' },
    en: { label: 'View', GE: 'Team', T: 'Overtime', E: 'On call' },
  });

  protected readonly openEvents: OpenEventsDialog = (...day) =>
    this.#events.openEventsDialog(...day);
  protected readonly openAdd: OpenAddDialog = (...days) => this.#events.openAddDialog(...days);
}
