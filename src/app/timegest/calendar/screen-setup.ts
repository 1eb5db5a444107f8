import type { Dayjs } from 'dayjs';
import type { CalendarEventInput } from '@framework/calendar/state/calendar-event';
import type { KelNgCalendarOptions } from '@framework/calendar/state/calendar-options';
import type { EventTexts } from '../events/build-event';

// The options and event names that the personal calendar takes from its view file.

type Label = (key: string) => string;

const OPTION_LABELS = [
  'labelMensal',
  'labelSemanal',
  'labelAnual',
  'labelMes',
  'labelSemana',
  'labelAno',
  'labelAnterior',
  'labelHoje',
  'labelSeguinte',
  'labelFiltros',
] as const;

export function calendarOptions(label: Label): KelNgCalendarOptions {
  return {
    ...Object.fromEntries(OPTION_LABELS.map((key) => [key, label(key)])),
    labelTitulo: label('Titulo'),
    labelFilterFreeDay: label('filterFreeDay'),
    eventDetailShowType: false,
    eventDetailQueueLabel: label('labelProcessing'),
  };
}

/** Names the events like their filters, except for availability. */
export function eventTexts(label: Label, rejected: string): EventTexts {
  return {
    holiday: label('filterHOL'),
    travel: label('filterEXPTR'),
    rest: label('filterREST'),
    // These two labels belong to no filter: both kinds of availability share the filter "DISPO".
    extraWorkAvailability: label('filterDISTS'),
    rosterAvailability: label('filterDISEP'),
    extraWork: {
      IHT: label('filterIHT'),
      TRA: label('filterTRA'),
      BHRS: label('filterBHRS'),
      EXW: label('filterEXW'),
    },
    pending: label('labelPending'),
    processing: label('labelProcessing'),
    rejected,
  };
}

/** A made-up holiday, so that the guided tour can show an event with an action. */
export function sampleHoliday(date: Dayjs, description: string): CalendarEventInput {
  return {
    date,
    endDate: date,
    description,
    class: 'holiday',
    type: 'HOL',
    key: 'HOL-999999999999',
    businessData: { id: '-99999', wfm_ins_mdl_id: '-99999', Status: 'APV', replaceDate: [] },
  };
}
