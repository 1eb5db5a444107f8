import dayjs, { type Dayjs } from 'dayjs';
import type { TimeEventTypeFilter } from '@framework/calendar/calendar';
import type { CalendarEventInput } from '@framework/calendar/state/calendar-event';
import type { WorkDayRecord } from '@framework/calendar/state/day-cells';

export type Language = 'pt' | 'en';

const TYPES = {
  ABS: ['absence', 'Ausências', 'Absences'],
  HOL: ['holiday', 'Férias', 'Holidays'],
  EXW: ['extra-work', 'Trabalho suplementar', 'Overtime'],
  BHRS: ['extra-work-bhrs', 'Banco de horas', 'Hour bank'],
  TSK: ['task', 'Tarefas', 'Tasks'],
  REST: ['dayoff-spent', 'Descanso', 'Rest'],
  SCH: ['schedule', 'Horário', 'Schedule'],
  DISPO: ['disp-ts', 'Disponibilidade', 'Availability'],
  EXPTR: ['extra-work-travel', 'Viagens', 'Trips'],
  EXPENSES: ['exp-list', 'Despesas', 'Expenses'],
  GFOSESS: ['rez-sessoes', 'Formação', 'Training'],
};

const STATES = {
  pending: { pt: 'Por aprovar', en: 'Awaiting approval' },
  processing: { pt: 'Em processamento', en: 'Being processed' },
  rejected: { pt: 'Rejeitada', en: 'Rejected' },
};

type Row = [
  type: keyof typeof TYPES,
  days: [first: number, last?: number],
  pt: string,
  en: string,
  hours?: string,
  state?: keyof typeof STATES,
];

/** The days count from the Monday of this week. */
const ROWS: Row[] = [
  ['EXW', [-6], 'Trabalho suplementar', 'Overtime', '20:00-00:00'],
  ['GFOSESS', [-5], 'Primeiros socorros', 'First aid', '09:00-17:00'],
  ['ABS', [-3], 'Consulta médica', 'Medical appointment', '14:00-16:00', 'rejected'],
  ['TSK', [0], 'Fecho do mês', 'Month-end close', '09:00-12:00'],
  ['BHRS', [0], 'Banco de horas', 'Hour bank', '16:00-17:30'],
  ['EXPENSES', [1], 'Almoço de equipa', 'Team lunch', '', 'pending'],
  ['TSK', [1], 'Inventário anual', 'Yearly stocktaking', '08:30-12:30'],
  ['GFOSESS', [1], 'Socorros', 'First aid', '14:00-16:00'],
  ['TSK', [1], 'Balanço', 'Balance', '14:00-17:00'],
  ['DISPO', [3, 4], 'Disponibilidade', 'Availability'],
  ['GFOSESS', [3], 'Condução segura', 'Safe driving', '10:00-10:15'],
  ['ABS', [4], 'Assistência a filho', 'Care of a child', '09:00-12:30', 'pending'],
  ['EXW', [5], 'Turno da noite', 'Night shift', '22:00-02:00', 'processing'],
  ['HOL', [7, 11], 'Férias', 'Holidays'],
  ['EXPTR', [14, 15], 'Lisboa - Porto', 'Lisbon - Porto'],
  ['REST', [17], 'Descanso', 'Rest'],
  ['HOL', [21, 30], 'Férias', 'Holidays', '', 'pending'],
  ['HOL', [-70, -61], 'Férias', 'Holidays'],
  ['DISPO', [63, 67], 'Disponibilidade', 'Availability'],
  ...[0, 1, 2, 3, 4].map((day): Row => ['SCH', [day], 'D1 - Diurno', 'D1 - Day', '09:00-18:00']),
];

const PUBLIC_HOLIDAYS: Record<string, Record<Language, string> | undefined> = {
  '01-01': { pt: 'Ano Novo', en: 'New Year' },
  '04-25': { pt: 'Dia da Liberdade', en: 'Freedom Day' },
  '05-01': { pt: 'Dia do Trabalhador', en: 'Labour Day' },
  '06-10': { pt: 'Dia de Portugal', en: 'Portugal Day' },
  '10-05': { pt: 'Implantação da República', en: 'Republic Day' },
  '12-25': { pt: 'Natal', en: 'Christmas' },
};

export function sampleFilters(language: Language): TimeEventTypeFilter[] {
  return Object.entries(TYPES).map(([ref, [css, pt, en]]) => ({
    ref,
    class: css,
    name: { pt, en }[language],
    checked: ref !== 'SCH',
  }));
}

export function sampleEvents(language: Language): CalendarEventInput[] {
  const monday = dayjs().subtract((dayjs().day() + 6) % 7, 'day');
  return ROWS.map(([type, [first, last = first], pt, en, hours = '', state], index) => ({
    key: type + index,
    type,
    date: monday.add(first, 'day'),
    endDate: monday.add(last, 'day'),
    startHour: hours.slice(0, 5),
    endHour: hours.slice(6),
    description: { pt, en }[language],
    class: state ? `${TYPES[type][0]} ${state}` : TYPES[type][0],
    tooltip: state && STATES[state][language],
    has_activity_queue: state === 'processing' ? 'Y' : 'N',
    style: type === 'SCH' ? { 'background-color': 'teal' } : undefined,
  }));
}

/** The weekends and some public holidays between two days. */
export function sampleRestDays(first: Dayjs, last: Dayjs, language: Language): WorkDayRecord[] {
  const days = Array.from({ length: last.diff(first, 'day') + 1 }, (_, day) =>
    first.add(day, 'day'),
  );
  return days.flatMap((day): WorkDayRecord[] => {
    const DAY_DATE = day.format('YYYY/MM/DD');
    const holiday = PUBLIC_HOLIDAYS[day.format('MM-DD')]?.[language];
    if (holiday) return [{ DAY_DATE, FERIADO: '8', FERIADO_DESC: holiday }];
    return day.day() % 6 ? [] : [{ DAY_DATE, REST_DAY_NORMAL: 'N' }];
  });
}
