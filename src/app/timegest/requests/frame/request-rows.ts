import dayjs, { type Dayjs } from 'dayjs';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import { dayOf, localDate } from '@framework/calendar/state/days';
import { KelNgDateService } from '@framework/dates/date-service';
import { CustomOrdinalPipe } from '@framework/pipes/display-pipes';
import { atNoon, readDate } from '@framework/values/read-date';

/** The value of a date field: `null` if the user has emptied it or typed a text that is no date. */
export type Day = Dayjs | '' | null;

/** What a row takes from one selected range. Hours are "HH:mm", or empty for whole days. */
export interface Period {
  dataInicio: Day;
  dataFim: Day;
  horaInicio: string;
  horaFim: string;
}

/**
 * A row as the form gives it back: a plain object, without the fields that the form's own rules
 * have disabled.
 */
export type Sent<Row> = Partial<Row>;

/**
 * The date of a calendar cell is midnight in UTC. As a local time, that is the day before in places
 * west of Greenwich, so it must be converted.
 */
export function periodsOf(days: CalendarSelection): Period[] {
  return days.map(([first, last]) => ({
    dataInicio: atNoon(localDate(dayOf(first.day.date))),
    dataFim: atNoon(localDate(dayOf(last.day.date))),
    horaInicio: first.hour ?? '',
    horaFim: last.hour ? hourAfter(last.hour) : '',
  }));
}

export function todayPeriod(): Period {
  const today = atNoon(dayjs());
  return { dataInicio: today, dataFim: today, horaInicio: '', horaFim: '' };
}

/** The calendar cell of 09:00 lasts until 10:00. */
function hourAfter(time: string): string {
  const [hour, minute] = time.split(':');
  return `${String((Number(hour) + 1) % 24).padStart(2, '0')}:${minute}`;
}

export function stepTitle(index: number, phase: string, language: string): string {
  const number = index + 1;
  return `${language === 'en' ? new CustomOrdinalPipe().transform(number) : `${number}º`} ${phase}`;
}

export const toDay = (value: unknown): Day => (value ? atNoon(readDate(value)) : '');

/** A day in the installation's date format, as saves need it. Most reads need `compactDay`. */
export const maskedDay = (day: unknown) => KelNgDateService.getDateStr(day);
