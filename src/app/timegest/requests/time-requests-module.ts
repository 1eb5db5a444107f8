import type { Provider } from '@angular/core';
import { AttendanceService } from '../attendance/attendance-service';
import { AbsencesService } from './absences/absences-service';
import { ExtraWorkService } from './extra-work/extra-work-service';
import { HolidaysService } from './holidays/holidays-service';
import { MarkingsWfService } from './markings/markings-wf-service';
import { ScheduleSwapService } from './schedule-swap/schedule-swap-service';
import { TasksService } from './tasks/tasks-service';

/** The services of the request forms. An area that provides them has one instance of each. */
export const TimeRequestsModule: Provider[] = [
  AbsencesService,
  AttendanceService,
  ExtraWorkService,
  HolidaysService,
  MarkingsWfService,
  ScheduleSwapService,
  TasksService,
];
