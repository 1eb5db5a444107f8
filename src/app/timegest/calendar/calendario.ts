import { Component, inject, signal, viewChild, type OnInit, type TemplateRef } from '@angular/core';
import { Router } from '@angular/router';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { KelNgCalendarService } from '@framework/calendar/calendar-service';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { CALENDAR_VIEW, injectRequestDialogs } from '../requests/request-dialogs';
import { REQUEST_KINDS } from '../requests/request-kinds';
import { RequestTemplates } from '../requests/request-templates';

/** The selected employee's time, and the place from which requests start. */
@Component({
  selector: 'app-calendario',
  imports: [LoadState, RequestTemplates],
  templateUrl: './calendario.html',
})
export class Calendario extends EmployeeViewBase implements OnInit {
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #calendar = inject(KelNgCalendarService);
  readonly #requestDialogs = injectRequestDialogs();
  readonly #checks = new Latest();
  private readonly requests = viewChild.required(RequestTemplates);

  /** The selected person has passed the employee check. */
  readonly hasAddEvents = signal(false);
  readonly loading = signal(false);

  constructor() {
    super();
    this.viewName.set(CALENDAR_VIEW);
  }

  /** Unlike its base, this screen keeps its view when another employee is selected. */
  override ngOnInit(): void {
    this.colabService.setWfProc('PAY_TG_CALENDAR');
    void this.start();
  }

  override afterGetView(): void {
    this.#toolbar.setHeaderTitle(this.labelText('Titulo'));
    this.#toolbar.setHeaderLocation({
      name: this.labelText('N2'),
      route: this.#router.url,
      group: CALENDAR_VIEW,
      order: 1,
    });
    this.subscriptions();
    this.refreshEvents();
    super.afterGetView();
  }

  subscriptions(): void {
    this.colaboradorSelected.set(this.colabService.getSelectedOrOwn());
    this.selectedColabSub = this.colabService.getSelectedColaborador().subscribe(() => {
      const employee = this.colabService.getSelectedOrOwn();
      if (employee !== this.colaboradorSelected()) this.colabChange(employee);
    });
  }

  colabChange(employee: string): void {
    this.colaboradorSelected.set(employee);
    this.#calendar.clearSelection();
    this.refreshEvents();
  }

  refreshEvents(): void {
    void this.#checkEmployee();
  }

  onDialogClose(result: unknown): void {
    if (result) this.refreshEvents();
  }

  override configFab(): void {
    this.configMenuItems();
  }

  configMenuItems(): void {
    const items = REQUEST_KINDS.filter(([key]) => this.isVisible(key)).map(([key, template]) => ({
      label: this.getLabel(key),
      elem: this.requests()[template](),
    }));
    if (!items.length) return this.resetFab();
    this.fabService.take(this, {
      ...FAB_ADD,
      name: this.getLabel('fab') || FAB_ADD.name,
      visible: 'isFabVisible',
      menu: { items, choose: 'openGenericDialog', disabled: 'defaultDisableMenuItemFunction' },
    });
  }

  isFabVisible(): boolean {
    return this.isVisible('fab') && this.hasAddEvents() && this.loaded() && !this.loading();
  }

  defaultDisableMenuItemFunction(): boolean {
    return false;
  }

  async openGenericDialog(template: TemplateRef<unknown>): Promise<void> {
    const days = this.#calendar.getDtsSelectedItems();
    const request = this.#requestDialogs.request(template, days, this.viewConfig());
    const saved = await this.unlessOvertaken(request);
    if (saved) this.#calendar.clearSelection();
    this.onDialogClose(saved);
  }

  async #checkEmployee(): Promise<void> {
    const isLatest = this.#checks.begin();
    this.hasAddEvents.set(false);
    const isEmployee = await this.colabService.checkColaborador().catch(nothingIfUnread);
    if (isLatest()) this.hasAddEvents.set(!!isEmployee);
  }
}
