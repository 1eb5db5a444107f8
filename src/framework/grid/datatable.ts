import { Component, inject, input, type OnInit } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { TourStep } from '@core/tour/tour-step';
import { GridDrawer } from './parts/grid-drawer';
import { GridFooter } from './parts/grid-footer';
import { GridTableView } from './parts/grid-table';
import { GridTopBar } from './parts/grid-top-bar';
import {
  offeredActions,
  type DatatableAction,
  type DatatableColumnConfig,
  type DatatableDetailConfig,
  type DatatableFooterConfig,
  type DatatableInterfaceConfig,
  type DatatableRow,
  type DatatableSettingsConfig,
  type DatatableSort,
  type DatatableTableConfig,
} from './rules/grid-config';
import { GridColumns } from './state/grid-columns';
import { GridFilters } from './state/grid-filters';
import { GridPreferences } from './state/grid-preferences';
import { GridSelection } from './state/grid-selection';
import { GridSets } from './state/grid-sets';
import { GridSetup } from './state/grid-setup';
import { GridState } from './state/grid-state';

/**
 * The data grid. The parent component provides its `DatatableService`. Except for `label`, the
 * inputs are read only once, at the start. `reload` reads `localData` again.
 */
@Component({
  selector: 'kel-ng-ui-datatable',
  imports: [GridDrawer, GridFooter, GridTableView, GridTopBar, TourStep],
  providers: [
    GridColumns,
    GridFilters,
    GridPreferences,
    GridSelection,
    GridSets,
    GridSetup,
    GridState,
  ],
  template: `
    <div class="sheet" tourStep="datatable-container" [hidden]="state.currentState() === 'loading'">
      @if (state.loadedPreferences()) {
        <kel-grid-top-bar />
        <kel-grid-drawer />
        <kel-grid-table [label]="label()" />
        @if (!setup.tableConfig().scrollbarV) {
          <kel-grid-footer />
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    .sheet {
      position: relative;
      overflow: clip;
      border-radius: var(--mat-sys-corner-medium);
      background: var(--mat-sys-surface);
    }
  `,
})
export class KelNgUiDatatableComponent implements OnInit {
  protected readonly setup = inject(GridSetup);
  protected readonly state = inject(GridState);
  readonly #filters = inject(GridFilters);
  readonly #sets = inject(GridSets);
  readonly #selection = inject(GridSelection);
  readonly #stored = inject(GridPreferences);

  /** The table's name for screen readers. */
  readonly label = input('');
  readonly tableConfig = input<DatatableTableConfig>();
  readonly detailConfig = input<DatatableDetailConfig>();
  /** The sorts to start with, until the user has stored their own. */
  readonly sortsConfig = input<readonly DatatableSort[]>([]);
  readonly columnsConfig = input<readonly DatatableColumnConfig[]>([]);
  readonly interfaceConfig = input<DatatableInterfaceConfig>();
  readonly settingsConfig = input<DatatableSettingsConfig>();
  readonly footerConfig = input<DatatableFooterConfig>();
  readonly globalActionsConfig = input<DatatableAction<DatatableRow[]>[]>();
  readonly rowActionsConfig = input<DatatableAction[]>();
  /** Rows to show instead of the server's. The grid filters, sorts and pages them itself. */
  readonly localData = input<readonly DatatableRow[]>();

