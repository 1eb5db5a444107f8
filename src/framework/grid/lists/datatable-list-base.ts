import type { ComponentType } from '@angular/cdk/portal';
import { Directive, inject, Injector, output, signal, viewChild, type OnInit } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { nextTurn } from '@core/next-turn';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ViewHolder } from '@framework/screens/bases/view-holder';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { KelNgUiDatatableComponent } from '../datatable';
import { DatatableService, type DatatableStartUpFilter } from '../datatable-service';
import type {
  DatatableAction,
  DatatableColumnConfig,
  DatatableFooterConfig,
  DatatableInterfaceConfig,
  DatatableRow,
  DatatableSettingsConfig,
} from '../rules/grid-config';
import type { GridPhase } from '../state/grid-state';
import { columnsOf, labelsOf, type ColumnTypeEntry } from './view-to-grid';

/**
 * A screen that shows one grid. The columns come from the screen's view file. Another view file has
 * the texts that all grids share. The subclass provides `DatatableService`, and names its grid
 * `#dataTable`.
 */
@Directive()
export abstract class DatatableListBase extends ViewHolder implements OnInit {
  protected readonly fabService = inject(KelFabService);
  protected readonly viewService = inject(KelNgViewConfigService);
  protected readonly datatableService = inject(DatatableService);
  protected readonly dialog = injectDialog();
  readonly #injector = inject(Injector);

  readonly selectionChange = output<DatatableRow[]>();
  readonly stateChange = output<GridPhase>();
  readonly rowsChange = output<number>();
  readonly dataTable = viewChild<KelNgUiDatatableComponent>('dataTable');

  /** The key of the stored preferences and filter sets. */
  abstract gridName: string;
  /** The server path that returns the rows. */
  abstract rowsService: string;
  /** Sent with every request for rows, and with an export. */
  rowsData: Record<string, unknown> = {};
  /** The export's file name. */
  rowsXLSX?: string;
  rowsFilters: DatatableStartUpFilter[] = [];
  /** The columns' types and settings, such as widths. A column without a type is plain text. */
  types: ColumnTypeEntry[] = [];
  /** The keys of the view file that aren't columns. */
  notColumns: string[] = [];
  globalActionsConfig: DatatableAction<DatatableRow[]>[] = [];
  rowActionsConfig: DatatableAction[] = [];

  // These need no signals: they are complete before `loadedConfigs` lets the template read them.
  dataTableViewName = '';
  dataTableViewConfig?: ViewConfig;
  interfaceConfig: DatatableInterfaceConfig = {};
  settingsConfig: DatatableSettingsConfig = {};
  footerConfig: DatatableFooterConfig = {};
  columnsConfig: DatatableColumnConfig[] = [];

  /** While this is true, the template shows the grid. */
  readonly loadedConfigs = signal(false);
  /** Until this is true, the template shows `load-state`. */
  readonly loadedData = signal(false);
  /** A view couldn't be loaded, or has no columns. */
  readonly error = signal(false);
  readonly errorText = ownTexts({
    pt: 'Não foi possível carregar esta lista.',
    en: "This list couldn't be loaded.",
  });

  ngOnInit(): void {
    void this.start();
  }

  start(): Promise<void> {
    this.dataTableViewName = `${this.viewService.getAppName()}Datatable`;
    this.resetFab();
    this.setParams();
    return this.getViewConfig();
  }

  setParams(): void {
    this.loadedConfigs.set(false);
    this.loadedData.set(false);
    this.paramNames = [];
    this.paramValues = [];
  }

  async getViewConfig(): Promise<void> {
    this.beginRun();
    this.error.set(false);
    const load = (name: string) =>
      this.viewService.loadInterface(name, this.paramNames, this.paramValues);
    const [labels, view] = await this.unlessOvertaken(
      Promise.all([load(this.dataTableViewName), this.viewConfig() ?? load(this.viewName())]),
    );
    if (!labels) return this.error.set(true);
    this.dataTableViewConfig = labels;
    this.afterGetDataTableView();
    this.beforeGetView();
    if (!view) return this.error.set(true);
    this.viewConfig.set(view);
    this.afterGetView();
  }

  afterGetDataTableView(): void {
    const labels = labelsOf(this.dataTableViewConfig?.view ?? {});
    this.interfaceConfig = { gridName: this.gridName, ...labels.interface };
    this.settingsConfig = labels.settings;
    this.footerConfig = labels.footer;
  }

  beforeGetView(): void {
    this.columnsConfig = [];
  }

  afterGetView(): void {
    const { rowsService, rowsData, rowsXLSX, rowsFilters } = this;
    this.datatableService.setRowsService(rowsService, rowsData, rowsXLSX, rowsFilters);
    const view = this.viewConfig()?.view ?? {};
    this.columnsConfig.push(...columnsOf(view, this.types, this.notColumns, this.#injector));
    if (this.columnsConfig.length) this.setConfigurations();
    else this.error.set(true);
  }

  /** Override this to fill `globalActionsConfig` and `rowActionsConfig`, then call `super`. */
  setConfigurations(): void {
    this.configFab();
    nextTurn(this.ifStillCurrent(() => this.loadedConfigs.set(true)));
  }

  configFab(): void {}

  isVisible(key: string): boolean {
    return !!this.viewConfig()?.view[key]?.visible;
  }

  getLabel(key: string): string {
    return this.viewConfig()?.view[key]?.label ?? '';
  }

  isFabVisible(): boolean {
    return this.isVisible('fab');
  }

  onStateChange(state: GridPhase): void {
    this.loadedData.set(state === 'loaded');
    this.stateChange.emit(state);
  }

  onSelectionChange(rows: DatatableRow[]): void {
    this.selectionChange.emit(rows);
  }

  onRowsChange(count: number): void {
    this.rowsChange.emit(count);
  }

  /** The grid reloads when the dialog closes with a result. */
  openDialog(component: ComponentType<unknown>, data: unknown): void {
    this.dialog
      .open(component, { data })
      .afterClosed()
      .subscribe((result) => result && this.dataTable()?.reload());
  }

  /** An action whose label is in the view file under `id`. */
  protected action<T>(id: string, run: (target: T) => void): DatatableAction<T> {
    return { id, event: id, label: this.getLabel(id), eventFunc: (_, target) => run(target) };
  }
}
