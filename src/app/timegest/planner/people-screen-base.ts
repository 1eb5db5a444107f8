import {
  Directive,
  signal,
  TemplateRef,
  viewChild,
  type OnInit,
  type ViewRef,
} from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';

/** A screen that is one panel with several people, in its template's `ng-template`. It offers no picker. */
@Directive()
export abstract class PeopleScreenBase extends EmployeeViewBase implements OnInit {
  protected readonly started = signal<ViewRef | undefined>(undefined);

  private readonly panel = viewChild.required(TemplateRef);

  override ngOnInit(): void {
    this.colabService.setWfProc('');
    super.ngOnInit();
  }

  override afterGetView(): void {
    this.started.set(this.takeEarly(this.panel()));
    super.afterGetView();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }

  protected override contentAhead() {
    return this.panel();
  }
}
