import { Directive, inject, signal, type OnDestroy } from '@angular/core';
import type { Subscription } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { sameEmployee } from '@framework/values/employee-number';
import { TabsViewBase } from './tabs-view-base';

// Public API: organisations' own screens use these.

/** A container of tabs that loads its view again for each newly selected employee. */
@Directive()
export abstract class EmployeeTabsViewBase extends TabsViewBase implements OnDestroy {
  protected readonly KelColaboradorService = inject(KelColaboradorService);
  protected readonly config = inject(ConfigService);
  readonly #endFormerWfProc = this.KelColaboradorService.endFormerWfProc();
  #selections?: Subscription;

  readonly colaboradorSelected = signal(this.KelColaboradorService.getCurrentSelectedColaborador());
  readonly lastColab = signal('');

  ngOnDestroy(): void {
    this.#selections?.unsubscribe();
  }

  override childInit(): void {
    if (!this.#selections) {
      this.#endFormerWfProc();
      this.colaboradorSelected.set(this.KelColaboradorService.getCurrentSelectedColaborador());
    }
    this.#selections ??= this.KelColaboradorService.getSelectedColaborador().subscribe((code) => {
      const isOther = !sameEmployee(code, this.colaboradorSelected());
      if (code && isOther && !(Number(code) < 0)) this.colabChange(code);
    });
    this.KelColaboradorService.showColabAutocompleteVisble();
  }

  override childConfigView(): void {
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.colaboradorSelected()];
  }

  colabChange(employee: string): void {
    this.loaded.set(false);
    this.lastColab.set(this.colaboradorSelected());
    this.colaboradorSelected.set(employee);
    void this.loadviewConfig();
    this.childColabChange();
  }

  childColabChange(): void {}
}
