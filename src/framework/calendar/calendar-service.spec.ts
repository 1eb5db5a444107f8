import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import type { ConfigValues } from '@core/config/config-values';
import { setUpClient } from '@testing/test-client';
import { KelNgCalendarModule } from './calendar-module';
import { KelNgCalendarService } from './calendar-service';
import type { CalendarEventInput } from './state/calendar-event';
import { KelNgCalendarConfig } from './state/calendar-options';
import type { CalendarDayCell } from './state/day-cells';
import { KelNgCalendarEventService } from './state/event-store';

function calendarAt(now: string, mode = 'M', values: ConfigValues = {}) {
  vi.setSystemTime(new Date(now));
  const { config } = setUpClient({ mobile: false, ...values }, [KelNgCalendarModule.forRoot()]);
  const service = TestBed.inject(KelNgCalendarService);
  const state = service.getCalendar();
  service.setMode(mode);
  service.refreshCalendarData();

  /** `days` is "03-09" or "03-09 03-13" in the year of `now`, `hours` is "09:00-11:00". */
  const add = (key: string, days: string, hours = '', more: Partial<CalendarEventInput> = {}) => {
    const [date, endDate = date] = days.split(' ').map((day) => dayjs(`${now.slice(0, 4)}-${day}`));
    const [startHour, endHour] = hours.split('-');
    service.addEvent({ key, date, endDate, startHour, endHour, ...more });
  };
  const cell = (day: string) => {
    service.refreshCalendarData();
    const cells = mode === 'W' ? state.week : state.days;
    return cells.find(({ date }) => date.format('MM-DD') === day)!;
  };
  const range = () =>
    [state.startDate, state.endDate].map((date) => date.format('MM-DD')).join(' ');
  return { service, state, config, add, cell, range };
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  dayjs.locale('pt');
});

describe.each(['Europe/Lisbon', 'Atlantic/Azores', 'Pacific/Auckland'])('days in %s', (zone) => {
  beforeEach(() => {
    vi.stubEnv('TZ', zone);
    expect(Intl.DateTimeFormat().resolvedOptions().timeZone).toBe(zone);
  });

  it.each([
    ['2026-07-01T00:30', 'M', 'pt', '06-29 08-02'],
    ['2026-06-30T23:30', 'M', 'pt', '06-01 07-05'],
    ['2026-03-11T12:00', 'M', 'en', '03-01 04-04'],
    ['2026-05-11T12:00', 'M', 'en', '04-26 06-06'],
    ['2021-02-15T12:00', 'M', 'pt', '02-01 02-28'],
    ['2026-03-29T01:30', 'W', 'pt', '03-23 03-29'],
    ['2026-10-25T00:30', 'W', 'en', '10-25 10-31'],
  ])(
    '%s, %s in %s: range and grid are %s, and today is the local day',
    (now, mode, locale, days) => {
      const { state, range } = calendarAt(now, mode, { locale });
      const cells = mode === 'M' ? state.days : state.week;
      expect(range()).toBe(days);
      expect([cells[0], cells.at(-1)!].map(({ date }) => date.format('MM-DD')).join(' ')).toBe(
        days,
      );
      expect(state.endDate.toISOString()).toContain('T23:59:59.999Z');
      expect(cells.filter(({ isToday }) => isToday).map(({ key }) => key)).toEqual([
        now.slice(0, 10).replaceAll('-', ''),
      ]);
    },
  );

  it.each([
    ['2026-03-11T12:00', ['03-28', '03-29', '03-30']],
    ['2026-10-11T12:00', ['10-24', '10-25', '10-26']],
  ])('an event keeps each of its days across a change of the clock (%s)', (now, days) => {
    const { add, cell } = calendarAt(now);
    add('A', `${days[0]} ${days[2]}`);
    const copies = days.map((day) => cell(day).events[0]);
    expect(copies.map(({ thisDayDate }) => thisDayDate.format('MM-DD'))).toEqual(days);
    expect(copies).toMatchObject([
      { nDays: 3, dayIndex: 0, remainingDays: 3, isFirstDay: true, isMiddleDay: false },
      { dayIndex: 1, remainingDays: 2, isMiddleDay: true },
      { dayIndex: 2, remainingDays: 1, isLastDay: true },
    ]);
  });
});

