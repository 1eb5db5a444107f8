import { KelNgDateService } from '@framework/dates/date-service';
import { isoDay } from '@framework/dates/iso-day';
import { ISO_MASK } from '@framework/values/date-formats';
import { atNoon, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import { type ServerRow } from '@core/http/read-reply';

interface Field<T> {
  key: string;
  read(row: ServerRow): T;
  write?(value: T): unknown;
}

/**
 * A model's fields by name. A plain string is the server's key of a text, which is "" if the key is
 * missing.
 */
type FieldTable = Record<string, string | Field<unknown>>;

type Fields<Table> = {
  -readonly [Name in keyof Table]: Table[Name] extends Field<infer T> ? T : string;
};

export const text = (key: string, fallback = key): Field<string> => ({
  key,
  read: (row) => asText(row[key]) || asText(row[fallback]),
});

/** The server's value as it is; `undefined` if the key is missing. */
export const asReceived = (key: string): Field<string | number | undefined> => ({
  key,
  read: (row) => (row[key] ?? undefined) as string | number | undefined,
});

/** A text; `undefined` if the key is missing. */
export const optionalText = (key: string): Field<string | undefined> => ({
  key,
  read: (row) => (row[key] == null ? undefined : asText(row[key])),
});

/** A date. A text that isn't a date is kept as it is: otherwise the next save would erase it. */
export const date = (key: string): Field<Date | string | undefined> => ({
  key,
  read: (row) => toDate(row[key]) ?? (asText(row[key]).trim() ? asText(row[key]) : undefined),
  write: isoDay,
});

/** The day in a server's text. A time and a time zone after it are ignored. */
export function toDate(value: unknown): Date | undefined {
  const yearFirst = /^\d{4}[.-]\d\d?[.-]\d\d?/.exec(asText(value))?.[0];
  const day = yearFirst ? readDate(yearFirst, ISO_MASK) : readDate(asText(value));
  return day.isValid() ? atNoon(day).toDate() : undefined;
}

/** Creates a model's base class, which reads the table's fields from a server's row. */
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
    /** The fields as a server's row, from which the constructor can make a copy. */
    toRow(): ServerRow;
  };
}

/** A coded value, in the shape that domain inputs use. */
export interface Coded {
  value: string;
  meaning: string;
}

/** An entry of a look-up list. */
export interface Described {
  id: string;
  descricao: string;
}

// A code without a text is kept: otherwise the next save would erase it.
export const coded = (value: string, meaning: string): Coded | '' => value && { value, meaning };
export const described = (id: string, descricao: string): Described | '' => id && { id, descricao };

export const describedBy =
  (idKey: string, textKey: string) =>
  (row: ServerRow): Described => ({ id: asText(row[idKey]), descricao: asText(row[textKey]) });

/** The dates that are set, formatted with the installation's date mask. */
export function datesSet(dates: Record<string, unknown>): Record<string, string> {
  const set = Object.entries(dates).filter(([, value]) => value);
  return Object.fromEntries(set.map(([name, value]) => [name, KelNgDateService.getDateStr(value)]));
}
