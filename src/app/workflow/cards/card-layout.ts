import type { ServerRow } from '@core/http/read-reply';
import { asText } from '@framework/values/texts';
import { shownDay } from '../approval/shown-day';

/** One labelled value of a card. */
export interface CardField {
  /** The view key that gives its label and says whether it shows. */
  key: string;
  /** The record's field, where it is not named like the key. */
  field?: string;
  /** A text that is put together from several fields. */
  text?(record: ServerRow): string;
  /** The domain that has the words for its codes. */
  domain?: string;
  /** It shows only when this field of the record has a value, be it zero. */
  needs?: string;
  /** The placeholder follows this field, and not the one that is shown. */
  emptyWithout?: string;
}

/** What a card shows of its record. */
export interface CardLayout {
  icon?: string;
  /** Each names a field of the record; the subtitle may also be put together from it. */
  title: string;
  subtitle?: string | ((record: ServerRow) => string);
  /** The field that tells one record from others with the same headings. */
  apart?: string;
  fields: readonly CardField[];
}

export interface ShownValue {
  label: string;
  value: unknown;
  /** Zero and false count as empty too. */
  blank: boolean;
}

interface Labels {
  isVisible(key: string): boolean;
  getLabel(key: string): string;
}

/** Gives a code as it is while it has no words. */
export type WordsOf = (domain: string, code: unknown) => unknown;

/** Fields whose view key is also their name in the record. */
export const namedAlike = (...keys: string[]): CardField[] => keys.map((key) => ({ key }));

export function shownValues(
  fields: readonly CardField[],
  record: ServerRow,
  view: Labels,
  wordsOf: WordsOf,
): ShownValue[] {
  return fields
    .filter(({ key, needs }) => view.isVisible(key) && (!needs || asText(record[needs])))
    .map(({ key, field = key, text, domain, emptyWithout = field }) => ({
      label: view.getLabel(key),
      value: text?.(record) ?? (domain ? wordsOf(domain, record[field]) : shownDay(record[field])),
      blank: !record[emptyWithout],
    }));
}
