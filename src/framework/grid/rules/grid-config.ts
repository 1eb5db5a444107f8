import type { PipeTransform, TemplateRef } from '@angular/core';
import type { SelectOption } from '@framework/pipes/selector-pipes';
import type { GridLabels } from './grid-labels';

/** Cells by their column's `prop`. A cell may be a list of values, or of records with a `value`. */
export type DatatableRow = Record<string, unknown>;

export type ColumnType = 'text' | 'number' | 'date' | 'time' | 'domain' | 'boolean' | 'select';

/** A number is pixels. */
export type Size = number | string;

export interface DatatableSort {
  prop: string;
  dir: 'asc' | 'desc';
}

export interface DatatableTableConfig {
  height?: Size;
  width?: Size;
  /** The minimum height. The header is always high enough for its label and filter. */
  headerHeight?: Size;
  footerHeight?: Size;
  summaryHeight?: Size;
  /** How columns share free width: by `width` ("force"), by `flexGrow` ("flex"), or not at all. */
  columnMode?: 'force' | 'flex' | 'standard';
  emptyMessage?: string;
  loadingIndicator?: boolean;
  reorderable?: boolean;
  rowHeight?: number;
  scrollbarH?: boolean;
  /** Further pages are appended as the user scrolls, and there is no footer. */
  scrollbarV?: boolean;
  selectCheck?: (row: DatatableRow) => boolean;
  displayCheck?: (row: DatatableRow) => boolean;
  /** "single" and "multi" select by a click on the row. */
  selectionType?: 'checkbox' | 'single' | 'multi';
  rowClass?: (row: DatatableRow) => string | Record<string, boolean>;
  summaryRow?: boolean;
  summaryPosition?: 'top' | 'bottom';
  checkboxType?: 'multi' | 'single';
  sortType?: 'single' | 'multi';
}

export interface DatatableDetailConfig {
  /** Its context has `row` (also as `$implicit`) and `rowIndex`. */
  template?: TemplateRef<unknown>;
  rowHeight?: number | (() => number);
}

export interface DatatableColumnConfig {
  name: string;
  prop: string;
  type?: ColumnType;
  domainName?: string;
  listValues?: SelectOption[];
  /** Formats cells, totals and the options of a filter. */
  pipe?: PipeTransform;
  /** Turns a filter's value into what is sent or compared. */
  internalPipe?: PipeTransform;
  /** Computes the summary cell from local rows. Columns of numbers are summed instead. */
  summaryFunc?: (cells: unknown[]) => unknown;
  flexGrow?: number;
  minWidth?: number;
  maxWidth?: number;
  width?: number;
  resizeable?: boolean;
  sortable?: boolean;
  draggable?: boolean;
  canAutoResize?: boolean;
  /** Its context has `value` (also as `$implicit`), `row`, `rowIndex` and `column`. */
  cellTemplate?: TemplateRef<unknown>;
  checkboxable?: boolean;
  headerCheckboxable?: boolean;
  headerClass?: string;
  cellClass?: string;
}

const INTERFACE_SWITCHES = {
  /** The key of the grid's stored preferences and filter sets. */
  gridName: '',
  exportable: true,
  filterable: true,
  drawerStartOpen: false,
  localFiltering: false,
  filterByTimeout: false,
  /** Has no effect: the grid can't import. */
  importable: false,
};

export type DatatableInterfaceConfig = Partial<typeof INTERFACE_SWITCHES & GridLabels['interface']>;
export type DatatableSettingsConfig = Partial<GridLabels['settings']>;
export type DatatableFooterConfig = Partial<GridLabels['footer']>;

/** `T` is the selected rows for an action of the top bar, and one row for an action of a row. */
export interface DatatableAction<T = DatatableRow> {
  id: string;
  label: string;
  event: string;
  /** Without one the action is always offered. */
  displayFunc?: (target: T) => boolean;
  eventFunc: (action: DatatableAction<T>, target: T) => void;
}

export function offeredActions<T>(actions: readonly DatatableAction<T>[] = [], target: T) {
  return actions.filter((action) => !action.displayFunc || action.displayFunc(target));
}

export function completeTable(
  given: DatatableTableConfig | undefined,
  globalActions: readonly unknown[] | undefined,
  { emptyMessage }: GridLabels,
) {
  const table = {
    height: 'auto' as Size,
    width: 'auto' as Size,
    headerHeight: 'auto' as Size,
    footerHeight: 'auto' as Size,
    summaryHeight: 'auto' as Size | undefined,
    columnMode: 'force' as const,
    emptyMessage,
    loadingIndicator: true,
    reorderable: true,
    scrollbarH: true,
    scrollbarV: false,
    selectionType: globalActions?.length ? ('checkbox' as const) : ('single' as const),
    summaryRow: false,
    summaryPosition: 'bottom' as const,
    checkboxType: 'multi' as const,
    sortType: 'single' as const,
    ...given,
  };
  if (table.scrollbarV) {
    if (table.headerHeight === 'auto') table.headerHeight = 50;
    if (table.height === 'auto') table.height = '300px';
    if (table.footerHeight === 'auto') table.footerHeight = 0;
    table.rowHeight ??= 50;
  }
  if (table.summaryHeight === 'auto') {
    table.summaryHeight = table.scrollbarV && table.summaryRow ? 50 : undefined;
  }
  return table;
}

export function completeColumn(given: DatatableColumnConfig) {
  return {
    flexGrow: 1,
    minWidth: 100,
    width: 150,
    resizeable: true,
    sortable: true,
    draggable: true,
    canAutoResize: true,
    checkboxable: false,
    headerCheckboxable: false,
    ...given,
    type: given.type ?? 'text',
    cellClass: given.type === 'number' ? 'number-align' : given.cellClass,
  };
}

export function completeInterface(given: DatatableInterfaceConfig | undefined, labels: GridLabels) {
  return { ...INTERFACE_SWITCHES, ...labels.interface, ...given };
}

export type GridTable = ReturnType<typeof completeTable>;
export type GridColumn = ReturnType<typeof completeColumn>;
