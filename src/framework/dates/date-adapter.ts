import { inject, Injectable, type Provider } from '@angular/core';
import { DateAdapter, MAT_DATE_FORMATS } from '@angular/material/core';
import dayjs, { type Dayjs } from 'dayjs';
import { DateFormats, ISO_MASK } from '@framework/values/date-formats';
import { KelNgDateService } from './date-service';
import { atNoon, monthNames, readDate, readInMask } from '@framework/values/read-date';
import { readTypedDate } from '@framework/values/typed-date';

const NAME_TOKENS = { long: 4, short: 3, narrow: 3 };
type NameStyle = keyof typeof NAME_TOKENS;

/** Lets Material's date pickers work with day.js dates, in the language at the time of creation. */
@Injectable()
export class KelNgDateAdapter extends DateAdapter<Dayjs, string> {
  constructor() {
    super();
    // The service keeps day.js in the user's language.
    inject(KelNgDateService);
    this.setLocale(dayjs.locale());
  }

  /** Reads what the user types. Returns `null` for "", and an invalid date if it can't be read. */
  override parse(value: unknown, mask: string): Dayjs | null {
    if (typeof value !== 'string') return this.deserialize(value);
    const text = value.trim();
    return text ? readTypedDate(text, { mask, language: this.locale, isTyping: true }) : null;
  }

  /**
   * Reads a value that code has put into a control: a date, or a text from the server. Returns
   * `null` if the text can't be read. An invalid date would keep the user from saving the form.
   */
  override deserialize(value: unknown): Dayjs | null {
    if (dayjs.isDayjs(value)) return value;
    if (!value) return null;
    const compact = /^(19|20)\d{6}$/.test(String(value)) && readInMask(String(value), 'YYYYMMDD');
    const date = compact && compact.isValid() ? compact : readDate(value);
    return date.isValid() || typeof value !== 'string' ? date.locale(this.locale) : null;
  }

  override format(date: Dayjs, mask: string): string {
    return date.locale(this.locale).format(mask);
  }

  override isValid(date: Dayjs): boolean {
    return date.isValid();
  }

  override isDateInstance(value: unknown): boolean {
    return dayjs.isDayjs(value);
  }

  override invalid(): Dayjs {
    return dayjs(NaN);
  }

  override today(): Dayjs {
    return dayjs().locale(this.locale);
  }

  override createDate(year: number, month: number, day: number): Dayjs {
    return atNoon(dayjs(new Date(year, month, day))).locale(this.locale);
  }

  override clone(date: Dayjs): Dayjs {
    return date.clone();
  }

  override toIso8601(date: Dayjs): string {
    return date.format(ISO_MASK);
  }

  override getYear(date: Dayjs): number {
    return date.year();
  }

  override getMonth(date: Dayjs): number {
    return date.month();
  }

  override getDate(date: Dayjs): number {
    return date.date();
  }

  override getDayOfWeek(date: Dayjs): number {
    return date.day();
  }

  override getNumDaysInMonth(date: Dayjs): number {
    return date.daysInMonth();
  }

  override getFirstDayOfWeek(): number {
    return dayjs.Ls[this.locale].weekStart ?? 0;
  }

  override getYearName(date: Dayjs): string {
    return String(date.year());
  }

  override getMonthNames(style: NameStyle): string[] {
    return inStyle(monthNames('M'.repeat(NAME_TOKENS[style]), this.locale), style);
  }

  override getDayOfWeekNames(style: NameStyle): string[] {
    const token = 'd'.repeat(NAME_TOKENS[style]);
    const names = Array.from({ length: 7 }, (_, day) => this.today().day(day).format(token));
    return inStyle(names, style);
  }

  override getDateNames(): string[] {
    return Array.from({ length: 31 }, (_, index) => String(index + 1));
  }

  override addCalendarYears(date: Dayjs, years: number): Dayjs {
    return date.add(years, 'year');
  }

  override addCalendarMonths(date: Dayjs, months: number): Dayjs {
    return date.add(months, 'month');
  }

  override addCalendarDays(date: Dayjs, days: number): Dayjs {
    return date.add(days, 'day');
  }
}

function inStyle(names: string[], style: NameStyle): string[] {
  return style === 'narrow' ? names.map((name) => name[0].toUpperCase()) : names;
}

/**
 * For the `providers` of each component with a date picker. The root doesn't have it, so that the
 * date library isn't part of the first load.
 */
export function provideDateAdapter(): Provider[] {
  return [
    { provide: DateAdapter, useClass: KelNgDateAdapter },
    { provide: MAT_DATE_FORMATS, useValue: DateFormats },
  ];
}
