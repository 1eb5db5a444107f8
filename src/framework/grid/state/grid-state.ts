import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, of, Subject, type Observable, type Subscription } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { RepeatedPresses } from '@core/presses';
import { isEmpty } from '@framework/fields/field-values';
import { SpreadsheetService } from '@framework/files/spreadsheet-service';
import { DatatableService, type RowList } from '../datatable-service';
import { withOrder } from '../rules/column-layout';
import { cellText } from '../rules/column-types';
import { DatatableFilterColumnList, type DatatableFilterColumn } from '../rules/filter-column';
import type {
  DatatableColumnConfig,
  DatatableRow,
  DatatableSort,
  GridColumn,
} from '../rules/grid-config';
import { LocalRows } from '../rules/local-rows';
import { usableTotal, type GridPage } from '../rules/paging';
import type { DatatablePreferences } from '../rules/preferences';
import { GridColumns } from './grid-columns';
import { GridFilters } from './grid-filters';
import { GridPreferences } from './grid-preferences';
import { GridSelection } from './grid-selection';
import { GridSets } from './grid-sets';
import { GridSetup } from './grid-setup';

export type GridPhase = 'loading' | 'loaded';

/** One grid: its start, its rows, and the actions that load rows or store preferences. */
@Injectable()
export class GridState {
  readonly #service = inject(DatatableService);
  readonly #spreadsheets = inject(SpreadsheetService);
  readonly #config = inject(ConfigService);
  readonly #destroyRef = inject(DestroyRef);
  readonly #presses = inject(RepeatedPresses);
  readonly #setup = inject(GridSetup);
  readonly #columns = inject(GridColumns);
  readonly #filters = inject(GridFilters);
  readonly #sets = inject(GridSets);
  readonly #selection = inject(GridSelection);
  readonly #stored = inject(GridPreferences);

  readonly #isLocal = computed(() => this.#setup.interfaceConfig().localFiltering);
  readonly #isEndless = computed(() => this.#setup.tableConfig().scrollbarV);
  readonly #loading = signal(true);
  readonly #exporting = signal(false);
  #request?: Subscription;
  #localRows?: LocalRows;
  /** The page that was last requested. `page` may differ until the rows arrive. */
  #offset = 0;

  readonly currentState = signal<GridPhase>('loading');
  readonly loadedPreferences = signal(false);
  readonly drawerOpen = signal(false);
  readonly page = signal<GridPage>({ number: 0, size: 10, total: -1 });
  /** The server's page, all pages so far with endless scrolling, or the filtered local rows. */
  readonly rows = signal<readonly DatatableRow[]>([]);
  readonly failed = signal(false);
  /** The first row of the last load, which carries the totals. */
  readonly nodeTotals = signal<DatatableRow | undefined>(undefined);
  readonly expandedRows = signal<ReadonlySet<DatatableRow>>(new Set());
  readonly stateChange = new Subject<GridPhase>();
  readonly rowsChange = new Subject<number>();
  /** Doesn't emit when endless scrolling adds rows. */
  readonly rowsReplaced = new Subject<void>();

  readonly loadingIndicator = computed(() => this.#loading() || this.#exporting());
  readonly pageRows = computed(() => {
    if (!this.#isLocal() || this.#isEndless()) return this.rows();
    const { number, size } = this.page();
    return this.rows().slice(number * size, (number + 1) * size);
  });
  /** The summary row's texts, by `prop`. */
  readonly summary = computed(() => {
    const cells = this.#columns.columnsConfig().map((column) => {
      const value = this.rows().length ? this.#summaryValue(column) : undefined;
      return [column.prop, isEmpty(value) ? '' : cellText(value, column)] as const;
    });
    return Object.fromEntries(cells);
  });

  constructor() {
    this.#filters.changed.pipe(takeUntilDestroyed()).subscribe(() => this.setPage(0));
    this.rowsReplaced.subscribe(() => this.expandedRows.set(new Set()));
    this.#destroyRef.onDestroy(() => this.#request?.unsubscribe());
  }

