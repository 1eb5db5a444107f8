import type { ServerRow } from '@core/http/read-reply';
import { consultCells } from './consult-cells';
import { plansAvailability, type EventsConsultType } from './consult-records';
import { placeEvents } from './day-events';
import { EmployeeDay, type ConsultView } from './employee-day';

const DAYS = ['20260309', '20260310', '20260311', '20260312'];
const CODES = ['HOL', 'ABS', 'EXW', 'EXPTR', 'DISPO', 'DISPC', 'SCH', 'FER'];

/** A record from the day `first` to the day `last` of March 2026. */
const record = (first: number, last = first, more: ServerRow = {}) => ({
  DtStart: `2026/03/${String(first).padStart(2, '0')}`,
  DtEnd: `2026/03/${String(last).padStart(2, '0')}`,
  ...more,
});
const monday = (more?: ServerRow) => record(9, 9, more);

function draw(groups: ServerRow, type: EventsConsultType = 'F', off = ['SCH'], mode = 'W') {
  const codes = CODES.filter((code) => code !== (plansAvailability(type) ? 'DISPO' : 'DISPC'));
  const switchedOn = new Set(codes.filter((code) => !off.includes(code)));
  const view: ConsultView = { type, mode, codes, switchedOn, label: (key) => key };
  const events = placeEvents(groups, { codes, period: [DAYS[0], DAYS[3]] });
  return { cells: consultCells(events, DAYS, view), first: new EmployeeDay(events, DAYS[0], view) };
}

describe('the public consult', () => {
  it.each([
    ['each of its days', record(9, 11, { HourEnd: '12:00' }), 'xxx-'],
    ['not the day that it ends on at midnight', record(9, 11, { HourEnd: '00:00' }), 'xx--'],
    ['its only day, though it ends at midnight', record(10, 10, { HourEnd: '00:00' }), '-x--'],
    ['the days shown of an endless one', { DtStart: '1990/01/01', DtEnd: '9999/12/31' }, 'xxxx'],
    ['no day that was swapped', record(9, 11, { ReplaceDays: '2026-03-10' }), 'x-x-'],
    ['nothing when it ends before it starts', record(11, 9), '----'],
    ['nothing when its dates are none', { DtStart: 'ontem', DtEnd: '2026/03/10' }, '----'],
    ['nothing when it is no record', 'ORA-01403', '----'],
  ])('marks of a record %s', (_, holiday, marked) => {
    const { cells } = draw({ Holidays: { 71: holiday }, Absents: '', Schedule: null });
    expect(cells.map(({ marker }) => (marker ? 'x' : '-')).join('')).toBe(marked);
  });

  it('shows the absence on a day with several events, and joins only the days of one record', () => {
    const { cells } = draw({
      Holidays: [record(9, 11, { Status: 'PEN' }), record(12, 12, { Status: 'PEN' })],
      Absents: [monday(), monday()],
    });
    expect(cells.map(({ marker }) => marker)).toMatchObject([
      { classes: ['contains', 'holiday', 'absence'], look: 'absence', more: true },
      { look: 'holiday pending', pending: true, joinsBefore: false, joinsAfter: true },
      { more: false, joinsBefore: true, joinsAfter: false },
      { joinsBefore: false },
    ]);
    expect(cells[0].tip).toBe('Absents\n2026/03/09 - 2026/03/09\nmultipleEvents');
    expect(cells[1].spoken).toBe('Holidays, 2026/03/09 - 2026/03/11, labelPending');
  });

  it('marks a day off even if schedules are switched off, and shows a trip on it', () => {
    const Schedule = {
      20260309: { Feriado: '8', Feriado_desc: 'Entrudo' },
      20260310: { HE1: '9' },
    };
    const groups = { Schedule, ExpTravels: [monday()], ExtraWork: [record(10)] };
    expect(draw(groups).cells).toMatchObject([
      { nowork: true, marker: { look: 'extra-work-travel' }, tip: 'ExpTravels' },
      { nowork: false, marker: { classes: ['contains'], look: '' } },
      { nowork: false },
      { nowork: false },
    ]);
    expect(draw(groups, 'F', [], 'Y').first.getEventTooltip()).toMatch(/^Entrudo\n/);
    expect(draw(groups, 'F', ['EXPTR', 'EXW']).cells.some(({ marker }) => marker)).toBe(false);
    const [overtime] = draw({ Schedule, ExtraWork: [monday()] }).cells;
    expect(overtime).toMatchObject({ nowork: true, marker: { look: '' }, tip: 'ExtraWork' });
  });
});

describe('the strips of the other consults', () => {
  const settled = { canBeJustified: 'N' };
  const waiting = monday({ canBeJustified: 'S', Status: 'PEN' });
  const residual = { residualStatus: 'R', ResidualDays: ['2026-03-09'], Status: 'PEN' };

  it.each<[EventsConsultType, ServerRow, string]>([
    ['GE', { Absents: [waiting] }, 'absence-unjustified-pending'],
    ['T', { Absents: [waiting] }, 'absence-unjustified'],
    ['GE', { Absents: [monday(settled), monday({ canBeJustified: 'S' })] }, 'absence-unjustified'],
    ['GE', { Absents: [monday({ ...settled, paid: 'R' })] }, 'absence-paid'],
    ['GE', { Absents: [monday({ ...settled, paid: 'N' })] }, 'absence-notpaid'],
    ['GE', { Absents: [monday(settled)] }, 'absence'],
    ['GE', { Holidays: [monday(residual)] }, 'holiday-residual-pending'],
    ['GE', { Holidays: [monday({ residualStatus: 'R' })] }, 'holiday'],
    ['GE', { Holidays: [monday({ residualStatus: 'A' })] }, 'holiday-residual-nextyear'],
    ['GE', { Dispon: [monday({ StatusRec: 'C' })] }, 'disp-criado'],
    ['E', { DisponC: [monday()] }, 'disp-criado'],
    ['T', { Dispon: [monday({ StatusRec: 'C' })] }, 'disp-criado'],
    ['GE', { Schedule: { 20260309: { HE1: '09:00' } } }, ''],
  ])('in "%s" paint %j as "%s"', (type, groups, painted) => {
    const classes = draw(groups, type).cells[0].strips.map((strip) => strip.classes);
    expect(classes.join('')).toBe(painted && `contains ${painted}`);
  });

  it.each<[EventsConsultType, string, string[]]>([
    ['GE', 'ABS', ['ABS', 'ABS']],
    ['GE', 'HOL', ['ABS', 'ABS', 'DISPO']],
    ['T', 'HOL', []],
    ['T', 'DISPC', ['DISPO']],
  ])('in "%s" open for %s the records %j', (type, pressed, types) => {
    const groups = {
      Absents: [monday({ type: 'N' }), monday()],
      Dispon: [monday({ StatusRec: 'C' })],
      Schedule: { 20260309: {} },
    };
    const { first } = draw(groups, type);
    expect(first.recordsBehind(pressed).map((one) => one.type)).toEqual(types);
    expect(first.recordsBehind('ABS')[0]).toMatchObject({ type: 'ABS', absType: 'N' });
    expect(first.getStripTooltip('ABS')).toBe('Absents\n+1');
  });
});
