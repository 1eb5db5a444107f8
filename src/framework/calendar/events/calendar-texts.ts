import { inject } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { ownTexts } from '@core/config/own-texts';
import { KelNgCalendarService } from '../calendar-service';
import type { KelNgCalendarEvent } from '../state/calendar-event';

const pt = {
  language: 'pt',
  of: ' de ',
  dayMask: 'dddd, DD [de] MMMM [de] YYYY',
  dateMask: 'DD [de] MMMM [de] YYYY',
  /** The names of the previous and next buttons, such as "Mês Anterior". */
  step: (period = '', way = '') => `${period} ${way}`,
  selectMonth: 'Seleccione o mês',
  selectYear: 'Seleccione o ano',
  month: 'Mês',
  hour: 'Hora',
  today: 'hoje',
  freeDay: 'feriado',
  restDay: 'dia de descanso',
  eventsOf: 'Eventos',
  noEvents: 'SEM EVENTOS',
  noneShown: 'Não há eventos visíveis neste dia. Os filtros podem estar a esconder alguns.',
  loading: 'A carregar',
  actions: 'Ações',
  close: 'Fechar',
  states: { processing: 'Em processamento', pending: 'Por aprovar', rejected: 'Rejeitada' },
  /** Kinds of absence and holiday that only the event's icon shows, by CSS class. */
  kinds: {
    'absence-unjustified': 'Por justificar',
    'holiday-residual': 'Do ano anterior',
    'holiday-residual-nextyear': 'Do ano seguinte',
  },
};

const en: typeof pt = {
  language: 'en',
  of: ' ',
  dayMask: 'dddd, D MMMM YYYY',
  dateMask: 'D MMMM YYYY',
  step: (period = '', way = '') => `${way} ${period.toLowerCase()}`,
  selectMonth: 'Select the month',
  selectYear: 'Select the year',
  month: 'Month',
  hour: 'Time',
  today: 'today',
  freeDay: 'public holiday',
  restDay: 'rest day',
  eventsOf: 'Events',
  noEvents: 'NO EVENTS',
  noneShown: 'No events are shown on this day. The filters may be hiding some.',
  loading: 'Loading',
  actions: 'Actions',
  close: 'Close',
  states: { processing: 'Being processed', pending: 'Awaiting approval', rejected: 'Rejected' },
  kinds: {
    'absence-unjustified': 'To be justified',
    'holiday-residual': 'From the previous year',
    'holiday-residual-nextyear': 'From the following year',
  },
};

export type CalendarTexts = typeof pt;

export const injectCalendarTexts = () => ownTexts({ pt, en });

/** The fields of an event that are shown. Screens may also pass their own objects with these. */
export type ShownEvent = Pick<
  KelNgCalendarEvent,
  'description' | 'date' | 'endDate' | 'getEventCss'
> &
  Partial<
    Pick<
      KelNgCalendarEvent,
      | 'type'
      | 'tooltip'
      | 'style'
      | 'has_activity_queue'
      | 'shortDescription'
      | 'startHourF'
      | 'endHourF'
      | 'isFirstDay'
      | 'isLastDay'
    >
  >;

/** A single day with its weekday, or the first and the last of several days. */
export function daysText(
  { date, endDate }: { date: Dayjs; endDate: Dayjs },
  texts: CalendarTexts,
): string {
  const write = (day: Dayjs, mask: string) => day.locale(texts.language).format(mask);
  return write(date, 'YYYYMMDD') === write(endDate, 'YYYYMMDD')
    ? write(date, texts.dayMask)
    : `${write(date, texts.dateMask)} - ${write(endDate, texts.dateMask)}`;
}

export function hoursText({ startHourF, endHourF = '' }: ShownEvent): string {
  return startHourF ? `${startHourF} - ${endHourF}` : '';
}

/** An event's tooltip: all that its box may have no room for. */
export function tipOf(event: ShownEvent): string {
  return [event.description, hoursText(event), event.tooltip].filter(Boolean).join('\n');
}

export function listed(...parts: (string | false | undefined)[]): string {
  return [...new Set(parts.filter(Boolean))].join(', ');
}

/** Returns a function that names an event for screen readers: type, text, days, hours and state. */
export function injectEventName(): (event: ShownEvent) => string {
  const texts = injectCalendarTexts();
  const calendar = inject(KelNgCalendarService, { optional: true });
  return (event) => {
    const type = calendar?.getEventsTypes().find(({ id }) => id === event.type);
    const classes = event.getEventCss().split(' ');
    const told = (words: Record<string, string>) =>
      Object.entries(words).find(([css]) => classes.includes(css))?.[1];
    const { states, kinds } = texts();
    const days = daysText(event, texts());
    const what = listed(type?.name, event.description, told(kinds));
    return listed(what, days, hoursText(event), event.tooltip || told(states));
  };
}
