import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { FormControl, FormRecord } from '@angular/forms';
import { Subject } from 'rxjs';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { DatatableService } from '../datatable-service';
import {
  getDefaultOp,
  holdsValue,
  parseFilterValue,
  rulesOf,
  unparseFilterValue,
} from '../rules/column-types';
import type { DatatableFilterColumn as Entry } from '../rules/filter-column';
import type { GridColumn } from '../rules/grid-config';
import { withoutPattern } from '../rules/operators';
import type { DatatablePersonalFilter } from '../rules/personal-filter';
import { GridColumns } from './grid-columns';
import { GridSetup } from './grid-setup';

/** The filter set in the drawer. Its `id` is empty until it is saved. */
export interface FilterSet {
  readonly id: string;
  readonly name: string;
  /** The filters, which the drawer shows as chips. */
  readonly columns: readonly Entry[];
}

export const NEW_SET: FilterSet = { id: '', name: '', columns: [] };
const TYPING_PAUSE_MS = 1000;

const hasControl = ({ type }: Entry) => ['time', 'domain'].includes(rulesOf(type).input);

/**
 * The filters in the column headers and in the drawer's chips. A header's filter and the chip that
 * mirrors it have the same key (`index`). `activeFilters` combines the two lists.
 */
@Injectable()
export class GridFilters {
  readonly #service = inject(DatatableService);
  readonly #columns = inject(GridColumns);
  readonly #interface = inject(GridSetup).interfaceConfig;
  readonly #timers = new Map<number, ReturnType<typeof setTimeout>>();
  #lastKey = 0;

  /** The headers' filters. A column with several start-up filters has an entry for each of them. */
  readonly filters = signal<readonly Entry[]>([]);
  /** The headers' initial filters without their values, to go back to when all are cleared. */
  bckFilters: readonly Entry[] = [];
  readonly selectedPersonalFilter = signal<FilterSet | undefined>(undefined);
  readonly chips = computed(() => this.selectedPersonalFilter()?.columns ?? []);
  /** The controls of the time and domain inputs, by the filter's key. */
  readonly auxFormGroup = new FormRecord<FormControl<unknown>>({});
  /** Changes when all filters are cleared, so that fields also drop text that isn't applied yet. */
  readonly clearings = signal(0);
  /** Emits when the rows must be filtered anew. */
  readonly changed = new Subject<void>();