  async start(columns: readonly DatatableColumnConfig[], sorts: readonly DatatableSort[]) {
    const { gridName, drawerStartOpen } = this.#setup.interfaceConfig();
    this.drawerOpen.set(drawerStartOpen);
    this.stateChange.next('loading');
    const stored = await this.#stored.read(gridName);
    if (this.#destroyRef.destroyed) return;
    this.#startPrefsFilters(columns, sorts, stored);

    const sets = await firstValueFrom(this.#service.getPersonalFilters(gridName));
    this.#sets.startPersonalFilters(sets);
    this.loadedPreferences.set(true);
    this.#endStart();
  }

  /** Shows the page `offset`, counted from 0. Reads loaded local rows again only with `force`. */
  setPage(offset: number, force = false): void {
    this.#offset = offset;
    if (this.#isLocal() && !force) {
      // The running load will apply the current filters when its rows arrive.
      if (this.#request && !this.#request.closed) return;
      if (this.#localRows) return this.#showLocal(this.#localRows);
    }
    this.#request?.unsubscribe();
    this.#loading.set(true);
    this.#request = this.#source(offset).subscribe((rows) => {
      this.#loading.set(false);
      this.#take(rows);
      this.#endStart();
    });
  }

  reload(): void {
    // Before the first request there are no columns yet, and the grid will load its rows anyway.
    if (this.#request) this.setPage(0, true);
  }

  retry(): void {
    this.setPage(this.#offset, true);
  }

  /** For endless scrolling: loads the next page, unless a load is running or has just failed. */
  loadMore(): void {
    const { number, total } = this.page();
    if (this.#loading() || this.failed() || this.rows().length >= total) return;
    this.setPage(number + 1);
  }

  onPage(offset: number): void {
    this.#updatePagination({ number: offset });
    this.setPage(offset);
    this.#store();
  }

  onSizeChange(size: number): void {
    this.#updatePagination({ size });
    this.onPage(0);
  }

  onSort(sorts: readonly DatatableSort[]): void {
    this.#columns.sortsConfig.set(sorts);
    this.setPage(0);
    this.#store();
  }

  /** Sets or removes one column's sort and keeps the others. Doesn't store the preferences. */
  updateActivePrefs({ prop, order }: Pick<DatatableFilterColumn, 'prop' | 'order'>, load = true) {
    this.#columns.sortsConfig.update((sorts) => withOrder(sorts, prop, order));
    if (load) this.setPage(0);
  }

  /** `from` and `to` are indexes among the shown data columns. */
  onReorder(from: number, to: number): void {
    if (from === to) return;
    this.#columns.move(from, to);
    this.#store();
  }

  onVisibilityChange({ prop }: Pick<DatatableFilterColumn, 'prop'>): void {
    this.#columns.toggleColumn(prop);
    this.#filters.showAll();
    this.setPage(0);
    this.#store();
  }

  onSettingClick(density: number): void {
    this.#stored.change({ density });
    this.#store();
  }

  toggleFiltersDrawer(): void {
    this.#presses.swallowRest();
    this.drawerOpen.update((open) => !open);
  }

  /** Opens the drawer. There's nothing else to update: its height always fits its content. */
  updateFiltersDrawer(): void {
    this.drawerOpen.set(true);
  }

  toggleExpandRow(row: DatatableRow): void {
    const expanded = new Set(this.expandedRows());
    if (!expanded.delete(row)) expanded.add(row);
    this.expandedRows.set(expanded);
  }

  /** Exports the shown columns, with the current filters and sorts. */
  async doExport(): Promise<void> {
    if (this.#exporting()) return;
    this.#exporting.set(true);
    const columns = this.#columns
      .activeColumns()
      .map(({ prop }) => ({ ...this.#filters.getColumnFilter(prop), value: '' }));
    const list = new DatatableFilterColumnList([...columns, ...this.#filters.requestEntries()]);
    const file = await firstValueFrom(this.#service.doExport(list), { defaultValue: undefined });
    if (file) await this.#spreadsheets.save(file);
    this.#exporting.set(false);
  }

  #startPrefsFilters(
    columns: readonly DatatableColumnConfig[],
    sorts: readonly DatatableSort[],
    stored: DatatablePreferences,
  ): void {
    const number = this.#isEndless() ? 0 : stored.page;
    this.page.set({ number, size: stored.size, total: -1 });
    this.#columns.start(columns, sorts, stored.columns);
    this.#service.setColumnsConfig(this.#columns.columnsConfig());
    this.#filters.start();
    this.setPage(number);
  }

  #source(offset: number): Observable<RowList> {
    const localData = this.#setup.localData();
    if (localData) return of([...localData]);
    const list = new DatatableFilterColumnList(this.#filters.requestEntries());
    return this.#service.getRows(offset + 1, this.page().size, this.#isLocal() ? undefined : list);
  }

  #take(rows: RowList): void {
    const offset = this.#offset;
    const appends = this.#isEndless() && offset > 0;
    this.failed.set(!!rows.failed);
    // The new rows replace the selected ones, which the user could then neither see nor deselect.
    const clears = !this.#isEndless() || (!appends && this.#selection.selectedRows().length > 0);
    if (clears) this.#selection.onSelect([]);

    if (rows.failed) {
      this.#localRows = undefined;
      if (!appends) {
        this.rows.set([]);
        this.#updatePagination({ number: offset });
      }
    } else if (this.#isLocal()) {
      const language = this.#config.getLanguage();
      this.#localRows = new LocalRows(rows, this.#columns.columnsConfig(), language);
      this.#showLocal(this.#localRows);
      if (offset !== this.#offset) this.#store();
    } else if (rows.length || appends || !offset) {
      this.#showFromServer(rows, appends);
    } else {
      return this.onSizeChange(this.page().size);
    }
    this.rowsChange.next(this.rows().length);
  }

  #showFromServer(rows: RowList, appends: boolean): void {
    const first = rows.at(0);
    const before = appends ? this.rows().length : this.#offset * this.page().size;
    const told = first?.[this.#service.isNode() ? 'totaltablerows' : 'FW_GRID_ROWS'];
    if (first) this.nodeTotals.set(first);
    this.rows.set(appends ? [...this.rows(), ...rows] : rows);
    this.#updatePagination({
      number: this.#offset,
      total: usableTotal(told, before + rows.length),
    });
    if (!appends) this.rowsReplaced.next();
  }

  #showLocal(localRows: LocalRows): void {
    const rows = localRows.filterRows(this.#filters.requestEntries());
    if (this.#offset * this.page().size >= rows.length) this.#offset = 0;
    this.rows.set(rows);
    this.#updatePagination({ number: this.#offset, total: rows.length });
    this.rowsReplaced.next();
  }

  #summaryValue({ prop, type, summaryFunc }: GridColumn): unknown {
    if (!this.#isLocal()) {
      return this.nodeTotals()?.[this.#service.isNode() ? prop : `FW_SUM_${prop}`];
    }
    if (type === 'number') return this.#localRows?.sumTotals(prop);
    return summaryFunc?.(this.rows().map((row) => row[prop]));
  }

  #updatePagination(changes: Partial<GridPage>): void {
    this.page.update((page) => ({ ...page, ...changes }));
  }

  #store(): void {
    this.#stored.change({ page: this.#isEndless() ? 0 : this.#offset, size: this.page().size });
    this.#stored.updatePreferences();
  }

  #endStart(): void {
    const isReady = this.loadedPreferences() && !this.#loading();
    if (!isReady || this.currentState() === 'loaded') return;
    this.currentState.set('loaded');
    this.stateChange.next('loaded');
  }
}
