import { segmentsOf } from '../qualification/day-segments';
import { outcomeOf } from '@shell/workflow/action-outcome';
import { requestOf } from './action-request';
import { buildEvent, gridEvents, type EventTexts } from './build-event';
import { cutEventCodes, filterOf } from './event-codes';
import { eventDay, recordsOf, type TimeEventRecord } from './event-records';
import { amountText } from './expense-amount';
import { balanceText, creditText } from './rest-texts';

const TEXTS: EventTexts = {
  ...{ holiday: 'hol', travel: 'travel', rest: 'rest' },
  ...{ extraWorkAvailability: 'avail', rosterAvailability: 'roster' },
  ...{ rejected: 'no', pending: 'waits', processing: 'queued' },
  extraWork: { IHT: 'iht', BHRS: 'bank', TRA: 'road', EXW: 'extra' },
};
const DAYS = { ID: 7, DtStart: '2026/03/03', DtEnd: '2026/03/07' };
const inGrid = (record: TimeEventRecord) => gridEvents({ ...DAYS, ...record }, '1007', TEXTS);

afterEach(() => vi.unstubAllEnvs());

it.each([
  ['RESTEXPTRGFOSESSEXPENSESDISPO', 'REST EXPTR GFOSESS EXPENSES DISPO'],
  ['ABSXYZHOL', 'ABS'],
  ['HOLHOLabs', 'HOL HOL'],
  ['', ''],
])('cuts "%s" into "%s"', (text, codes) => expect(cutEventCodes(text).join(' ')).toBe(codes));

it('names the hour bank’s filter by its events, and leaves the schedule unticked', () => {
  expect(cutEventCodes('BHRSCH').map((code) => filterOf(code, String))).toStrictEqual([
    { name: 'filterBHRS', class: 'extra-work-bhrs', ref: 'BHRS' },
    { name: 'filterSCH', class: 'schedule', ref: 'SCH', checked: false },
  ]);
});

it.each(['Europe/Lisbon', 'Atlantic/Azores', 'Pacific/Kiritimati'])(
  'keeps a record’s day in %s, also when the clock changes',
  (zone) => {
    vi.stubEnv('TZ', zone);
    const days = ['2026/03/29', '2026-10-25', '9999/12/31', '2026/02/31', ''].map(eventDay);
    expect(days.map((day) => day.isValid() && day.format('YYYYMMDD'))).toEqual([
      ...['20260329', '20261025', '99991231'],
      ...[false, false],
    ]);
  },
);

it('lists a reply’s records by kind, whatever else it holds', () => {
  const reply = { RestUsed: { 1: {} }, Other: { 2: {} }, Tasks: '', Absents: { 3: { type: 'N' } } };
  expect(recordsOf(reply as object)).toMatchObject([
    { type: 'ABS', absType: 'N' },
    { type: 'REST', Status: 'APR' },
  ]);
});

it.each<[TimeEventRecord, object]>([
  [{ type: 'ABS', canBeJustified: 'N', paid: 'N' }, { class: 'absence-notpaid' }],
  [{ type: 'ABS', Unit: 'U', absType: 'L' }, { businessData: { isFullDay: true, tipo: 'L' } }],
  [
    { type: 'ABS', canBeJustified: 'S', rejected_lines: 'Y', Status: 'APR' },
    { class: 'absence-unjustified rejected', tooltip: 'no' },
  ],
  [
    {
      type: 'ABS',
      canBeJustified: 'S',
      rejected_lines: 'Y',
      Status: 'PEN',
      has_activity_queue: 'Y',
    },
    { class: 'absence-unjustified pending processing', tooltip: 'queued' },
  ],
  [
    { type: 'HOL', absParamId: 3, absParamMsg: 'old' },
    { class: 'transition', description: 'old' },
  ],
  [{ type: 'HOL', residualStatus: 'A' }, { class: 'holiday-residual-nextyear' }],
  [{ type: 'HOL', residualStatus: 'R', ResidualDays: [] }, { class: 'holiday' }],
  [
    { type: 'EXW', Type: 'B' },
    { type: 'BHRS', key: 'EXW7', description: 'bank', noWorkDays: false },
  ],
  [
    { type: 'EXW', Type: 'T', HourEnd: '00:00' },
    { type: 'EXW', endHourF: '00:00', noWorkDays: true },
  ],
  // On the screens about a group of employees, a record can have the type "BHR".
  [
    { type: 'BHR', Type: 'B' },
    { type: 'BHRS', key: 'EXW7', description: 'bank', businessData: { id: 7 } },
  ],
  [
    { type: 'SCH', Status: 'PEN', nrMarcacoes: 4 },
    { key: 'SCH', class: 'schedule', businessData: { NrMarcacoes: 4, DataFim: '20260307' } },
  ],
  [
    { type: 'EXPENSES', Id: 9, Value: '12,5' },
    { key: 'EXPENSES9', businessData: { Amount: '12.5' } },
  ],
  [
    { type: 'EXPTR', DepartureLocal: 'A' },
    { description: 'A - ', shortDescription: 'travel' },
  ],
  [
    { type: 'DISPO', StatusRec: 'N' },
    { class: 'disp-recusado', description: 'roster' },
  ],
])('builds the event of %o', (record, event) => {
  expect(buildEvent({ ...DAYS, ...record }, '1007', TEXTS)).toMatchObject(event);
});

