import { Component, inject } from '@angular/core';
import { ContentOf } from '@framework/screens/early-content';
import { LoadState } from '@framework/screens/load-state';
import { TimegestEventsService } from '../events/events-service';
import { PeopleScreenBase } from '../planner/people-screen-base';
import type { OpenEventsDialog } from './consult-base';
import { ConsultWeek } from './consult-week';

/** Which of the selected employee's colleagues are away, week by week. */
@Component({
  selector: 'app-ferias-mobile',
  imports: [ConsultWeek, ContentOf, LoadState],
  template: `
    <ng-template #week>
      <hux-ng-events-mobile
        mode="W"
        type="F"
        [cadNre]="colaboradorSelected()"
        [selection]="false"
        [openEventsDialog]="openEventsDialog"
      />
    </ng-template>
    @if (loaded()) {
      <ng-container [contentOf]="week" [started]="started()" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class HolidaysConsult extends PeopleScreenBase {
  readonly #events = inject(TimegestEventsService);

  protected readonly openEventsDialog: OpenEventsDialog = (records, day, employee, consult) =>
    this.#events.openEventsDialog(records, day, employee, consult);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_consultaFerias');
  }
}
