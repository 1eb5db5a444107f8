export type CalendarMode = 'M' | 'W' | 'Y';

export interface KelNgCalendarOptions {
  labelMensal?: string;
  labelSemanal?: string;
  labelAnual?: string;
  labelMes?: string;
  labelSemana?: string;
  labelAno?: string;
  /** For the parent component: the calendar itself does not show it. */
  labelTitulo?: string;
  labelAnterior?: string;
  labelHoje?: string;
  labelSeguinte?: string;
  labelFiltros?: string;
  /**
   * The name of the filter for public holidays. Without it, their events only show after
   * `setNoTypes(true)`.
   */
  labelFilterFreeDay?: string;
  /** Takes effect at the next `init` of `KelNgCalendarService`. */
  defaultMode?: string;
  /** If false, the phone's week views leave out Saturday and Sunday, though only in Portuguese. */
  weekEnd?: boolean;
  limitCurrentYear?: boolean;
  /** In the week view, events that start at most this many pixels apart are shown side by side. */
  eventOverlapThreshold?: number;
  eventDetailShowType?: boolean;
  eventDetailQueueLabel?: string;
  monthDayEventLimit?: number;
  monthEventLimitLabel?: string;
}

const TUNABLES = {
  defaultMode: 'M',
  weekEnd: false,
  limitCurrentYear: true,
  eventOverlapThreshold: 5,
  eventDetailShowType: true,
  eventDetailQueueLabel: '',
  monthDayEventLimit: 2,
};

export const DEFAULT_OPTIONS: Record<'pt' | 'en', KelNgCalendarOptions> = {
  pt: {
    ...TUNABLES,
    labelMensal: 'Mensal',
    labelSemanal: 'Semanal',
    labelAnual: 'Anual',
    labelMes: 'Mês',
    labelSemana: 'Semana',
    labelAno: 'Ano',
    labelTitulo: 'Calendário',
    labelAnterior: 'Anterior',
    labelHoje: 'Hoje',
    labelSeguinte: 'Seguinte',
    labelFiltros: 'Filtros',
    monthEventLimitLabel: 'mais',
  },
  en: {
    ...TUNABLES,
    labelMensal: 'Monthly',
    labelSemanal: 'Weekly',
    labelAnual: 'Yearly',
    labelMes: 'Month',
    labelSemana: 'Week',
    labelAno: 'Year',
    labelTitulo: 'Calendar',
    labelAnterior: 'Previous',
    labelHoje: 'Today',
    labelSeguinte: 'Next',
    labelFiltros: 'Filters',
    monthEventLimitLabel: 'more',
  },
};

/** The settings that all calendars share. */
export class KelNgCalendarConfig {
  /** If this is not 0, the list of years shows "2025 - 2026" instead of "2025". */
  static startMonth = 0;
  static lastMonth = 11;
  static limitToCurrentYear = true;
  static yearsForward = 5;
  static yearsBehind = 5;
  /** The hour at the top of the week view. The hours before it are at the bottom. */
  static startTime = '08:00';

  /** The years to choose from, latest first. */
  static yearsAround(shown: number, thisYear: number): (number | string)[] {
    const latest = Math.max(shown, thisYear) + this.yearsForward;
    const earliest = Math.min(shown, thisYear) - this.yearsBehind;
    return Array.from({ length: latest - earliest + 1 }, (_, back) => latest - back).map((year) =>
      this.startMonth ? `${year} - ${year + 1}` : year,
    );
  }

  // Public API: organisations' own screens use these.

  static setyearsForward(years: number): void {
    this.yearsForward = years;
  }

  static setyearsBehind(years: number): void {
    this.yearsBehind = years;
  }

  static setLimitToCurrentYear(limit: boolean): void {
    this.limitToCurrentYear = limit;
  }

  static setStartMonth(month: number): void {
    this.startMonth = month;
    this.lastMonth = (month + 11) % 12;
  }
}
