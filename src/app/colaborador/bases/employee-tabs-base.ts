import { Directive, signal, viewChildren } from '@angular/core';
import type { TabEntryList } from '@framework/fields/tabs/tabs';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { EmployeeTab } from './employee-tab';

/**
 * A screen of tabs about the selected employee. Its template lists them, in order, as
 * `EmployeeTab`s. The open tab is created before the screen's own view has loaded, so don't pass a
 * tab anything from that view.
 */
@Directive()
export abstract class EmployeeTabsBase extends EmployeeViewBase {
  readonly tabs = signal<TabEntryList>([]);

  private readonly listed = viewChildren(EmployeeTab);

  override afterGetView(): void {
    const tabs: TabEntryList = this.listed().map(({ tab, key, template }) => ({
      name: tab(),
      visible: this.isVisible(key()),
      label: this.getLabel(key()),
      template,
    }));
    const open = this.#openOne(tabs);
    const started = this.takeEarly(open?.template);
    if (open) open.started = started;
    this.tabs.set(tabs);
    super.afterGetView();
  }

  protected override contentAhead() {
    const likely = this.#openOne(this.tabs()) ?? this.listed().at(this.selectedIndex());
    return likely?.template;
  }

  #openOne(tabs: TabEntryList) {
    return tabs.filter(({ visible }) => visible).at(this.selectedIndex());
  }
}
