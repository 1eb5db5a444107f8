import {
  Directive,
  signal,
  TemplateRef,
  viewChild,
  type OnInit,
  type ViewRef,
} from '@angular/core';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';

/**
 * A screen that shows one panel about several people. The panel is in the `ng-template` of the
 * screen's template. The header has no employee picker.
 */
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