  readonly selectionChange = outputFromObservable(this.#selection.selectionChange);
  /** Emits "loading" at the start, and "loaded" once the grid is ready. */
  readonly stateChange = outputFromObservable(this.state.stateChange);
  /** Emits the length of `rows` after each load, but not after filtering or sorting local rows. */
  readonly rowsChange = outputFromObservable(this.state.rowsChange);

  // State that the parent component may read.
  readonly currentState = this.state.currentState.asReadonly();
  readonly loadedPreferences = this.state.loadedPreferences.asReadonly();
  readonly loadingIndicator = this.state.loadingIndicator;
  readonly page = this.state.page.asReadonly();
  readonly rows = this.state.rows.asReadonly();
  readonly nodeTotals = this.state.nodeTotals.asReadonly();
  readonly selectedRows = this.#selection.selectedRows.asReadonly();
  readonly preferences = this.#stored.preferences.asReadonly();
  readonly activeColumns = inject(GridColumns).activeColumns;
  readonly filters = this.#filters.filters.asReadonly();
  readonly activeFilters = this.#filters.activeFilters;
  readonly activePrefs = this.#filters.activePrefs;
  readonly selectedPersonalFilter = this.#filters.selectedPersonalFilter.asReadonly();
  readonly bckPersonalFilters = this.#sets.bckPersonalFilters.asReadonly();
  readonly filteredPersonalFilters = this.#sets.filteredPersonalFilters;

  // Actions that the parent component may take in the user's place, once the grid is "loaded".
  readonly setPage = this.state.setPage.bind(this.state);
  readonly onPage = this.state.onPage.bind(this.state);
  readonly onSizeChange = this.state.onSizeChange.bind(this.state);
  readonly onSort = this.state.onSort.bind(this.state);
  readonly updateActivePrefs = this.state.updateActivePrefs.bind(this.state);
  readonly onReorder = this.state.onReorder.bind(this.state);
  readonly onVisibilityChange = this.state.onVisibilityChange.bind(this.state);
  readonly onSettingClick = this.state.onSettingClick.bind(this.state);
  readonly toggleExpandRow = this.state.toggleExpandRow.bind(this.state);
  readonly toggleFiltersDrawer = this.state.toggleFiltersDrawer.bind(this.state);
  readonly updateFiltersDrawer = this.state.updateFiltersDrawer.bind(this.state);
  readonly doExport = this.state.doExport.bind(this.state);
  readonly onSelect = this.#selection.onSelect.bind(this.#selection);
  readonly updatePreferences = this.#stored.updatePreferences.bind(this.#stored);
  readonly getColumnFilter = this.#filters.getColumnFilter.bind(this.#filters);
  readonly enterColumnFilter = this.#filters.enterColumnFilter.bind(this.#filters);
  readonly blurColumnFilter = this.#filters.blurColumnFilter.bind(this.#filters);
  readonly timeoutColumnFilter = this.#filters.timeoutColumnFilter.bind(this.#filters);
  readonly updateColumnFilter = this.#filters.updateColumnFilter.bind(this.#filters);
  readonly updateActiveFilters = this.#filters.updateActiveFilters.bind(this.#filters);
  readonly attachFilter = this.#filters.attachFilter.bind(this.#filters);
  readonly detachFilter = this.#filters.detachFilter.bind(this.#filters);
  readonly enterPersonalFilter = this.#filters.enterPersonalFilter.bind(this.#filters);
  readonly blurPersonalFilter = this.#filters.blurPersonalFilter.bind(this.#filters);
  readonly timeoutPersonalFilter = this.#filters.timeoutPersonalFilter.bind(this.#filters);
  readonly filterPersonalFilters = this.#sets.filterPersonalFilters.bind(this.#sets);
  readonly onFiltersSelect = this.#sets.onFiltersSelect.bind(this.#sets);
  readonly saveFilter = this.#sets.saveFilter.bind(this.#sets);
  readonly removeFilter = this.#sets.removeFilter.bind(this.#sets);
  readonly clearFilter = this.#sets.clearFilter.bind(this.#sets);
  readonly clearSelectedFilter = this.#sets.clearSelectedFilter.bind(this.#sets);

  ngOnInit(): void {
    this.setup.setDefaultValues({
      tableConfig: this.tableConfig(),
      detailConfig: this.detailConfig(),
      interfaceConfig: this.interfaceConfig(),
      settingsConfig: this.settingsConfig(),
      footerConfig: this.footerConfig(),
      globalActionsConfig: this.globalActionsConfig(),
      rowActionsConfig: this.rowActionsConfig(),
      localData: this.localData,
    });
    void this.state.start(this.columnsConfig(), this.sortsConfig());
  }

  /** Reads the rows from their source again, and shows the first page. */
  reload(): void {
    this.state.reload();
  }

  // Public API: organisations' own screens use these.

  /** Clears all filters. A selected filter set stays selected, but has no filters any more. */
  clearActiveFilters(load = true): void {
    this.#sets.clearFilter(load);
  }

  hasDisplayedActions(): boolean {
    return offeredActions(this.setup.globalActionsConfig(), this.selectedRows()).length > 0;
  }

  hasRowDisplayedActions(row: DatatableRow): boolean {
    return offeredActions(this.setup.rowActionsConfig(), row).length > 0;
  }
}
