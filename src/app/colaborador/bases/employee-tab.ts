import { Directive, inject, input, TemplateRef } from '@angular/core';

/** One tab of an `EmployeeTabsBase`: `<ng-template tab="enderecos" key="tab2">`. */
@Directive({ selector: 'ng-template[tab]' })
export class EmployeeTab {
  /** Its name, which is also its step in a guided tour. */
  readonly tab = input.required<string>();
  /** The key of the view's entry that gives the tab's label, and can hide the tab. */
  readonly key = input.required<string>();
  readonly template = inject(TemplateRef);
}
