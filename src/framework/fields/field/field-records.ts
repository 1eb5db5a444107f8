import { from, type ObservableInput } from 'rxjs';
import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';
import type { ItemList } from '../autocomplete/look-up-input';
import type { ItemText } from '../field-values';
import type { ConfigAuto, ConfigChips, ConfigDate } from './field-config';

type Items<T> = ObservableInput<readonly T[]>;

/**
 * The items of a look-up field, and how to read them. For an `autoField`, a `chipsField`, or the
 * `LookUp` of a `record-field`.
 */
export interface LookUpSource<T> {
  /** The names of the properties with an item's code and its description. */
  code: keyof T & string;
  text: keyof T & string;
  /** How an item shows. By default as its description. */
  show?: ItemText<T>;
  /** What the items depend on, besides the typed text. A change makes the field read them again. */
  scope?(): unknown;
  /** Reads the whole list, which the field itself then filters by the typed text. */
  read?(): Items<T>;
  /**
   * Use this instead of `read` if the server does the search. For a typed text, `code` is "". An
   * `autoField` or a `chipsField` also looks up a stored item: `text` is then its description.
   * Returns `undefined` for a text that is too short.
   */
  search?(text: string, code: string, stored?: T): Items<T> | undefined;
}

/** Builds an autocomplete's record. Bind it to `field` or `configAuto` of `kel-ng-ui-field`. */
export function autoField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigAuto<T> = { ...lookUpOf(source), showClearBtn: true };
  return { name, type: 'auto' as const, ...config };
}

/** Builds a chips field's record. Bind it to `field` or `configChips` of `kel-ng-ui-field`. */
export function chipsField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigChips<T> = { ...lookUpOf(source), selectedList: [] };
  return { name, type: 'chips' as const, ...config };
}

/** A date field that shows no age. For a period's end date, `notBefore` is the start date's key. */
export function dateField(name: string, notBefore?: string) {
  const config: ConfigDate = { notBefore, ageless: true };
  return { name, type: 'date' as const, ...config };
}

function lookUpOf<T>({ code, text, show, scope, read, search }: LookUpSource<T>) {
  const ask = (value: unknown) => {
    if (!search) return read?.();
    if (!isRecord(value)) return search(asText(value), '');
    return search(asText(value[text]), asText(value[code]), value as T);
  };
  return {
    filterMode: search ? 'server' : 'local',
    // If the text is too short for a search, return the stored item, if there is one: an empty list
    // would mean that the item no longer exists.
    getValues: (value: unknown): ItemList<T> =>
      from(ask(value) ?? [isRecord(value) ? [value as T] : []]),
    dependsOn: scope,
    valueValidator: code,
    descValidator: text,
    showFunction: show ?? ((item: T) => item[text]),
  };
}
