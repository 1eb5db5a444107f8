import { from } from 'rxjs';
import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';
import type { ItemList } from '../autocomplete/look-up-input';
import type { ConfigAuto, ConfigChips, ConfigDate } from './field-config';

type Rows<T> = ItemList<T> | Promise<readonly T[]>;

export type LookUpSource<T> = {
  /** The names of a row's id and of its description. */
  key: keyof T & string;
  text: keyof T & string;
  /** How a row shows. By default as its description. */
  show?(row: T): string;
  /** Whether the field has a clear button. It has, unless said. */
  clear?: boolean;
  /** What else the rows depend on. */
  scope?(): string;
} & (
  | {
      /** Asks the server: with the typed text and "", or with a stored row's description and id. */
      search(text: string, id: string): Rows<T>;
    }
  | {
      /** The whole list, which the field narrows by itself. */
      local(): Rows<T>;
    }
);

/** For `kel-ng-ui-field`: as its `field`, or as its `configAuto`. */
export function autoField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigAuto<T> = { ...lookUpOf(source), showClearBtn: source.clear ?? true };
  return { name, type: 'auto' as const, ...config };
}

/** For `kel-ng-ui-field`: as its `field`, or as its `configChips`. */
export function chipsField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigChips<T> = { ...lookUpOf(source), selectedList: [] };
  return { name, type: 'chips' as const, ...config };
}

/** `notBefore` is the key of the start date, for a field that ends a period. */
export function dateField(name: string, notBefore?: string) {
  const config: ConfigDate = { startView: 'month', notBefore };
  return { name, type: 'date' as const, ...config };
}

function lookUpOf<T>(source: LookUpSource<T>) {
  const show = source.show ?? ((row: T) => asText(row[source.text]));
  const ask = (value: unknown): Rows<T> => {
    if ('local' in source) return source.local();
    if (!isRecord(value)) return source.search(asText(value), '');
    return source.search(asText(value[source.text]), asText(value[source.key]));
  };
  return {
    filterMode: 'local' in source ? 'local' : 'server',
    getValues: (value: unknown): ItemList<T> => from(ask(value)),
    dependsOn: source.scope,
    valueValidator: source.key,
    descValidator: source.text,
    showFunction: show,
  };
}
