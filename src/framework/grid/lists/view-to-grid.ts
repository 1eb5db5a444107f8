import type { Injector } from '@angular/core';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { CachedDomainPipe, pipeFor } from '@framework/pipes/cached-value-pipes';
import {
  CustomBooleanPipe,
  CustomCurrencyPipe,
  CustomDatePipe,
  CustomNumericPipe,
  CustomTimePipe,
} from '@framework/pipes/display-pipes';
import { OptionCodePipe, OptionTextPipe } from '@framework/pipes/selector-pipes';
import type { FieldMap } from '@framework/view-config/view-config';
import type { DatatableColumnConfig } from '../rules/grid-config';
import { GRID_LABELS } from '../rules/grid-labels';

/** A column's type, and any other setting that a view file can't contain, such as its width. */
export type ColumnTypeEntry = Omit<DatatableColumnConfig, 'name'>;

/** The keys that label the three choices of a boolean. */
const BOOLEAN_KEYS = ['all', 'yes', 'no'];

/** The view's visible keys with their labels, without those that all views share. */
function ownLabels(view: FieldMap): [string, string][] {
  return Object.entries(view)
    .filter(([, { visible, common }]) => visible && !common)
    .map(([key, { label = '' }]) => [key, label]);
}

/** Splits the texts that all grids share into those for settings, footer and interface. */
export function labelsOf(view: FieldMap) {
  const { settings, footer } = GRID_LABELS.pt;
  const those = (belongs: (key: string) => boolean) =>
    Object.fromEntries(ownLabels(view).filter(([key]) => belongs(key)));
  return {
    settings: those((key) => key in settings),
    footer: those((key) => key in footer),
    interface: those((key) => !(key in settings || key in footer)),
  };
}

export function columnsOf(
  view: FieldMap,
  types: readonly ColumnTypeEntry[],
  notColumns: readonly string[],
  injector: Injector,
): DatatableColumnConfig[] {
  return ownLabels(view)
    .filter(([key]) => !notColumns.includes(key) && !BOOLEAN_KEYS.includes(key))
    .map(([prop, name]) => {
      const entry = types.find((entry) => entry.prop === prop) ?? { prop };
      return { name, type: 'text', ...conversionsOf(entry, view, injector), ...entry };
    });
}

function conversionsOf(
  { type, domainName = '', listValues = [] }: ColumnTypeEntry,
  view: FieldMap,
  injector: Injector,
): Pick<DatatableColumnConfig, 'pipe' | 'internalPipe'> {
  switch (type) {
    case 'boolean': {
      const pipe = new CustomBooleanPipe();
      const [all, yes, no] = BOOLEAN_KEYS.map((key) => view[key]?.label ?? '');
      pipe.setLabels(all, yes, no);
      return { pipe };
    }
    case 'date':
      return { pipe: new CustomDatePipe() };
    case 'time':
      return { pipe: new CustomTimePipe(), internalPipe: new CustomTimePipe() };
    case 'number':
      return { pipe: new CustomCurrencyPipe(), internalPipe: new CustomNumericPipe() };
    case 'select':
      return {
        pipe: new OptionTextPipe().over(listValues),
        internalPipe: new OptionCodePipe().over(listValues),
      };
    case 'domain':
      // The pipe only reads a domain that is already loaded.
      void injector.get(DomainsParamsService).getDomain(domainName);
      return { pipe: pipeFor(CachedDomainPipe, domainName, injector) };
    default:
      return {};
  }
}
