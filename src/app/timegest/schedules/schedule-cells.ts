import { asText } from '@framework/values/texts';
import type { GridCell, GridRow } from '../planner/people-grid';
import type { ScheduleInfoDay, ScheduleRow, ScheduleRows } from './schedule-records';

export interface ScheduleCell extends GridCell {
  /** Missing if the day's schedule has no description. */
  mark?: { code: string; name: string; hours: string[]; colour: string };
}

export type RowsBy = 'User' | 'Schedule';

export const isNoWork = (day?: ScheduleInfoDay) => !!day && !day.HE1;

export const isFreeday = (day?: ScheduleInfoDay) => asText(day?.Feriado) === '8';

export const titleOf = (day: ScheduleInfoDay) =>
  `${asText(day.CdHorDaily)} - ${asText(day.DescDaily)}`;

function hoursOf({ HE1, HS1, HE2, HS2 }: ScheduleInfoDay): string[] {
  const periods = [
    [HE1, HS1],
    [HE2, HS2],
  ];
  return periods.filter(([entry]) => entry).map(([entry, exit]) => `${entry} - ${asText(exit)}`);
}

export function getEventTooltip(day?: ScheduleInfoDay): string {
  return day?.DescDaily ? [titleOf(day), ...hoursOf(day)].join('\n') : '';
}

export function getEventClasses(day?: ScheduleInfoDay): string {
  if (!day?.DescDaily || day.Color) return 'event';
  return day.HE1 ? 'event schedule' : 'event nowork';
}

export function cellOf(day: ScheduleInfoDay | undefined, by: RowsBy): ScheduleCell {
  const nowork = isNoWork(day);
  if (!day?.DescDaily) return { nowork };
  const [code, name, colour] = [day.CdHorDaily, day.DescDaily, day.Color].map(asText);
  const mark = { code, name, colour, hours: hoursOf(day) };
  return { nowork, mark, tip: getEventTooltip(day), opens: by === 'User' };
}

/** `server` is the address that photo paths start from. */
export function rowsOf(keys: string[], rows: ScheduleRows | undefined, server: string): GridRow[] {
  const photo = (path?: string) => (path ? server + path : '');
  return keys.map((key) => {
    const row = rows?.[key];
    return {
      key,
      name: asText(row?.Name),
      photo: photo(row?.photoUrl),
      people: row?.Users?.map(({ Cod, Name, photoUrl }) => ({
        key: Cod,
        name: Name,
        photo: photo(photoUrl),
      })),
    };
  });
}

/** The names of the public holidays among a person's days. */
export function holidaysOf(row?: ScheduleRow): Record<string, string> {
  const holidays = Object.entries(row?.InfoSchedule ?? {}).filter(([, day]) => isFreeday(day));
  return Object.fromEntries(holidays.map(([date, day]) => [date, asText(day?.Feriado_desc)]));
}

/** The daily schedule that these days share, or "". Days without one do not count. */
export function commonDailyCode(row: ScheduleRow | undefined, dates: string[]): string {
  const codes = dates.map((date) => asText(row?.InfoSchedule?.[date]?.CdHorDaily));
  const [only = '', ...others] = new Set(codes.filter(Boolean));
  return others.length ? '' : only;
}
