import { Directive, inject, input, signal, type OnDestroy } from '@angular/core';
import { Router } from '@angular/router';
import type { Subscription } from 'rxjs';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { sameEmployee } from '@framework/values/employee-number';
import { DatatableListBase } from './datatable-list-base';

/** A list about the selected employee. Selecting another one creates a new grid. */
@Directive()
export abstract class EmployeeDatatableListBase extends DatatableListBase implements OnDestroy {
  protected readonly colabService = inject(KelColaboradorService);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  #selections?: Subscription;

  /** Whether the screen adds its own breadcrumb. */
  readonly showLocation = input(true);
  /** Empty when nobody is selected. */
  readonly colaboradorSelected = signal('');

  ngOnDestroy(): void {
    this.#selections?.unsubscribe();
  }

  override setParams(): void {
    this.#selections ??= this.colabService.getSelectedColaborador().subscribe((employee) => {
      if (sameEmployee(employee, this.colaboradorSelected())) return;
      this.loadUserData();
      void this.getViewConfig();
    });
    this.loadUserData();
  }

  loadUserData(): void {
    super.setParams();
    this.colaboradorSelected.set(this.colabService.getCurrentSelectedColaborador());
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.colaboradorSelected()];
    this.rowActionsConfig = [];
    this.globalActionsConfig = [];
  }

  override beforeGetView(): void {
    this.rowsData = { ...this.rowsData, pv_cad_nre: this.colaboradorSelected() };
    super.beforeGetView();
  }

  override setConfigurations(): void {
    if (this.showLocation()) {
      const view = this.viewConfig()?.view ?? {};
      this.#toolbar.setHeaderLocation({
        name: (view['locationLabel'] ?? view['location'] ?? view['N1'])?.label,
        route: this.#router.url,
        group: this.viewName(),
        order: 2,
      });
    }
    super.setConfigurations();
  }
}