it('puts swapped and residual days before their holiday, so that they take its place', () => {
  const days = { ReplaceDays: '2026-03-05', ResidualDays: ['2026-03-06'] };
  const events = inGrid({ type: 'HOL', Status: 'PEN', residualStatus: 'R', ...days });
  expect(events.map((one) => [one.key, one.date.date(), one.type, one.class])).toEqual([
    ['HOL7', 5, '', ''],
    ['HOL7', 6, 'HOL', 'holiday-residual pending'],
    ['HOL7', 3, 'HOL', 'holiday pending'],
  ]);
});

it('colours a schedule in the grid, and leaves out one without a code', () => {
  const schedule = { type: 'SCH', Color: '#123456' };
  expect(inGrid(schedule)).toEqual([]);
  expect(inGrid({ ...schedule, CodHorDiario: 'D1' })[0].style).toEqual({
    'background-color': '#123456',
  });
});

it.each([
  [creditText({}), '00:00()'],
  [creditText({ CreditRestDL: '23:45', CreditRestE: '00:30' }), '24:15(DL - 23:45 / E - 00:30)'],
  [
    balanceText({ BALANCE_REST_DL: '02:00', BALANCE_REST_B: '00:45' }),
    '02:45(DL - 02:00 / B - 45)',
  ],
  [amountText({ Amount: '12,5', Currency: 'EUR' }), '12,50\u00a0€'],
  [amountText({ Amount: '12,5', Currency: 'Euros' }), '12,5 Euros'],
  [amountText({ Amount: '12,5' }), '12,5'],
])('writes "%s"', (text, expected) => expect(text).toBe(expected));

it.each([
  [{ text: 'Feito' }, true],
  [{ data: { result: 1 } }, true],
  [{ text: 'Não', data: { result: '0' } }, false],
  [{ text: 'Não', status: 0 }, false],
  [{ data: {} }, false],
])('reads the reply %o to an action as done: %s', (record, isDone) => {
  expect(outcomeOf(record).isDone).toBe(isDone);
});

it('sends a comment only with an action whose id is a number', () => {
  expect(['12', 'HOL_X'].map((id) => requestOf({ id, action: 'p.do' }, 'a&b', 7))).toEqual([
    'p.do?pv_ins_comments=a%26b&pn_login_id=7',
    'p.do',
  ]);
});

it('lays a day’s periods out by their start, and those that start together by their kind', () => {
  const at = (hour: string) => ({ DtStart: `2026-03-10T${hour}:00`, DurationDec: '1,5' });
  const resume = { TimeWorked1Detail: [at('14:00'), at('09:00')], Absent2: at('14:00') };
  expect(segmentsOf(resume, (from) => from)).toMatchObject([
    { label: '09:00', type: 2, data: [1.5] },
    { label: '14:00', type: 0, section: 2 },
    { label: '14:00', type: 2, section: 1 },
  ]);
});
