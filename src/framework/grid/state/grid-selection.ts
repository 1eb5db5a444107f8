import { computed, inject, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import type { DatatableRow } from '../rules/grid-config';
import { GridSetup } from './grid-setup';

@Injectable()
export class GridSelection {
  readonly #table = inject(GridSetup).tableConfig;
  readonly #picked = computed(() => new Set(this.selectedRows()));

  readonly isSingle = computed(() => {
    const { selectionType, checkboxType } = this.#table();
    return selectionType === 'single' || checkboxType === 'single';
  });
  readonly selectedRows = signal<DatatableRow[]>([]);
  readonly selectionChange = new Subject<DatatableRow[]>();

  has(row: DatatableRow): boolean {
    return this.#picked().has(row);
  }

  maySelect(row: DatatableRow): boolean {
    return this.#table().selectCheck?.(row) ?? true;
  }

  showsBox(row: DatatableRow): boolean {
    return this.#table().displayCheck?.(row) ?? true;
  }

  toggle(row: DatatableRow): void {
    if (!this.maySelect(row)) return;
    const others = this.selectedRows().filter((other) => other !== row);
    if (this.#table().selectionType === 'single') this.onSelect([row]);
    else if (this.has(row)) this.onSelect(others);
    else this.onSelect(this.isSingle() ? [row] : [...others, row]);
  }

  /** How many of the selectable `rows` are selected. */
  coverage(rows: readonly DatatableRow[]): 'none' | 'some' | 'all' {
    const offered = this.#offered(rows);
    if (!offered.some((row) => this.has(row))) return 'none';
    return offered.every((row) => this.has(row)) ? 'all' : 'some';
  }

  /** Selects all selectable `rows`. If they are all selected already, clears the selection. */
  toggleAll(rows: readonly DatatableRow[]): void {
    const all = [...new Set([...this.selectedRows(), ...this.#offered(rows)])];
    this.onSelect(this.coverage(rows) === 'all' ? [] : all);
  }

  onSelect(rows: DatatableRow[]): void {
    this.selectedRows.set(rows);
    this.selectionChange.next(rows);
  }

  #offered(rows: readonly DatatableRow[]): DatatableRow[] {
    return rows.filter((row) => this.showsBox(row) && this.maySelect(row));
  }
}