  readonly activeFilters = computed(() => {
    const chips = this.chips();
    const unmirrored = this.filters().filter(({ index }) => !chips.some(hasKey(index)));
    return [...chips, ...unmirrored].filter(
      ({ prop, value }) => holdsValue(value) && this.#columns.isShown(prop),
    );
  });
  /** The sorts of the shown columns, as entries without a value. */
  readonly activePrefs = computed(() =>
    this.#columns
      .sortsConfig()
      .filter(({ prop }) => this.#columns.isShown(prop))
      .map(({ prop, dir }): Entry => ({ ...this.getColumnFilter(prop), value: '', order: dir })),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#timers.forEach(clearTimeout));
  }

  start(): void {
    const { startUpFilters } = this.#service.getRowsService();
    const entries = this.#columns.columnsConfig().flatMap((column) => {
      const own = startUpFilters.filter(({ prop }) => prop === column.prop);
      if (!own.length) return this.#newEntry(column);
      return own.map(({ value, op }) => {
        const operator = this.#service.getOperators().find(({ name }) => name === op);
        return this.#newEntry(column, value, operator);
      });
    });
    this.filters.set(entries);
    this.bckFilters = entries.map((entry) => ({ ...entry, value: '' }));
    const columns = entries.filter(({ value }) => holdsValue(value));
    if (columns.length) this.selectedPersonalFilter.set({ ...NEW_SET, columns });
    this.showAll();
  }

  /** The entry that the column's header shows. */
  getColumnFilter(prop: string): Entry {
    return this.filters().find((entry) => entry.prop === prop) as Entry;
  }

  /** The entries, with their values in the format that the server gets. */
  toWire(entries: readonly Entry[]): Entry[] {
    return entries.map((entry) => ({
      ...entry,
      value: parseFilterValue(entry.value, entry.op, this.#columns.find(entry.prop) ?? {}),
    }));
  }

  requestEntries(): Entry[] {
    return [...this.toWire(this.activeFilters()), ...this.activePrefs()];
  }

  /** Applies a new value and operator to a header's filter or a chip. A header also gets a chip. */
  updateActiveFilters(entry: Entry, value: unknown, op = entry.op, load = true): void {
    const applied = { ...entry, value, op };
    this.#setHeader(applied);
    this.#setChip(applied);
    if (load) this.changed.next();
  }

  /** Changes only the header's filter. If a chip mirrors the header, the chip's filter applies. */
  updateColumnFilter(key: number, value: unknown, op?: Entry['op']): Entry | undefined {
    const header = this.filters().find(hasKey(key));
    if (header) this.#setHeader({ ...header, value, op: op ?? header.op });
    return this.filters().find(hasKey(key));
  }

  enterColumnFilter(prop: string, value: unknown): void {
    this.#enter(this.getColumnFilter(prop), value);
  }

  blurColumnFilter(prop: string, text: string): void {
    this.#leave(this.getColumnFilter(prop), text);
  }

  timeoutColumnFilter(prop: string, text: string): void {
    this.#type(this.getColumnFilter(prop), text);
  }

  // If the user types on before the field is rendered again, the field passes an outdated entry. So
  // these methods look up the current chip by its key.

  enterPersonalFilter({ index }: Entry, value: unknown): void {
    this.#enter(this.chips().find(hasKey(index)), value);
  }

  blurPersonalFilter({ index }: Entry, text: string): void {
    this.#leave(this.chips().find(hasKey(index)), text);
  }

  timeoutPersonalFilter({ index }: Entry, text: string): void {
    this.#type(this.chips().find(hasKey(index)), text);
  }

  /**
   * Adds a chip that mirrors no header. Also clears the column's header, except in a time or domain
   * column. With a header's `key`, only sets the chip that mirrors that header. Doesn't load the
   * rows.
   */
  attachFilter(entry: Pick<Entry, 'prop'> & Partial<Entry>, key?: number): void {
    const header = this.getColumnFilter(entry.prop);
    if (key !== undefined) {
      const mirror = { ...header, ...entry, index: key };
      this.#setChip(mirror);
      return this.#show(mirror);
    }
    const blank = this.#blank(header);
    const chip = { ...(this.selectedPersonalFilter() ? blank : header), index: ++this.#lastKey };
    this.#setChips([...this.chips(), chip]);
    this.#show(chip);
    if (!hasControl(header)) this.updateColumnFilter(header.index, '', blank.op);
  }

  /** Removes a chip, and clears the header that it mirrors, except in a time or domain column. */
  detachFilter(chip: Entry): void {
    this.#stopTimer(chip);
    this.#setChips(this.chips().filter(({ index }) => index !== chip.index));
    if (!hasControl(chip)) this.#setHeader(this.#blank(chip));
    else if (!this.filters().some(hasKey(chip.index))) {
      this.auxFormGroup.removeControl(String(chip.index));
    }
    const { id, name, columns } = this.selectedPersonalFilter() ?? NEW_SET;
    if (!id && !name && !columns.length) this.selectedPersonalFilter.set(undefined);
    this.changed.next();
  }

  /** Replaces all filters with those of `set`, or clears them if there is no `set`. */
  clearActiveFilters(set?: FilterSet, load = true): void {
    this.#timers.forEach(clearTimeout);
    this.filters.set(this.bckFilters);
    this.selectedPersonalFilter.set(set);
    this.clearings.update((count) => count + 1);
    this.showAll();
    if (load) this.changed.next();
  }

  /** A working copy of a stored set, without the rules of unknown columns or operators. */
  getPersonalFilter({ id, name, columns: rules }: DatatablePersonalFilter): FilterSet {
    const columns = rules.flatMap((rule) => {
      const column = this.#columns.find(rule.prop);
      const op = this.#service.getOperators().find(({ old }) => old === rule.op.old);
      return column && op ? this.#newEntry(column, withoutPattern(String(rule.value), op), op) : [];
    });
    return { id, name, columns };
  }

  controlOf({ index }: Entry): FormControl<unknown> {
    return this.auxFormGroup.controls[index];
  }

  /** Writes all filters into their controls, and disables the controls of hidden columns. */
  showAll(): void {
    for (const entry of [...this.filters(), ...this.chips()]) this.#show(entry);
  }

  #enter(entry: Entry | undefined, value: unknown): void {
    if (entry) this.updateActiveFilters(entry, value);
  }

  /** Without `filterByTimeout`, a changed text takes effect when the user leaves the field. */
  #leave(entry: Entry | undefined, text: string): void {
    if (!this.#interface().filterByTimeout && text !== entry?.value) this.#enter(entry, text);
  }

  /** With `filterByTimeout`, the text takes effect once the typing pauses. */
  #type(entry: Entry | undefined, text: string): void {
    if (!entry || !this.#interface().filterByTimeout) return;
    this.#stopTimer(entry);
    if (text === entry.value) return;
    const apply = () => this.updateActiveFilters(entry, text);
    this.#timers.set(entry.index, setTimeout(apply, TYPING_PAUSE_MS));
  }

  /** Writes the entry's value into its control, which the header's and the chip's inputs share. */
  #show(entry: Entry): void {
    if (!hasControl(entry)) return;
    this.auxFormGroup.registerControl(String(entry.index), new FormControl());
    // Set "Todos" (all) here: the domain select only does so when first rendered.
    const value = entry.value || (entry.type === 'domain' ? new DomainValue() : '');
    this.controlOf(entry).reset({ value, disabled: !this.#columns.isShown(entry.prop) });
  }

  #setHeader(entry: Entry): void {
    this.#stopTimer(entry);
    this.filters.update((all) => all.map((one) => (one.index === entry.index ? entry : one)));
    this.#show(entry);
  }

  #setChip(entry: Entry): void {
    const isSame = hasKey(entry.index);
    const chips = this.chips();
    this.#setChips(
      chips.some(isSame) ? chips.map((chip) => (isSame(chip) ? entry : chip)) : [...chips, entry],
    );
  }

  #setChips(columns: readonly Entry[]): void {
    this.selectedPersonalFilter.update((set) => ({ ...(set ?? NEW_SET), columns }));
  }

  #newEntry(column: GridColumn, stored?: unknown, op = this.#defaultOp(column)): Entry {
    const { name, prop, type } = column;
    const value = unparseFilterValue(stored, column);
    return { index: ++this.#lastKey, name, prop, type, value, op, order: '' };
  }

  #blank(entry: Entry): Entry {
    return { ...entry, value: '', op: this.#defaultOp(entry) };
  }

  #defaultOp({ type }: Pick<Entry, 'type'>) {
    return getDefaultOp(this.#service.getOperators(), type);
  }

  #stopTimer({ index }: Entry): void {
    clearTimeout(this.#timers.get(index));
  }
}

function hasKey(key: number): (entry: Entry) => boolean {
  return ({ index }) => index === key;
}
