import { Directive, type OnInit } from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';

/** Attendance, the latest markings and clocking in: they share one view, and belong to no process. */
@Directive()
export abstract class AttendanceViewBase<T = unknown>
  extends EmployeeViewBase<T>
  implements OnInit
{
  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_assiduidade');
  }

  override ngOnInit(): void {
    this.colabService.setWfProc('');
    super.ngOnInit();
  }
}
