import { asText } from '@framework/values/texts';
import { formatDay } from '../markings/server-day';

/** One day of the summary. The "Dec" fields are decimal hours with a comma, the other times "HH:mm". */
export interface AttendanceDay {
  MarkDate?: string;
  Previst?: string;
  PrevistDec?: string | number;
  TimeWorked?: string;
  TimeWorkedDec?: string | number;
  Acumulated?: string;
  AcumulatedDec?: string | number;
}

export type AttendanceSummary = Record<string, AttendanceDay>;

export const SERIES = ['planned', 'worked', 'accumulated'] as const;

export type Series = (typeof SERIES)[number];

/** In hours. */
export type Figures = Record<Series, number>;

export interface AttendanceFigures {
  days: (Figures & { label: string })[];
  totals: Figures & { balance: number };
}

/** Decimal hours as "07:20" or "-00:15", to the nearest minute. */
export function getHourFormat(hours?: number | null): string {
  const minutes = Math.round(Math.abs(hours || 0) * 60);
  const parts = [Math.floor(minutes / 60), minutes % 60].map((n) => String(n).padStart(2, '0'));
  return (minutes && Number(hours) < 0 ? '-' : '') + parts.join(':');
}

/** Rounds to the minute: "7,33" stands for 07:20, and three such days make 22:00, not 21:59. */
function readHours(decimal: unknown): number {
  const hours = parseFloat(asText(decimal).replace(',', '.'));
  return Number.isFinite(hours) ? Math.round(hours * 60) / 60 : 0;
}

export function figuresOf(summary: AttendanceSummary | undefined): AttendanceFigures {
  const days = Object.values(summary ?? {}).map((day) => ({
    label: formatDay(day.MarkDate, 'DD MMM'),
    planned: readHours(day.PrevistDec),
    worked: readHours(day.TimeWorkedDec),
    accumulated: readHours(day.AcumulatedDec),
  }));
  const [planned, worked, accumulated] = SERIES.map((series) =>
    days.reduce((sum, day) => sum + day[series], 0),
  );
  return { days, totals: { planned, worked, accumulated, balance: worked - planned } };
}