const keysOf = ({ events }: CalendarDayCell) => events.map(({ key }) => key);

describe('the stored events', () => {
  it('are one for each key and day: the first added stays, also among endless ones', () => {
    const { add, cell, service } = calendarAt('2026-03-11T12:00');
    add('A', '03-10', '', { class: 'replaced' });
    add('A', '03-09', '', { class: 'endless', endDate: dayjs('9999-12-31') });
    add('A', '07-07', '', { class: 'late' });
    const classes = (...days: string[]) =>
      days.map((day) => cell(day).events.map((event) => event.class));
    expect(classes('03-08', '03-09', '03-10', '03-11')).toEqual([
      [],
      ['endless'],
      ['replaced'],
      ['endless'],
    ]);
    service.setCalendarDate(dayjs('2026-07-01'));
    expect(classes('07-07')).toEqual([['endless']]);
    expect(TestBed.inject(KelNgCalendarEventService).events.days.size).toBeLessThan(100);
  });

  it('leave out a record with unreadable or reversed dates, and no other', () => {
    const { add, cell } = calendarAt('2026-03-11T12:00');
    add('reversed', '03-10 03-09');
    add('unreadable', '03-10', '', { endDate: dayjs(NaN) });
    add('open', '03-10', '', { endDate: undefined });
    add('good', '03-10', 'x-y');
    expect(cell('03-10').events).toMatchObject([{ key: 'good', isFullDay: true }]);
  });

  it('can be replaced under the same key', () => {
    const { add, cell } = calendarAt('2026-03-11T12:00');
    add('A', '03-10');
    const [event] = cell('03-10').events;
    TestBed.inject(KelNgCalendarEventService).update(event, {
      key: 'A',
      date: event.date,
      endDate: event.date,
      description: 'new',
    });
    expect(cell('03-10').events).toMatchObject([{ description: 'new' }]);
  });
});

it('marks rest days and holidays once both lists are there, with one event however often it rebuilds', () => {
  const { service, add, cell } = calendarAt('2026-04-11T12:00');
  add('A', '04-03', '09:00-10:00');
  service.setNoWorkDays([
    { DAY_DATE: '2026/04/03', FERIADO: 8, FERIADO_DESC: 'Sexta-feira Santa' },
    { DAY_DATE: '2026/04/04', REST_DAY_NORMAL: 'N' },
  ]);
  expect(cell('04-03').isFreeDay).toBe(false);

  service.setWorkDays([{ DAY_DATE: '2026-04-25', FERIADO_DESC: 'Liberdade' }]);
  expect(cell('04-04')).toMatchObject({ isNoWork: true, isFreeDay: false });
  expect(cell('04-25').events).toMatchObject([{ description: 'Liberdade', type: 'FREE' }]);
  expect(keysOf(cell('04-03'))).toEqual(['FREE20260403', 'A']);
});

it('keeps a band on its line of the month, into the next row too', () => {
  const { add, cell, service } = calendarAt('2026-03-11T12:00');
  service.setNoTypes(true);
  add('first', '03-09 03-10');
  add('second', '03-10 03-16');
  add('single', '03-12');
  const lines = ['03-10', '03-11', '03-12', '03-15', '03-16'].map((day) =>
    cell(day).events.map(({ key, monthSort }) => `${key} ${monthSort}`),
  );
  expect(lines).toEqual([
    ['first 1', 'second 2'],
    ['second 2'],
    ['second 2', 'single 3'],
    ['second 2'],
    ['second 2'],
  ]);
});

