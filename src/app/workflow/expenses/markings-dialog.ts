import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { MarksList } from '@app/timegest/markings/clock-marking';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows } from '@core/http/read-reply';
import { ViewBase } from '@framework/screens/bases/view-base';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { LoadState } from '@framework/screens/load-state';
import { MarkingDays } from '../time/marking-days';

// Public API: organisations' own screens use these.

export interface ExpenseMarkingsData {
  card: { CAD_NRE: string | number; D_START: unknown; D_END: unknown };
}

/** An employee's clock markings and schedules over the days of an expense. */
@Component({
  selector: 'app-despesas-detalhe-marcacoes',
  imports: [DialogFrame, LoadState, MarkingDays],
  template: `
    <dialog-frame
      [heading]="getLabel('Titulo')"
      [loading]="!formSpec()"
      [cancelLabel]="getLabel('botaoFechar')"
      (cancelled)="dialogRef.close()"
    >
      @if (loaded()) {
        <marking-days [list]="content()" [viewConfig]="viewConfig()" [hasSch]="true" />
      } @else if (formSpec()) {
        <load-state panel [page]="this" />
      }
    </dialog-frame>
  `,
})
export class ExpenseMarkingsDialog extends ViewBase<MarksList> {
  readonly #http = inject(HttpApiService);
  readonly #card = inject<ExpenseMarkingsData>(MAT_DIALOG_DATA).card;
  protected readonly dialogRef = inject(MatDialogRef);

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMain_DetalheDespesasMarcacoesfluxosDeTrabalho');
  }

  override setConfigurations(): void {
    const request = this.#http.read('pay_tg_ass_mar_json.get_marks_sch', {
      pv_cad_nre: this.#card.CAD_NRE,
      pv_dt_ini: this.dateService.formatDate(this.#card.D_START, 'YYYYMMDD'),
      pv_dt_fim: this.dateService.formatDate(this.#card.D_END, 'YYYYMMDD'),
    });
    void this.showWhenRead(readRows<MarksList[number]>(request, 'MarksList'), (list) =>
      this.content.set(list),
    );
  }
}
