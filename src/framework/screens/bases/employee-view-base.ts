import { Directive, inject, signal, type OnDestroy, type OnInit } from '@angular/core';
import type { Subscription } from 'rxjs';
import { ViewBase } from './view-base';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { sameEmployee } from '@framework/values/employee-number';

/** A read-only or container screen about the selected employee. It starts again for each new one. */
@Directive()
export abstract class EmployeeViewBase<T = unknown>
  extends ViewBase<T>
  implements OnInit, OnDestroy
{
  protected readonly colabService = inject(KelColaboradorService);
  protected selectedColabSub?: Subscription;
  readonly #endFormerWfProc = this.colabService.endFormerWfProc();
  #person?: string;

  /** Empty when nobody is selected. */
  readonly colaboradorSelected = signal('');
  readonly selectedIndex = signal(0);

  override ngOnInit(): void {
    this.#endFormerWfProc();
    this.selectedColabSub ??= this.colabService.getSelectedColaborador().subscribe((employee) => {
      if ((employee ?? '') === this.colaboradorSelected()) return;
      // Nobody selected and the user's own number are one person, and a change of process sends both.
      if (sameEmployee(this.colabService.getSelectedOrOwn(), this.#person)) {
        return this.colaboradorSelected.set(employee ?? '');
      }
      // The content is taken down at once, so that it is gone before its view is, and is always
      // made anew.
      this.loaded.set(false);
      this.viewConfig.set(undefined);
      void this.start();
    });
    super.ngOnInit();
  }

  ngOnDestroy(): void {
    this.selectedColabSub?.unsubscribe();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.colaboradorSelected.set(this.colabService.getCurrentSelectedColaborador());
    this.#person = this.colabService.getSelectedOrOwn();
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.colaboradorSelected()];
  }

  override afterGetView(): void {
    this.acColaborador();
    super.afterGetView();
  }

  /** Screens that must not offer the picker hide it here. */
  acColaborador(): void {
    this.colabService.showColabAutocompleteVisble();
  }
}
