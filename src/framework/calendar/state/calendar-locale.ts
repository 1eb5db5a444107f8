import dayjs from 'dayjs';
import { monthNames } from '@framework/values/read-date';

/** A calendar's names in one language. The weekdays begin with `firstWeekday`, 0 for Sunday. */
export interface CalendarLocale {
  language: string;
  firstWeekday: number;
  weekDays: string[];
  weekDaysFull: string[];
  weekDaysLetter: string[];
  monthNames: string[];
  monthsShort: string[];
}

const capital = (name: string) => name[0].toUpperCase() + name.slice(1);

export function calendarLocale(language: string): CalendarLocale {
  const sunday = dayjs(new Date(2001, 0, 7)).locale(language);
  const firstWeekday = dayjs.Ls[sunday.locale()].weekStart ?? 0;
  const weekDays = (token: string) =>
    Array.from({ length: 7 }, (_, column) =>
      capital(sunday.add(firstWeekday + column, 'day').format(token)),
    );
  const weekDaysFull = weekDays('dddd');
  return {
    language,
    firstWeekday,
    // day.js drops the accent of Saturday's short name.
    weekDays: weekDays('ddd').map((name) => (name === 'Sab' ? 'Sáb' : name)),
    weekDaysFull,
    weekDaysLetter: weekDaysFull.map((name) => name[0]),
    monthNames: monthNames('MMMM', language).map(capital),
    monthsShort: monthNames('MMM', language).map(capital),
  };
}
