import { multipart } from '@core/http/multipart';
import { isoDay } from '@framework/dates/iso-day';
import { readDate } from '@framework/values/read-date';
import { maskedDay, toDay, type Day, type Sent } from '../frame/request-rows';

export interface HolidayRow {
  dataInicio: Day;
  dataFim: Day;
}

export class HolidayRequest {
  id: string | number = '';

  constructor(public dias: Sent<HolidayRow>[] = []) {}

  toData(employee: string): FormData {
    return multipart(
      ...this.dias.map((row) => ({
        pv_data_inicio: maskedDay(row.dataInicio),
        pv_data_fim: maskedDay(row.dataFim),
        pv_cad_nre: employee,
      })),
    );
  }
}

export interface HolidaySwapRow {
  diaSubstituicao: Day | string;
  diaFerias: string;
}

export interface HolidaySwapSource {
  /** The holiday's first and last day. */
  dataIniHol?: unknown;
  dataFimHol?: unknown;
  /** The day that the user clicked. */
  dataSelect?: unknown;
  /** The days that were already swapped, as "YYYY-MM-DD". */
  replaceDays?: readonly string[] | string;
}

/**
 * The weekdays of a holiday that were not swapped before, each with the day that will replace it.
 */
export class HolidaySwapForm {
  holidaysSubs: Sent<HolidaySwapRow>[];
  replaceDays: readonly string[] | string;
  dataIniHol: unknown;
  dataFimHol: unknown;
  dataSelect: unknown;

  constructor({ dataIniHol, dataFimHol, dataSelect, replaceDays = '' }: HolidaySwapSource) {
    const replaced = [replaceDays].flat().map(isoDay);
    this.holidaysSubs = weekdaysBetween(dataIniHol, dataFimHol)
      .filter((day) => !replaced.includes(day))
      .map((day) => ({ diaSubstituicao: day, diaFerias: day }));
    this.replaceDays = replaceDays;
    this.dataIniHol = dataIniHol;
    this.dataFimHol = dataFimHol;
    this.dataSelect = dataSelect;
  }

  toData(employee: string): FormData {
    return multipart(
      ...this.holidaysSubs.map((row) => ({
        parr_cad_nre: employee,
        parr_date_orig: isoDay(row.diaFerias),
        parr_date_new: isoDay(row.diaSubstituicao),
      })),
    );
  }
}

function weekdaysBetween(first: unknown, last: unknown): string[] {
  const days: string[] = [];
  const end = readDate(last);
  if (!end.isValid()) return days;
  for (
    let day = readDate(first);
    day.isValid() && !day.isAfter(end, 'day');
    day = day.add(1, 'day')
  ) {
    if (day.day() % 6 !== 0) days.push(isoDay(day));
  }
  return days;
}

// Public API: organisations' own screens use these.

/** A period of holidays that is given up for another. */
export class HolidayChange {
  declare diaIniFerias?: Day;
  declare diaFimFerias?: Day;
  declare diaIniSubstituicao?: Day;
  declare diaFimSubstituicao?: Day;
  declare cadNre?: string;

  constructor({ dataInicio, dataFim }: Partial<HolidayRow> = {}) {
    if (dataInicio) this.diaIniSubstituicao = toDay(dataInicio);
    if (dataFim) this.diaFimSubstituicao = toDay(dataFim);
  }

  toData(employee: string): Record<string, string> {
    return {
      pv_date_in_start: isoDay(this.diaIniSubstituicao),
      pv_date_in_end: isoDay(this.diaFimSubstituicao),
      pv_date_out_start: isoDay(this.diaIniFerias),
      pv_date_out_end: isoDay(this.diaFimFerias),
      pv_cad_nre: employee,
    };
  }
}
