import { Directive, inject, signal, viewChildren, type OnDestroy } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import type { TabEntryList } from '@framework/fields/tabs/tabs';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { EarlyTab } from './early-tab';
import { EmployeeTab } from './employee-tab';

/** A screen of tabs about the selected employee. Its template lists them, in order, as `EmployeeTab`s. */
@Directive()
export abstract class EmployeeTabsBase extends EmployeeViewBase implements OnDestroy {
  readonly #api = inject(HttpApiService);
  #early?: EarlyTab;

  readonly tabs = signal<TabEntryList>([]);
  /** The open tab starts beside the screen's own view. Off where a tab is given something of that view. */
  protected readsAhead = true;

  private readonly listed = viewChildren(EmployeeTab);

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.#early?.drop();
  }

  override getViewConfig() {
    // The screen asks first: its view must not wait for a shared reply that is held back for the tab.
    const view = super.getViewConfig();
    const likely = this.#openOne(this.tabs()) ?? this.listed().at(this.selectedIndex());
    this.#early?.drop();
    this.#early = likely && this.readsAhead ? new EarlyTab(likely.template, this.#api) : undefined;
    return view;
  }

  override afterGetView(): void {
    const tabs: TabEntryList = this.listed().map(({ tab, key, template }) => ({
      name: tab(),
      visible: this.isVisible(key()),
      label: this.getLabel(key()),
      template,
    }));
    const open = this.#openOne(tabs);
    if (open && open.template === this.#early?.template) open.started = this.#early.take();
    else this.#early?.drop();
    this.tabs.set(tabs);
    super.afterGetView();
  }

  #openOne(tabs: TabEntryList) {
    return tabs.filter(({ visible }) => visible).at(this.selectedIndex());
  }
}
