import { Component } from '@angular/core';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { SchedulesWeek } from './schedules-week';

/** The week of the signed-in user's team, whoever is selected. */
@Component({
  selector: 'app-horario-mobile',
  imports: [KelNgUiPreloader, SchedulesWeek],
  template: `
    @if (loaded()) {
      <hux-ng-schedules-mobile mode="W" by="User" />
    } @else {
      <kel-ng-ui-preloader />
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
