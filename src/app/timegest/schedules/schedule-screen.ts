import { Component } from '@angular/core';
import { ContentOf } from '@framework/screens/early-content';
import { LoadState } from '@framework/screens/load-state';
import { PeopleScreenBase } from '../planner/people-screen-base';
import { SchedulesWeek } from './schedules-week';

/** One week of schedules for the signed-in user's team, whichever employee is selected. */
@Component({
  selector: 'app-horario-mobile',
  imports: [ContentOf, LoadState, SchedulesWeek],
  template: `
    <ng-template #week><hux-ng-schedules-mobile mode="W" by="User" /></ng-template>
    @if (loaded()) {
      <ng-container [contentOf]="week" [started]="started()" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class ScheduleScreen extends PeopleScreenBase {
  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempoHorario');
  }
}
