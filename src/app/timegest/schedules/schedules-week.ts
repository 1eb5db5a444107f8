import { Component } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatTooltip } from '@angular/material/tooltip';
import { LoadState } from '@framework/screens/load-state';
import { FiltersDrawer } from '../planner/filters-drawer';
import { PeopleGrid } from '../planner/people-grid';
import { PeriodNav } from '../planner/period-nav';
import { injectPlannerTexts } from '../planner/planner-texts';
import { ScheduleDetail } from './change/schedule-detail';
import { ScheduleFilters } from './schedule-filters';
import { ScheduleMark } from './schedule-mark';
import { HuxNgSchedulesBase } from './schedules-base';
import { SchedulesNotice } from './schedules-notice';

/** One week of schedules, for any width of screen. The parent component must set `mode` to "W". */
@Component({
  selector: 'hux-ng-schedules-mobile',
  imports: [
    FiltersDrawer,
    LoadState,
    MatButton,
    MatIcon,
    MatIconButton,
    MatTooltip,
    PeopleGrid,
    PeriodNav,
    ScheduleDetail,
    ScheduleFilters,
    ScheduleMark,
    SchedulesNotice,
  ],
  templateUrl: './schedules-week.html',
  styles: `
    .toolbar {
      display: grid;
      flex: 1;
      grid-template: 'start nav end' / 1fr auto 1fr;
      align-items: center;

      @media (max-width: 21em) {
        grid-template: 'start end' 'nav nav' / 1fr auto;
      }
    }

    period-nav {
      grid-area: nav;
    }

    #advanced-filters-btn-mb {
      grid-area: end;
      justify-self: end;
    }

    [aria-expanded='true'] {
      background: var(--mat-sys-primary-container);
    }
  `,
})
export class SchedulesWeek extends HuxNgSchedulesBase {
  protected readonly texts = injectPlannerTexts();
}
