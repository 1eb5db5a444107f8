import { Directive, type OnInit } from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';

/**
 * The base of the screens for attendance, latest markings and clocking in. They share one view, and
 * belong to no approval process.
 */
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
