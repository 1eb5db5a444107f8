import { Component, computed, Directive, inject, signal } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelNgUiDatatableModule } from '@framework/grid/datatable-module';
import { DatatableService } from '@framework/grid/datatable-service';
import type { DatatableColumnConfig } from '@framework/grid/rules/grid-config';
import {
  CustomCurrencyPipe,
  CustomDatePipe,
  CustomNumericPipe,
} from '@framework/pipes/display-pipes';
import { localPeople } from './local-people';
import { injectPurchasesPath } from './purchases-path';

const AMOUNT = {
  type: 'number',
  pipe: new CustomCurrencyPipe(),
  internalPipe: new CustomNumericPipe(),
} as const;
const DATE = { type: 'date', pipe: new CustomDatePipe(), minWidth: 130 } as const;

/** Each grid needs its own `DatatableService`: this directive provides one to its grid. */
@Directive({ selector: '[samplePurchases]', providers: [DatatableService] })
export class PurchasesSource {
  constructor() {
    inject(DatatableService).setRowsService(injectPurchasesPath(), {}, 'Compras');
  }
}

/** Two grids without a list base class: one with local rows, one that loads more on scrolling. */
@Component({
  selector: 'sample-local-tables',
  imports: [KelNgUiDatatableModule, KelNgUiPreloader, PurchasesSource],
  providers: [DatatableService],
  templateUrl: './local-tables.html',
  styles: `
    h2 {
      margin: var(--kel-space-4) var(--kel-space-2) var(--kel-space-2);
    }
  `,
})
export class LocalTables {
  protected readonly people = localPeople();
  protected readonly peopleState = signal('loading');
  protected readonly purchasesState = signal('loading');
  protected readonly texts = ownTexts({
    pt: {
      people: '10 000 pessoas, sem servidor',
      purchases: 'As suas compras, sem páginas',
      peopleColumns: ['Número', 'Nome', 'Equipa', 'Saldo', 'Desde'],
      purchaseColumns: ['Ref.', 'Descrição', 'Valor', 'Data'],
    },
    en: {
      people: '10,000 people, without a server',
      purchases: 'Your purchases, without pages',
      peopleColumns: ['Number', 'Name', 'Team', 'Balance', 'Since'],
      purchaseColumns: ['Ref.', 'Description', 'Amount', 'Date'],
    },
  });
  protected readonly peopleColumns = computed(() =>
    named(this.texts().peopleColumns, [
      { prop: 'code', width: 100, minWidth: 110 },
      { prop: 'name', width: 300, minWidth: 200 },
      { prop: 'team' },
      { prop: 'balance', ...AMOUNT, minWidth: 130 },
      { prop: 'since', ...DATE },
    ]),
  );
  protected readonly purchaseColumns = computed(() =>
    named(this.texts().purchaseColumns, [
      { prop: 'REF', width: 100 },
      { prop: 'DESCR', width: 300, minWidth: 200 },
      { prop: 'VALOR', ...AMOUNT },
      { prop: 'DATA', ...DATE },
    ]),
  );

  constructor() {
    inject(KelColaboradorService).hideColabAutocompleteVisble();
  }
}

function named(names: string[], columns: Omit<DatatableColumnConfig, 'name'>[]) {
  return columns.map((column, index) => ({ ...column, name: names[index] }));
}
