import { Component, inject, type OnInit } from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { TimegestEventsService } from '../events/events-service';
import type { OpenEventsDialog } from './consult-base';
import { ConsultWeek } from './consult-week';

/** Which of the selected employee's colleagues are away, week by week. */
@Component({
  selector: 'app-ferias-mobile',
  imports: [ConsultWeek, LoadState],
  template: `
    @if (loaded()) {
      <hux-ng-events-mobile
        mode="W"
        type="F"
        [cadNre]="colaboradorSelected()"
        [selection]="false"
        [openEventsDialog]="openEventsDialog"
      />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class HolidaysConsult extends EmployeeViewBase implements OnInit {
  readonly #events = inject(TimegestEventsService);

  protected readonly openEventsDialog: OpenEventsDialog = (records, day, employee, consult) =>
    this.#events.openEventsDialog(records, day, employee, consult);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_consultaFerias');
  }

  override ngOnInit(): void {
    this.colabService.setWfProc('');
    super.ngOnInit();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }
}
