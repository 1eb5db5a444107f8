import dayjs, { type Dayjs } from 'dayjs';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import { dayOf, localDate } from '@framework/calendar/state/days';
import { KelNgDateService } from '@framework/dates/date-service';
import { CustomOrdinalPipe } from '@framework/pipes/display-pipes';
import { heldDay, readDate } from '@framework/values/read-date';

/** What a date field holds. A typed text that is no date leaves null. */
export type Day = Dayjs | '' | null;

/** What a row takes from one selected range. Hours are "HH:mm", or empty for whole days. */
export interface Period {
  dataInicio: Day;
  dataFim: Day;
  horaInicio: string;
  horaFim: string;
}

/** A row as the form gives it back: a plain object, without its disabled fields. */
export type Sent<Row> = Partial<Row>;

/** A cell's date is midnight UTC, which west of Greenwich is the evening before. */
export function periodsOf(days: CalendarSelection): Period[] {
  return days.map(([first, last]) => ({
    dataInicio: heldDay(localDate(dayOf(first.day.date))),
    dataFim: heldDay(localDate(dayOf(last.day.date))),
    horaInicio: first.hour ?? '',
    horaFim: last.hour ? hourAfter(last.hour) : '',
  }));
}

export function todayPeriod(): Period {
  const today = heldDay(dayjs());
  return { dataInicio: today, dataFim: today, horaInicio: '', horaFim: '' };
}

/** The cell of 09:00 stands for the hour until 10:00. */
function hourAfter(time: string): string {
  const [hour, minute] = time.split(':');
  return `${String((Number(hour) + 1) % 24).padStart(2, '0')}:${minute}`;
}

export function stepTitle(index: number, phase: string, language: string): string {
  const number = index + 1;
  return `${language === 'en' ? new CustomOrdinalPipe().transform(number) : `${number}º`} ${phase}`;
}

export const toDay = (value: unknown): Day => (value ? heldDay(readDate(value)) : '');

/** As requests send a day: in the installation's mask. */
export const maskedDay = (day: unknown) => KelNgDateService.getDateStr(day);
