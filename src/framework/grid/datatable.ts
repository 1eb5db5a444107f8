import { Component, inject, input, type OnInit } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { TourStep } from '@core/tour/tour-step';
import { GridDrawer } from './parts/grid-drawer';
import { GridFooter } from './parts/grid-footer';
import { GridTableView } from './parts/grid-table';
import { GridTopBar } from './parts/grid-top-bar';
import type {
  DatatableAction,
  DatatableColumnConfig,
  DatatableDetailConfig,
  DatatableFooterConfig,
  DatatableInterfaceConfig,
  DatatableRow,
  DatatableSettingsConfig,
  DatatableSort,
  DatatableTableConfig,
} from './rules/grid-config';
import { GridColumns } from './state/grid-columns';
import { GridFilters } from './state/grid-filters';
import { GridPreferences } from './state/grid-preferences';
import { GridSelection } from './state/grid-selection';
import { GridSets } from './state/grid-sets';
import { GridSetup } from './state/grid-setup';
import { GridState } from './state/grid-state';

/**
 * The data grid. Its host provides a `DatatableService`. The inputs are read once, at the start;
 * only `localData` is read again, by `reload`.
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

  /** The table's name for screen readers. */
  readonly label = input('');
  readonly tableConfig = input<DatatableTableConfig>();
  readonly detailConfig = input<DatatableDetailConfig>();
  /** Holds until the user has a sort of their own stored. */
  readonly sortsConfig = input<readonly DatatableSort[]>([]);
  readonly columnsConfig = input<readonly DatatableColumnConfig[]>([]);
  readonly interfaceConfig = input<DatatableInterfaceConfig>();
  readonly settingsConfig = input<DatatableSettingsConfig>();
  readonly footerConfig = input<DatatableFooterConfig>();
  readonly globalActionsConfig = input<DatatableAction<DatatableRow[]>[]>();
  readonly rowActionsConfig = input<DatatableAction[]>();
  /** These rows take the place of the server's, and are filtered, sorted and paged here. */
  readonly localData = input<readonly DatatableRow[]>();

  readonly selectionChange = outputFromObservable(inject(GridSelection).selectionChange);
  /** "loading" at the start, and "loaded" once. */
  readonly stateChange = outputFromObservable(this.state.stateChange);
  /** The number of rows after each load from their source. */
  readonly rowsChange = outputFromObservable(this.state.rowsChange);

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
}
