import { computed, Injectable, signal } from '@angular/core';
import { allowedWidth, inStoredOrder } from '../rules/column-layout';
import {
  completeColumn,
  type DatatableColumnConfig,
  type DatatableSort,
  type GridColumn,
} from '../rules/grid-config';
import type { StoredColumn } from '../rules/preferences';

/** The one place that knows the columns' order, visibility, sorts and widths. */
@Injectable()
export class GridColumns {
  readonly #hidden = signal<readonly string[]>([]);
  readonly #storedIds = new Map<string, string>();

  readonly columnsConfig = signal<readonly GridColumn[]>([]);
  /** The most important sort comes first. A hidden column's sort is kept, but has no effect. */
  readonly sortsConfig = signal<readonly DatatableSort[]>([]);
  /** The widths that the user has set, by `prop`. They are not stored. */
  readonly widths = signal<Readonly<Record<string, number | undefined>>>({});
  readonly activeColumns = computed(() =>
    this.columnsConfig().filter(({ prop }) => this.isShown(prop)),
  );

  start(
    given: readonly DatatableColumnConfig[],
    sorts: readonly DatatableSort[],
    stored: StoredColumn[],
  ): void {
    const props = stored.map(({ prop }) => prop);
    const columns = inStoredOrder(given.map(completeColumn), props);
    const isColumn = ({ prop }: { prop: string }) => given.some((column) => column.prop === prop);
    const storedSorts = stored
      .filter(isColumn)
      .flatMap(({ prop, order }) => (order ? { prop, dir: order } : []));
    this.columnsConfig.set(columns);
    this.sortsConfig.set(storedSorts.length ? storedSorts : sorts.filter(isColumn));
    this.#hidden.set(stored.filter(({ checked }) => !checked).map(({ prop }) => prop));
    this.takeIds(stored);
  }

  find(prop: string): GridColumn | undefined {
    return this.columnsConfig().find((column) => column.prop === prop);
  }

  isShown(prop: string): boolean {
    return !this.#hidden().includes(prop);
  }

  orderOf(prop: string): StoredColumn['order'] {
    return this.sortsConfig().find((sort) => sort.prop === prop)?.dir ?? '';
  }

  toggleColumn(prop: string): void {
    this.#hidden.update((hidden) =>
      hidden.includes(prop) ? hidden.filter((other) => other !== prop) : [...hidden, prop],
    );
  }

  /** `from` and `to` are indexes among the shown columns. Hidden columns keep their order. */
  move(from: number, to: number): void {
    const shown = this.activeColumns();
    const columns = [...this.columnsConfig()];
    const place = columns.indexOf(shown[to]);
    columns.splice(place, 0, ...columns.splice(columns.indexOf(shown[from]), 1));
    this.columnsConfig.set(columns);
  }

  resize(column: GridColumn, width: number): void {
    this.widths.update((widths) => ({ ...widths, [column.prop]: allowedWidth(column, width) }));
  }

  toStored(): StoredColumn[] {
    return this.columnsConfig().map(({ prop }) => ({
      id: this.#storedIds.get(prop) ?? '',
      prop,
      order: this.orderOf(prop),
      checked: this.isShown(prop),
    }));
  }

  takeIds(stored: readonly StoredColumn[]): void {
    for (const { prop, id } of stored) if (id) this.#storedIds.set(prop, id);
  }
}
