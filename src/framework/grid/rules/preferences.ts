import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';
import { fieldOf } from '@framework/values/field-of';
import type { DatatableFilterColumn } from './filter-column';

export interface StoredColumn extends Pick<DatatableFilterColumn, 'prop' | 'order'> {
  /** Empty until the server has stored the column. */
  id: string;
  /** The column is shown. */
  checked: boolean;
}

const wholeNumber = (value: unknown) => parseInt(String(value), 10) || 0;

export class DatatablePreferences {
  /** Empty until the server has stored them. */
  id: string;
  name: string;
  /** Counts from 0. */
  page: number;
  size: number;
  /** -1 for tight rows, 1 for roomy ones. */
  density: number;
  columns: StoredColumn[];
  /** The stored preferences couldn't be read. These are the defaults, and must not replace them. */
  failed = false;

  constructor(record?: unknown) {
    const grid = fieldOf(record, 'GRID');
    const size = wholeNumber(fieldOf(grid, 'PAGE_REG_NUMBER'));
    this.id = asText(fieldOf(grid, 'ID'));
    this.name = asText(fieldOf(grid, 'NAME'));
    this.page = Math.max(wholeNumber(fieldOf(grid, 'PAGE_NUMBER')) - 1, 0);
    this.size = size > 0 ? size : 10;
    this.density = wholeNumber(fieldOf(grid, 'DENSITY_LEVEL')) || -1;
    this.columns = isRecord(grid)
      ? readColumns(fieldOf(record, 'COLUMNS'), asText(grid['SORTCOLUMN']))
      : [];
  }

  with(changes: Partial<DatatablePreferences>): DatatablePreferences {
    return Object.assign(new DatatablePreferences(), this, changes);
  }

  toFormData(): FormData {
    const form = new FormData();
    const fields = [{ pv_id: this.id }, this.#gridFields(), ...this.columns.map(columnFields)];
    for (const [name, value] of fields.flatMap(Object.entries)) form.append(name, value);
    form.append('pv_sortcolumn', this.#sortText());
    return form;
  }

  toJsonData(): Record<string, string | string[]> {
    const columns = this.columns.map(columnFields);
    const names = Object.keys(columnFields({ id: '', prop: '', order: '', checked: true }, 0));
    return {
      ...this.#gridFields(),
      pv_sortcolumn: this.#sortText(),
      ...Object.fromEntries(names.map((name) => [name, columns.map((fields) => fields[name])])),
    };
  }

  #gridFields() {
    return {
      pv_grid_id: this.name,
      pv_page_number: String(this.page + 1),
      pv_page_reg_number: String(this.size),
      pv_density_level: String(this.density),
    };
  }

  #sortText(): string {
    return this.columns.flatMap(({ prop, order }) => (order ? `${prop} ${order}` : [])).join(', ');
  }
}

function columnFields({ id, prop, checked }: StoredColumn, place: number): Record<string, string> {
  return {
    parr_id: id,
    parr_column_name: prop,
    parr_indexorder: String(place),
    parr_visible: checked ? 'Y' : 'N',
    parr_usr_prefs_grids_id: '',
    parr_colmodelwidth: '',
    parr_column_code_name: '',
  };
}

function readColumns(records: unknown, sortText: string): StoredColumn[] {
  const sorts = sortText.split(',').map((sort) => sort.trim());
  const columns: StoredColumn[] = [];
  for (const record of [records].flat().filter(isRecord)) {
    const prop = asText(record['PROP']);
    columns.splice(wholeNumber(record['INDEXORDER']), 0, {
      id: asText(record['ID']),
      prop,
      order: (['asc', 'desc'] as const).find((dir) => sorts.includes(`${prop} ${dir}`)) ?? '',
      checked: record['VISIBLE'] === 'Y',
    });
  }
  return columns;
}
