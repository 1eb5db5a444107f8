import { Component } from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { SchedulesWeek } from './schedules-week';

/** The week of the signed-in user's team, whoever is selected. */
@Component({
  selector: 'app-horario-mobile',
  imports: [LoadState, SchedulesWeek],
  template: `
    @if (loaded()) {
      <hux-ng-schedules-mobile mode="W" by="User" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class ScheduleScreen extends EmployeeViewBase {
  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempoHorario');
  }

  override ngOnInit(): void {
    this.colabService.setWfProc('');
    super.ngOnInit();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }
}
