import { from, type ObservableInput } from 'rxjs';
import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';
import type { ItemList } from '../autocomplete/look-up-input';
import type { ItemText } from '../field-values';
import type { ConfigAuto, ConfigChips, ConfigDate } from './field-config';

type Items<T> = ObservableInput<readonly T[]>;

/** What a look-up field chooses from: an `autoField`, a `chipsField`, or a `LookUp` of a `record-field`. */
export interface LookUpSource<T> {
  /** The names of an item's code and of its description. */
  code: keyof T & string;
  text: keyof T & string;
  /** How an item shows. By default as its description. */
  show?: ItemText<T>;
  /** What else the items depend on. */
  scope?(): unknown;
  /** The whole list, which the field narrows by itself. */
  read?(): Items<T>;
  /**
   * In place of `read`: asked with a typed text and "", or with the description and the code of a stored
   * item, and with that. Gives nothing for a text that is too short.
   */
  search?(text: string, code: string, stored?: T): Items<T> | undefined;
}

/** For `kel-ng-ui-field`: as its `field`, or as its `configAuto`. */
export function autoField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigAuto<T> = { ...lookUpOf(source), showClearBtn: true };
  return { name, type: 'auto' as const, ...config };
}

/** For `kel-ng-ui-field`: as its `field`, or as its `configChips`. */
export function chipsField<T>(name: string, source: LookUpSource<T>) {
  const config: ConfigChips<T> = { ...lookUpOf(source), selectedList: [] };
  return { name, type: 'chips' as const, ...config };
}

/** A day without an age. `notBefore` is the key of the start date, where it ends a period. */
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
    // An empty list would say that a stored item is no more.
    getValues: (value: unknown): ItemList<T> =>
      from(ask(value) ?? [isRecord(value) ? [value as T] : []]),
    dependsOn: scope,
    valueValidator: code,
    descValidator: text,
    showFunction: show ?? ((item: T) => item[text]),
  };
}
