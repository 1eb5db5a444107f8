import { Component, inject } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { ViewField } from '@framework/fields/view-field/view-field';
import { KelNgUiDatatableComponent } from '@framework/grid/datatable';
import { DatatableService } from '@framework/grid/datatable-service';
import { EmployeeDatatableListBase } from '@framework/grid/lists/employee-datatable-list-base';
import type { DatatableRow } from '@framework/grid/rules/grid-config';
import { LoadState } from '@framework/screens/load-state';
import { injectPurchasesPath } from './purchases-path';
import { RereadDialog } from './reread-dialog';

const METHODS = { C: 'card', N: 'cash', T: 'transfer' };

/** A list screen about the selected employee, with a column of each type. */
@Component({
  selector: 'sample-purchase-list',
  imports: [KelNgUiDatatableComponent, LoadState, ViewField],
  providers: [DatatableService],
  templateUrl: './purchase-list.html',
})
export class PurchaseList extends EmployeeDatatableListBase {
  readonly #http = inject(HttpApiService);

  gridName = 'AMOSTRAS_COMPRAS';
  rowsService = injectPurchasesPath();
  override rowsXLSX = 'Compras';
  override rowsFilters = [{ prop: 'MEIO', value: 'T', op: '!' }];
  override notColumns = [
    'locationLabel',
    ...Object.values(METHODS),
    ...['count', 'counted', 'reread', 'rereadQuestion', 'remind', 'reminded'],
  ];

  constructor() {
    super();
    this.viewName.set('Amostras_compras');
    this.colabService.setWfProc('');
  }

  override afterGetView(): void {
    this.colabService.showColabAutocompleteVisble();
    const listValues = Object.entries(METHODS).map(([code, key]) => ({
      code,
      value: this.getLabel(key),
    }));
    this.types = [
      { prop: 'REF', width: 100 },
      { prop: 'DESCR', minWidth: 180, width: 260 },
      { prop: 'VALOR', type: 'number', minWidth: 110, width: 120 },
      { prop: 'DATA', type: 'date', minWidth: 130, width: 130 },
      { prop: 'HORA', type: 'time', minWidth: 115, width: 110 },
      { prop: 'CATEGORIA', type: 'domain', domainName: 'AMOSTRAS_CATEGORIA', minWidth: 160 },
      { prop: 'PAGO', type: 'boolean', minWidth: 130, width: 120 },
      { prop: 'MEIO', type: 'select', listValues, minWidth: 160 },
    ];
    super.afterGetView();
  }

  override setConfigurations(): void {
    const tell = (key: string, what: unknown) =>
      this.#http.handleSuccessMessage(`${this.getLabel(key)} ${what}`);
    this.globalActionsConfig = [
      {
        ...this.action('count', (rows: DatatableRow[]) => tell('counted', rows.length)),
        displayFunc: (rows) => rows.length > 0,
      },
    ];
    this.rowActionsConfig = [
      {
        ...this.action('remind', (row: DatatableRow) => tell('reminded', row['REF'])),
        displayFunc: (row) => !row['PAGO'],
      },
      this.action('reread', () => this.openDialog(RereadDialog, this)),
    ];
    super.setConfigurations();
  }
}
