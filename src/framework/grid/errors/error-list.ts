import { Component, inject, type OnDestroy } from '@angular/core';
import { Router } from '@angular/router';
import type { Observable } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { injectTellSave, readSave } from '@core/http/save-result';
import { TourStep } from '@core/tour/tour-step';
import { ErrorsGuard } from '@framework/errors/errors-guard';
import { ErrorsService } from '@framework/errors/errors-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { asText } from '@framework/values/texts';
import { KelNgUiDatatableComponent } from '../datatable';
import { DatatableService } from '../datatable-service';
import { DatatableListBase } from '../lists/datatable-list-base';
import type { DatatableRow } from '../rules/grid-config';
import { ErrorDialog } from './error-dialog';

const SAMPLE_REPORT: DatatableRow = {
  message: "Cannot read properties of undefined (reading 'length')",
  error_stack:
    "TypeError: Cannot read properties of undefined (reading 'length')\n    at main.js:1:1",
  location: '/fenwa/Colaborador/Pessoal',
  origin: 'https://rh.exemplo.pt',
  app: 'Tarvelo v1.0.0',
  schema: 'DEV',
  locale: 'pt',
  source: 'web',
  user_agent: 'Mozilla/5.0',
  type: 'TypeError',
  created_date: '2025-03-09 17:42:00',
};

const idOf = (row: DatatableRow) => row['id'] as number | string;

/** The error reports that the clients have sent: to read, and to delete. */
@Component({
  selector: 'kel-ng-ui-errors',
  imports: [KelNgUiDatatableComponent, LoadState, TourStep],
  providers: [DatatableService],
  templateUrl: './error-list.html',
})
export class ErrorList extends DatatableListBase implements OnDestroy {
  readonly #guard = inject(ErrorsGuard);
  readonly #errors = inject(ErrorsService);
  readonly #toolbar = inject(ToolbarService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #router = inject(Router);
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #tell = injectTellSave();
  readonly #testLabel = ownTexts({ pt: 'Testar', en: 'Test' });

  gridName = 'ERRORS_DATATABLE';
  rowsService = 'errors/{client}/{source}/{lang}/grid';
  override notColumns = [
    'locationLabel',
    'title',
    'view',
    'delete',
    'deleteType',
    'error_stack',
    'deleteSuccessMsg',
    'closeBtn',
  ];
  override types = [
    { prop: 'id', width: 90 },
    { prop: 'created_date', minWidth: 160, width: 160 },
    { prop: 'type', minWidth: 130, width: 140 },
    { prop: 'message', minWidth: 220, width: 360 },
    { prop: 'location', minWidth: 140, width: 200 },
    { prop: 'login_id', minWidth: 120, width: 100 },
  ];

  constructor() {
    super();
    whenStored(() => this.dataTable()?.reload());
  }

  override async start(): Promise<void> {
    // Error reports are always read over REST, whatever kind of server is configured.
    this.datatableService.setOverrideServices('node');
    this.#colleagues.hideColabAutocompleteVisble();
    if (!(await this.unlessOvertaken(this.#guard.canActivate()))) return;
    this.viewName.set(`${this.viewService.getAppName()}UiErrors`);
    return super.start();
  }

  ngOnDestroy(): void {
    this.datatableService.setOverrideServices('oracle');
  }

  override setConfigurations(): void {
    if (!this.#toolbar.getAppInfo()?.autoBreadcrumbs) {
      this.#toolbar.setHeaderLocation({
        name: this.getLabel('locationLabel'),
        route: this.#router.url,
        group: this.viewName(),
        order: 1,
      });
    }
    this.globalActionsConfig = [
      {
        ...this.action('delete', (rows: DatatableRow[]) => this.delete(rows.map(idOf))),
        displayFunc: (rows) => rows.length > 1,
      },
    ];
    if (this.#config.isDevelopmentMode()) {
      const test = this.action<DatatableRow[]>('test', () => this.view(SAMPLE_REPORT));
      this.globalActionsConfig.push({ ...test, label: this.#testLabel() });
    }
    this.rowActionsConfig = [
      this.action('view', (row) => this.view(row)),
      this.action('delete', (row) => this.delete([idOf(row)])),
      this.action('deleteType', (row) => this.deleteType(row)),
    ];
    super.setConfigurations();
  }

  override isFabVisible(): boolean {
    return false;
  }

  view(row: DatatableRow): void {
    this.dialog.open(ErrorDialog, {
      data: { ...row, viewConfig: this.viewConfig() },
      maxWidth: '90vw',
    });
  }

  delete(ids: (number | string)[]): void {
    void this.#tellEnd(this.#errors.del(ids, ''));
  }

  /** Deletes all reports of the row's type. If the row has no type, deletes only this report. */
  deleteType(row: DatatableRow): void {
    const type = asText(row['type']);
    if (type) void this.#tellEnd(this.#errors.del(undefined, type));
    else this.delete([idOf(row)]);
  }

  async #tellEnd(deletion: Observable<ApiResponse>): Promise<void> {
    const result = await readSave(deletion, 'envelope');
    if (result.unconfirmed) this.#tell(result);
    if (result.status > 0) this.#http.handleSuccessMessage(this.getLabel('deleteSuccessMsg'));
  }
}
