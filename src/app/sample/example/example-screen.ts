import { Component } from '@angular/core';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { EXAMPLE_VIEW } from './business-card-service';
import { ExampleTab } from './example-tab';

/** Offers the colleague picker, and makes its tab anew for whoever is picked. */
@Component({
  selector: 'example-screen',
  imports: [ExampleTab, KelNgUiPreloader],
  template: `
    @if (loaded()) {
      <example-tab />
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
})
export class ExampleScreen extends EmployeeViewBase {
  constructor() {
    super();
    this.viewName.set(EXAMPLE_VIEW);
  }
}
