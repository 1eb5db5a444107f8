import { KelNgDateService } from '@framework/dates/date-service';
import { isoDay } from '@framework/dates/iso-day';
import { ISO_MASK } from '@framework/values/date-formats';
import { heldDay, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import { type ServerRow } from '@core/http/read-reply';

/** How one field of a model is read from a server's row and written back to one. */
interface Field<T> {
  key: string;
  read(row: ServerRow): T;
  write?(value: T): unknown;
}

/** A bare server key stands for a text: "" when the key is missing. */
type FieldTable = Record<string, string | Field<unknown>>;

type Fields<Table> = {
  -readonly [Name in keyof Table]: Table[Name] extends Field<infer T> ? T : string;
};

/** A text, taken from `fallback` when `key` has none. */
export const text = (key: string, fallback = key): Field<string> => ({
  key,
  read: (row) => asText(row[key]) || asText(row[fallback]),
});

/** Unset when the key is missing. */
export const asReceived = (key: string): Field<string | number | undefined> => ({
  key,
  read: (row) => (row[key] ?? undefined) as string | number | undefined,
});

/** A text, and unset when the key is missing. */
export const optionalText = (key: string): Field<string | undefined> => ({
  key,
  read: (row) => (row[key] == null ? undefined : asText(row[key])),
});

/** A text that is no date stays as it came: dropped, it would be erased by the next save. */
export const date = (key: string): Field<Date | string | undefined> => ({
  key,
  read: (row) => toDate(row[key]) ?? (asText(row[key]).trim() ? asText(row[key]) : undefined),
  write: isoDay,
});

/** The day that a server's text names, whatever time or zone follows it. */
export function toDate(value: unknown): Date | undefined {
  const yearFirst = /^\d{4}[.-]\d\d?[.-]\d\d?/.exec(asText(value))?.[0];
  const day = yearFirst ? readDate(yearFirst, ISO_MASK) : readDate(asText(value));
  return day.isValid() ? heldDay(day).toDate() : undefined;
}

/** The base class of a model: the table's fields, read from a server's row. */
export function recordWith<Table extends FieldTable>(table: Table) {
  const fields = Object.entries(table).map(
    ([name, field]) => [name, typeof field === 'string' ? text(field) : field] as const,
  );

  class ServerRecord {
    [name: string]: unknown;

    constructor(row: ServerRow = {}) {
      for (const [name, field] of fields) this[name] = field.read(row);
    }

    toRow(): ServerRow {
      const written = fields.map(([name, field]: readonly [string, Field<unknown>]) => [
        field.key,
        field.write ? field.write(this[name]) : this[name],
      ]);
      return Object.fromEntries(written);
    }
  }

  return ServerRecord as unknown as new (row?: ServerRow) => Fields<Table> & {
    /** The table's fields in the server's form, which is what a copy is built from. */
    toRow(): ServerRow;
  };
}

/** A coded value, as the domain inputs hold one. */
export interface Coded {
  value: string;
  meaning: string;
}

/** An entry of a look-up list. */
export interface Described {
  id: string;
  descricao: string;
}

// The code alone makes a choice: one that came without its text must survive the next save.
export const coded = (value: string, meaning: string): Coded | '' => value && { value, meaning };
export const described = (id: string, descricao: string): Described | '' => id && { id, descricao };

/** Reads the rows of a look-up list. */
export const describedBy =
  (idKey: string, textKey: string) =>
  (row: ServerRow): Described => ({ id: asText(row[idKey]), descricao: asText(row[textKey]) });

/** Those of the dates that are set, in the installation's mask. */
export function datesSet(dates: Record<string, unknown>): Record<string, string> {
  const set = Object.entries(dates).filter(([, value]) => value);
  return Object.fromEntries(set.map(([name, value]) => [name, KelNgDateService.getDateStr(value)]));
}
