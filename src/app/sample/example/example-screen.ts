import { Component } from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { EXAMPLE_VIEW } from './business-card';
import { ExampleTab } from './example-tab';

/** Offers the colleague picker, and makes its tab anew for whoever is picked. */
@Component({
  selector: 'example-screen',
  imports: [ExampleTab, LoadState],
  template: `
    @if (loaded()) {
      <example-tab />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class ExampleScreen extends EmployeeViewBase {
  constructor() {
    super();
    this.viewName.set(EXAMPLE_VIEW);
  }
}