it('gives a hidden band no line of the month until it is shown', () => {
  const { add, cell, service } = calendarAt('2026-03-11T12:00');
  service.setNoTypes(true);
  service.addEventTypeAttrs('SCH', '', '', '', false);
  add('shifts', '03-09 03-13', '', { type: 'SCH' });
  add('band', '03-10 03-12');
  const lineOf = (day: string) => cell(day).events.find(({ key }) => key === 'band')?.monthSort;
  expect([lineOf('03-10'), lineOf('03-12')]).toEqual([1, 1]);
  service.changeVisibleEvents('SCH');
  expect([lineOf('03-10'), lineOf('03-12')]).toEqual([2, 2]);
});

describe('the week', () => {
  it.each([
    ['08:30-10:00', '03-10', [[20, 60]]],
    ['20:00-00:00', '03-10', [[480, 160]]],
    ['22:00-02:00', '03-10', [[560, 160]]],
    ['22:00-09:00', '03-10', [[560, 400]]],
    ['05:00-07:00', '03-10', [[840, 80]]],
    ['06:00-14:00', '03-10', [[0, 240]]],
    ['07:50-07:55', '03-10', [[936, 24]]],
    [
      '22:00-06:00',
      '03-10 03-12',
      [
        [560, 80],
        [0, 960],
        [640, 240],
      ],
    ],
    ['08:00-08:00', '03-10', [[0, 24]]],
    [
      '08:00-08:00',
      '03-10 03-11',
      [
        [0, 640],
        [640, 320],
      ],
    ],
    [
      '09:00-10:00',
      '03-10 03-11',
      [
        [40, 40],
        [40, 40],
      ],
    ],
  ])('places %s on %s at top and height %j', (hours, days, boxes) => {
    const { add, cell } = calendarAt('2026-03-11T12:00', 'W');
    add('A', days, hours);
    const events = ['03-10', '03-11', '03-12'].flatMap((day) => cell(day).events);
    expect(events.map((event) => [event.weekViewTop, event.weekViewHeight])).toEqual(boxes);
  });

  it('has the phone scale in the app', () => {
    const { add, cell, state } = calendarAt('2026-03-11T12:00', 'W', { mobile: true });
    add('A', '03-10', '08:30-10:00');
    expect(cell('03-10').events).toMatchObject([{ weekViewTop: 17, weekViewHeight: 52 }]);
    expect(state.earliestEvent.weekViewTop).toBe(17);
  });

  it.each([
    ['09:00-11:00 09:00-10:00 10:00-12:00', '50 0px, 50 50%, 100 5px'],
    ['09:00-12:00 10:00-13:00 11:00-14:00 14:00-15:00', '100 0px, 100 5px, 100 10px, 100 0px'],
    ['09:00-10:00 09:06-10:00 09:12-10:00 09:18-10:00', '25 0px, 25 25%, 25 50%, 25 75%'],
  ])('gives %s the widths and offsets %s', (hours, expected) => {
    const { add, cell } = calendarAt('2026-03-11T12:00', 'W');
    for (const span of hours.split(' ')) add(span, '03-10', span);
    const boxes = cell('03-10').events.map(
      (event) => `${parseInt(event.weekWidth)} ${event.getLeft()}`,
    );
    expect(boxes.join(', ')).toBe(expected);
  });
});

it.each([
  [{}, [36, 37], 37],
  [{ calendarOldVersion: true }, [42, 42], 35],
])('cuts and pads the months of 2024 with %j', (values, septemberAndDecember, january) => {
  const { yearMonths } = calendarAt('2024-03-15T12:00', 'Y', values).state;
  const days = [8, 11].map((month) => yearMonths[month].filter((cell) => 'date' in cell).length);
  expect([days, yearMonths[0].length]).toEqual([septemberAndDecember, january]);
});

