import { Component, inject, signal } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import type { OpenAddDialog, OpenEventsDialog } from '@app/timegest/team/consult-base';
import type { EventsConsultType } from '@app/timegest/team/consult-records';
import { HuxNgEventsService } from '@app/timegest/team/consult-service';
import { ConsultWeek } from '@app/timegest/team/consult-week';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';

/** The consults that no menu opens: a manager's people, and the two plannings of availability. */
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
    <!-- A consult keeps its type for life, so each type gets a new one. -->
    @for (one of types; track one) {
      @if (one === type()) {
        <hux-ng-events-mobile
          [type]="one"
          [selection]="one !== 'GE'"
          [openEventsDialog]="showEvents"
          [openAddDialog]="one === 'GE' ? undefined : showSelection"
        />
      }
    }
  `,
  styles: 'mat-button-toggle-group { margin-bottom: var(--kel-card-gap); }',
})
export class SampleTeam {
  readonly #dialog = injectDialog();
  readonly #service = inject(HuxNgEventsService);

  protected readonly types = ['GE', 'T', 'E'] as const;
  protected readonly type = signal<EventsConsultType>('GE');
  protected readonly texts = ownTexts({
    pt: { label: 'Consulta', GE: 'Equipa', T: 'Suplementar', E: 'Prevenção' },
    en: { label: 'Consult', GE: 'Team', T: 'Extra work', E: 'Prevention' },
  });

  // These two only show what a consult hands to its host's dialogs.
  protected readonly showEvents: OpenEventsDialog = (records, _, employee) =>
    this.#show(
      employee,
      records.map(({ type, DtStart, DtEnd }) => [type, DtStart, DtEnd].join(' ')),
    );

  protected readonly showSelection: OpenAddDialog = (first, last) =>
    this.#show(
      `${first} - ${last}`,
      this.#service.getTeamMembersSel().map((row) => row.CAD_NRE_EMPLOYEE_NOME_COMP),
    );

  #show(title: string, lines: string[]) {
    return this.#dialog.open(ConfirmDialogComponent, {
      data: { title, message: lines.join(', ') },
    });
  }
}
