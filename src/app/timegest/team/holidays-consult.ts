import { Component, type OnInit } from '@angular/core';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { ConsultWeek } from './consult-week';

/** Which of the selected employee's colleagues are away, week by week. */
@Component({
  selector: 'app-ferias-mobile',
  imports: [ConsultWeek, KelNgUiPreloader],
  template: `
    @if (loaded()) {
      <hux-ng-events-mobile
        mode="W"
        type="F"
        [cadNre]="colaboradorSelected()"
        [selection]="false"
      />
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
})
export class HolidaysConsult extends EmployeeViewBase implements OnInit {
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
