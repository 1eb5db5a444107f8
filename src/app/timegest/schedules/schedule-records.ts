import { isRecord } from '@core/is-record';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { ScheduleRecord } from '../requests/schedule-swap/schedule-swap-request';

/** Entry and exit of the first and of the second period. A day without `HE1` has no work. */
export type DayHours = Pick<ScheduleRecord, 'HE1' | 'HS1' | 'HE2' | 'HS2'>;

export interface ScheduleInfoDay extends DayHours {
  CdHorDaily?: string;
  DescDaily?: string;
  Color?: string;
  /** "8" on a public holiday. */
  Feriado?: string | number;
  Feriado_desc?: string;
  NrMarcacoes?: string | number;
  NrMarcacoesMax?: string | number;
}

/** By day, as "YYYYMMDD". */
export type ScheduleDays = Record<string, ScheduleInfoDay | undefined>;

export interface ScheduleUser {
  Cod: string;
  Name: string;
  photoUrl: string;
}

/** The days of an employee or of a schedule. Only a schedule has a code, a type and employees. */
export interface ScheduleRow {
  Name?: string;
  photoUrl?: string;
  InfoSchedule?: ScheduleDays;
  CdHor?: string;
  Tipo?: string;
  Users?: ScheduleUser[];
}

export type ScheduleRows = Record<string, ScheduleRow | undefined>;

export interface DailyScheduleOption {
  CD_HOR_DIARIO: string;
  DESIG?: string;
}

/** What the day detail shows, and hands on to the change form. */
export interface ScheduleDayDetail
  extends DayHours, Pick<ScheduleInfoDay, 'NrMarcacoes' | 'NrMarcacoesMax'> {
  /** The daily schedule's code. */
  Cod?: string;
  /** The employee's number. */
  User?: string | number;
  /** Number and name, where the screen shows several people. */
  person?: string;
  DataIni?: unknown;
}

/** "code - name", the code alone, or the text that was typed. */
export function displayText(value: unknown, codeKey: string, nameKey: string): string {
  if (!isRecord(value)) return asText(value);
  const [code, name] = [codeKey, nameKey].map((key) => asText(fieldOf(value, key)));
  return code && name ? `${code} - ${name}` : code;
}

/** The code of the chosen schedule, or "" if there is none. */
export const scheduleCode = (value: unknown) => asText(fieldOf(value, 'CdHor'));

/**
 * Identifies a schedule, or is "" if none is chosen. The code isn't enough: schedules of different
 * types may share it.
 */
export const scheduleKey = (value: unknown) =>
  scheduleCode(value) && `${scheduleCode(value)}-${asText(fieldOf(value, 'Tipo'))}`;

export function usersIn(rows: ScheduleRows): ScheduleUser[] {
  return Object.entries(rows).map(([Cod, row]) => ({
    Cod,
    Name: asText(row?.Name),
    photoUrl: asText(row?.photoUrl),
  }));
}