it.each([
  ['08 04 03 05', '3-5 8-8'],
  ['03@09:00 02@10:00 02@14:00', '2@10:00-2@14:00 3@09:00-3@09:00'],
  ['10@08:00 10@07:00 11@23:00 11@00:00', '10@07:00-10@08:00 11@23:00-11@00:00'],
  ['28 29 30', '28-30'],
])('cuts the selection %s into %s', (picked, ranges) => {
  const { service, cell } = calendarAt('2026-03-11T12:00');
  const items = picked
    .split(' ')
    .map((item) => ({ day: cell(`03-${item.slice(0, 2)}`), hour: item.slice(3) }));
  const written = service
    .getDtsSelectedItems(items)
    .map((range) =>
      range.map(({ day, hour }) => (hour ? `${day.number}@${hour}` : day.number)).join('-'),
    );
  expect(written.join(' ')).toBe(ranges);
});

it('follows a language chosen elsewhere, and keeps its date and mode', () => {
  const { service, state, config, range } = calendarAt('2026-03-11T12:00', 'W');
  service.setCalendarDate(dayjs('2026-05-06'));
  expect([state.monthName, service.getWeekDaysList()[5], range()]).toEqual([
    'Maio',
    'Sáb',
    '05-04 05-10',
  ]);
  expect(service.getMomentWeekDaysLetter().join('')).toBe('DSTQQSS');

  config.setConfigValue('locale', 'en');
  TestBed.tick();
  expect([state.monthName, state.week[0].name, range()]).toEqual(['May', 'Sun', '05-03 05-09']);
  expect(service.getCalendarOptionsVal('monthEventLimitLabel')).toBe('more');
});

it("empties another mode's grid until a rebuild, and takes a default mode at the next init", () => {
  const { service, state } = calendarAt('2026-03-11T12:00');
  service.setMode('M');
  expect(state.days).toHaveLength(42);
  service.setMode('W');
  expect(state.week).toEqual([]);

  service.setCalendarOptions({ defaultMode: 'Y' });
  expect(service.getMode()).toBe('W');
  service.init();
  expect(state.yearMonths).toHaveLength(12);
});

it('offers the years around the shown one and this one', () => {
  const { service } = calendarAt('2024-03-15T12:00');
  const ends = () => [service.setYearsList()[0], service.getYearsList().at(-1)];
  service.setCalendarDate(dayjs('2019-06-01'));
  expect(ends()).toEqual([2029, 2014]);

  onTestFinished(() => KelNgCalendarConfig.setStartMonth(0));
  KelNgCalendarConfig.setStartMonth(8);
  expect(ends()).toEqual(['2029 - 2030', '2014 - 2015']);
});

it("serves a host's own layout: placeholders, day classes and the questions about neighbours", () => {
  const { service, add, cell } = calendarAt('2026-03-11T12:00');
  add('A', '03-09 03-10', '09:00-11:00');
  add('B', '03-10', '09:04-10:00');
  service.addDayClass('marked', dayjs('2026-03-10'));
  const { events, classDay, date } = cell('03-10');
  const [a, b] = events;
  expect(classDay).toBe('marked');
  expect([a, b].map((event) => service.getPreviousDayEvent(event, 1)?.thisDay)).toEqual([
    '20260309',
    undefined,
  ]);
  expect([1, 2].map((slot) => service.checkPreviousDayIndex(slot, a, 1))).toEqual([true, false]);
  expect([service.checkOverlap(a, b), service.checkOverlap(b, a)]).toEqual([true, false]);
  expect([40, 46].map((top) => service.countSameHourEvents(events, top))).toEqual([2, 1]);
  expect(service.createFakeEvent(2, 1, { date, endDate: date })).toMatchObject({
    type: 'fake',
    monthSort: 3,
    thisDay: '20260310',
  });
});

it.each([
  ['goes on to the new day', undefined, '2026-04-01'],
  ['goes on to it from another day of its month', '2026-04-30', '2026-04-01'],
  ['stays where its user has gone', '2026-05-06', '2026-05-06'],
])('a calendar that was left open overnight %s', (_, gone, expected) => {
  const { service } = calendarAt('2026-03-31T18:00');
  if (gone) service.setCalendarDate(dayjs(gone));
  vi.setSystemTime(new Date('2026-04-01T09:00'));
  service.followToday();
  expect(service.calendarVar.date.format('YYYY-MM-DD')).toBe(expected);
});
