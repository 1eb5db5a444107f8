import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { Removal } from '@framework/records/removal';
import { RemovalDialog } from '@framework/records/removal-dialog';
import { ViewBase } from '@framework/screens/bases/view-base';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { HOUSEHOLD_VIEW, type HouseholdMember } from './household-member';
import { HouseholdService } from './household-service';

@Component({
  selector: 'agregado-remove-dialog',
  imports: [KelNgUiPreloader, RemovalDialog],
  template: `
    @if (loaded()) {
      <removal-dialog
        [heading]="labelText('remAgregado') + ' ' + data.card.nome"
        [question]="labelText('warningMessage')"
        [warning]="labelText('warningMessageDocs')"
        [cancelLabel]="labelText('cancelButton')"
        [removeLabel]="labelText('remAgregado')"
        [running]="removal.running()"
        (confirmed)="apagar()"
      />
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
})
export class AgregadoRemoveDialog extends ViewBase {
  readonly #household = inject(HouseholdService);

  readonly data = inject<{ card: HouseholdMember }>(MAT_DIALOG_DATA);
  protected readonly removal = new Removal();

  // Load the view with the same parameters as the tab behind this dialog. Each load refills the
  // same `ViewConfig`, so the tab would otherwise lose the rules for this employee.
  override paramNames = ['pv_cad_nre'];
  override paramValues = [inject(KelColaboradorService).getCurrentSelectedColaborador()];

  constructor() {
    super();
    this.viewName.set(HOUSEHOLD_VIEW);
  }

  apagar(): void {
    void this.removal.run(this.data.card, () => this.#household.del(this.data.card));
  }
}
