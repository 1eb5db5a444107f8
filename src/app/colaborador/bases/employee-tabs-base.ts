import { Directive, signal, viewChildren } from '@angular/core';
import type { TabEntryList } from '@framework/fields/tabs/tabs';
import { EmployeeTab } from './employee-tab';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';

/** A screen of tabs about the selected employee. Its template lists them, in order, as `EmployeeTab`s. */
@Directive()
export abstract class EmployeeTabsBase extends EmployeeViewBase {
  readonly tabs = signal<TabEntryList>([]);

  private readonly listed = viewChildren(EmployeeTab);

  override afterGetView(): void {
    this.tabs.set(
      this.listed().map(({ tab, key, template }) => ({
        name: tab(),
        visible: this.isVisible(key()),
        label: this.getLabel(key()),
        template,
      })),
    );
    super.afterGetView();
  }
}
