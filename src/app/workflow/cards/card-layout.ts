import type { ServerRow } from '@core/http/read-reply';
import { asText } from '@framework/values/texts';
import { shownDay } from '../approval/shown-day';

export interface CardField {
  /** The view key that gives its label and says whether it shows. */
  key: string;
  /** The name of the record's field, if it differs from `key`. */
  field?: string;
  /** A text that is put together from several fields. */
  text?(record: ServerRow): string;
  /** The domain that translates the record's codes into texts. */
  domain?: string;
  /** Shows the value only if this field of the record has one. Zero counts as a value. */
  onlyIfFilled?: string;
  /**
   * The value counts as empty if this field of the record is empty, whatever the shown text says.
   */
  blankIfEmpty?: string;
}

/** What a card shows of its record. */
export interface CardLayout {
  icon?: string;
  /**
   * `title` names a field of the record. `subtitle` does too, or is a function that builds the
   * text.
   */
  title: string;
  subtitle?: string | ((record: ServerRow) => string);
  /** The field that tells one record from others with the same headings. */
  apart?: string;
  fields: readonly CardField[];
}

export interface ShownValue {
  label: string;
  value: unknown;
  /** Whether the value counts as empty. Zero and false do. */
  blank: boolean;
}

interface Labels {
  isVisible(key: string): boolean;
  getLabel(key: string): string;
}

/** Translates a domain's code into its text. Gives the code itself as long as there is no text. */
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
    .filter(
      ({ key, onlyIfFilled }) =>
        view.isVisible(key) && (!onlyIfFilled || asText(record[onlyIfFilled])),
    )
    .map(({ key, field = key, text, domain, blankIfEmpty = field }) => ({
      label: view.getLabel(key),
      value: text?.(record) ?? (domain ? wordsOf(domain, record[field]) : shownDay(record[field])),
      blank: !record[blankIfEmpty],
    }));
}
