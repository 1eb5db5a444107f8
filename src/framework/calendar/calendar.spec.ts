import {
  Component,
  createEnvironmentInjector,
  EnvironmentInjector,
  signal,
  viewChild,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import dayjs from 'dayjs';
import type { ConfigValues } from '@core/config/config-values';
import { GuidedTour } from '@core/tour/tour-step';
import { screenOf } from '@testing/screen-of';
import { textsIn } from '@testing/show-input';
import { settle, setUpClient } from '@testing/test-client';
import { KelNgCalendar } from './calendar';
import { KelNgCalendarModule } from './calendar-module';
import { KelNgCalendarService } from './calendar-service';
import type { CalendarEventInput } from './state/calendar-event';

@Component({
  imports: [KelNgCalendar],
  template: `
    <kel-ng-calendar
      eventClick="eventClick"
      addClick="addClick"
      extraDetail="extraDetail"
      eventActionsClick="actions"
      [context]="context"
      [filtros]="filters"
      [weekOnly]="weekOnly()"
      [detailTemplate]="ownDetail() ? own : undefined"
      (prevMonthEvent)="heard.push('prev')"
      (nextMonthEvent)="heard.push('next')"
      (setMonthEvent)="heard.push('month')"
      (setYearEvent)="heard.push('year')"
      (yearChangeEvent)="heard.push('day')"
      (viewChangeEvent)="heard.push('view')"
      (dialogClose)="heard.push($event)"
    />
    <ng-template #own let-event="event"
      ><p class="own">Own {{ event.description }}</p></ng-template
    >
  `,
})
class Host {
  readonly calendar = viewChild.required(KelNgCalendar);
  readonly context: Record<string, unknown> = {};
  readonly heard: unknown[] = [];
  readonly weekOnly = signal(false);
  readonly ownDetail = signal(false);
  readonly filters = [
    { ref: 'ABS', name: 'Ausências', class: 'absence' },
    { ref: 'SCH', name: 'Horário', class: 'schedule', checked: false },
  ];
}

/** An event in March 2026, with the description as its key. */
function event(
  description: string,
  [first, last = first]: number[],
  hours = '',
  more = {},
): CalendarEventInput {
  const [date, endDate] = [first, last].map((day) => dayjs(new Date(2026, 2, day)));
  const [startHour, endHour] = hours.split('-');
  return {
    key: description,
    description,
    date,
    endDate,
    startHour,
    endHour,
    type: 'ABS',
    class: 'absence',
    ...more,
  };
}

async function show(
  events: CalendarEventInput[],
  { mode = 'M', width = 1280, weekOnly = false, now = '12:30', values = {} as ConfigValues } = {},
) {
  vi.setSystemTime(new Date(`2026-03-11T${now}`));
  const screen = screenOf(width);
  setUpClient({ mobile: false, calendarClick: true, ...values }, [
    screen.provider,
    KelNgCalendarModule.forRoot(),
  ]);
  const service = TestBed.inject(KelNgCalendarService);
  service.setMode(mode);
  for (const input of events) service.addEvent(input);
  service.refreshCalendarData();
  const fixture = TestBed.createComponent(Host);
  fixture.componentInstance.weekOnly.set(weekOnly);
  await settle();
  return {
    service,
    screen,
    host: fixture.componentInstance,
    calendar: fixture.componentInstance.calendar(),
  };
}

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
const texts = (selector: string) =>
  textsIn(document, selector).map((text) => text.replace(/\s+/g, ' '));
const press = (selector: string) => (find(selector).click(), settle());
const day = (number: number) => `[role=gridcell][aria-label*=", ${number} de março"]`;

afterEach(() => {
  TestBed.inject(MatDialog).closeAll();
  vi.useRealTimers();
  dayjs.locale('pt');
});

describe('the month', () => {
  it('shows what fits, counts the rest, and leaves out the last of several days if it ends at midnight', async () => {
    const crowd = ['A', 'B', 'C', 'D'].map((name) => event(name, [3]));
    await show([
      ...crowd,
      event('Evening', [5], '20:00-00:00'),
      event('Nights', [9, 11], '22:00-00:00'),
    ]);
    expect([3, 5, 10, 11].map((number) => texts(`${day(number)} .event`))).toEqual([
      ['A', 'B', '2 mais'],
      ['Evening'],
      ['Nights'],
      [],
    ]);
  });

  it('keeps a long event on its line, and repeats its text in each row', async () => {
    await show([event('Short', [9, 10]), event('Long', [10, 17]), event('Lunch', [11])]);
    const beginnings = [9, 10, 11, 15, 16, 17].map((number) =>
      texts(`${day(number)} .event:not(.joins-before)`),
    );
    expect(beginnings).toEqual([['Short'], ['Long'], ['Lunch'], [], ['Long'], []]);
    const lines = [10, 11, 12, 16].map(
      (number) => find(`${day(number)} button[aria-label*=Long]`).style.gridRow,
    );
    expect(lines).toEqual(['2', '2', '2', '1']);
  });

  it('tells screen readers what only the icon and the colour show', async () => {
    const kinds = ['absence-unjustified pending', 'holiday-residual', 'holiday'];
    await show(kinds.map((css, index) => event('X', [3 + index], '', { class: css })));
    expect([3, 4, 5].map((number) => find(`${day(number)} button`).ariaLabel)).toEqual([
      'Ausências, X, Por justificar, terça-feira, 03 de março de 2026, Por aprovar',
      'Ausências, X, Do ano anterior, quarta-feira, 04 de março de 2026',
      'Ausências, X, quinta-feira, 05 de março de 2026',
    ]);
  });

  it('shows events after their filter is ticked, even on a day whose list has been open before', async () => {
    const { host } = await show([
      event('Shift', [3], '', { type: 'SCH' }),
      event('A', [3]),
      event('B', [3], '09:00-10:00'),
      event('C', [3]),
    ]);
    await press(`${day(3)} .more`);
    expect(texts('event-list .event')).toEqual(['A', 'C', 'B09:00 - 10:00']);
    TestBed.inject(GuidedTour).send('event-list-close', 'next');
    TestBed.inject(GuidedTour).send('calendar-filter-SCH', 'next');
    await settle();
    expect([texts(`${day(3)} .more`), host.heard]).toEqual([['2 mais'], [undefined]]);
  });

  it('shows its own texts in English', async () => {
    await show(
      ['A', 'B', 'C'].map((name) => event(name, [3], '09:00-10:00', { class: 'absence pending' })),
      { values: { locale: 'en' } },
    );
    expect(texts('h2, .more')).toEqual(['March 2026', '1 more']);
    expect(find('.event-wrp button').ariaLabel).toBe(
      'Ausências, A, Tuesday, 3 March 2026, 09:00 - 10:00, Awaiting approval',
    );
  });
});

it('emits one event for each step, which is `setYearEvent` if the year changes', async () => {
  const { calendar, host, service } = await show([]);
  service.setCalendarDate(dayjs('2026-01-31'));
  const steps: [() => void, string, string][] = [
    [() => calendar.setMonth(1), 'month', '2026-02-28'],
    [() => calendar.previous(), 'prev', '2026-01-28'],
    [() => calendar.previous(), 'year', '2025-12-28'],
    [() => calendar.gotoToday(), 'year', '2026-03-11'],
    [() => calendar.setYear('2026 - 2027'), 'year', '2026-03-11'],
    [() => calendar.showWeek(), 'view', '2026-03-11'],
    [() => calendar.next(), 'next', '2026-03-18'],
    [() => calendar.setDay(0), 'day', '2026-03-15'],
  ];
  for (const [step, output, date] of steps) {
    step();
    expect([
      host.heard.splice(0),
      calendar.getDate(calendar.calendar().date, 'YYYY-MM-DD'),
    ]).toEqual([[output], date]);
  }
});

it('keeps a selection after a reload, and clears it when the period changes', async () => {
  const { service, calendar } = await show([], { values: { mobile: true } });
  await press(day(31));
  await press(day(30));
  service.setMode(service.getMode());
  service.refreshCalendarData();
  await settle();
  expect(texts('[aria-selected=true]')).toEqual(['30', '31']);
  expect(service.getDtsSelectedItems()).toMatchObject([
    [{ day: { number: 30 } }, { day: { number: 31 } }],
  ]);

  calendar.next();
  await settle();
  expect([texts('[aria-selected=true]'), service.getDtsSelectedItems()]).toEqual([[], []]);
});

it('leads by Tab to the events of a day that has only just got the focus', async () => {
  await show([event('Consulta', [3])]);
  find(day(3)).focus();
  find(day(3)).dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', bubbles: true }));
  expect(find(`${day(3)} button`).tabIndex).toBe(0);
});

it('selects no day if the pointer goes down on an event and up beside it', async () => {
  const { service } = await show([event('Consulta', [3])]);
  const pressAndRelease = (pressed: string) => {
    find(pressed).dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
    find(day(3)).dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
    return service.getDtsSelectedItems().length;
  };
  expect([`${day(3)} button`, day(3)].map(pressAndRelease)).toEqual([0, 1]);
});

it('leaves the page where it is when a drag begins', async () => {
  await show([], { values: { calendarDrag: true } });
  const down = { bubbles: true, cancelable: true };
  find(day(3)).dispatchEvent(new PointerEvent('pointerdown', { ...down, pointerType: 'mouse' }));
  const focus = vi.spyOn(find(day(3)), 'focus');
  const browserActs = find(day(3)).dispatchEvent(new MouseEvent('mousedown', down));
  expect([browserActs, focus.mock.calls]).toEqual([false, [[{ preventScroll: true }]]]);
});

it('selects nothing where the organisation has not allowed it', async () => {
  const { service } = await show([], { values: { calendarClick: undefined } });
  await press(day(3));
  expect(service.getDtsSelectedItems()).toEqual([]);
});

it.each(['W', 'Y'])('leaves mode %s for the month when the screen gets narrow', async (mode) => {
  const { screen, host, service } = await show([], { mode });
  screen.resize(900);
  await settle();
  expect([service.getMode(), host.heard]).toEqual(['M', ['view']]);
});

describe('the weeks', () => {
  const events = () => [
    event('Meeting', [11], '09:00-10:00'),
    event('Shift', [11], '09:00-18:00', { type: 'SCH' }),
  ];

  it('has 40 px per hour on a tablet, no gaps for hidden events, and the hours before 08:00 at the bottom', async () => {
    await show(events(), { mode: 'W', now: '06:00', values: { mobile: true } });
    expect(find('.day .event').style).toMatchObject({ top: '40px', height: '40px', width: '100%' });
    expect(find('.currentHour').style.top).toBe('880px');
  });

  it('shows one day on a phone in portrait, and all weekdays in landscape', async () => {
    const { screen } = await show(events(), {
      mode: 'W',
      width: 360,
      weekOnly: true,
      now: '09:00',
      values: { mobile: true },
    });
    expect(texts('.kel-week-selector > span, .select-month')).toEqual(['MAR', '9 Mar - 15 Mar']);
    expect(texts('.week-day')).toEqual(['Seg', 'Ter', 'hoje', 'Qui', 'Sex']);
    expect(find('.event-wrp .event').style.height).toBe('92px');
    await press('.day');
    expect(texts('.event-wrp')).toEqual(['SEM EVENTOS']);

    screen.resize(740);
    await settle();
    expect(texts('.week-days-wrp > :not([hidden])')).toEqual([
      'Hora',
      'Seg',
      'Ter',
      'Qua',
      'Qui',
      'Sex',
    ]);
    expect(find('.current-time').style.top).toBe('52.5px');
    const scrollTo = vi.spyOn(window, 'scrollTo').mockReturnValue();
    window.dispatchEvent(new Event('load'));
    expect(scrollTo).toHaveBeenCalledWith({ top: 34.5, behavior: 'smooth' });
    scrollTo.mockRestore();
  });

  it('names both months of a week that has two', async () => {
    const { service } = await show([], {
      mode: 'W',
      weekOnly: true,
      width: 360,
      values: { mobile: true },
    });
    service.setCalendarDate(dayjs('2026-03-30'));
    await settle();
    expect(texts('.kel-week-selector > span')).toEqual(['30 Mar - 5 Abr']);
  });
});

describe('the year', () => {
  it('shows types that were added after it was built, and opens a month without loading it', async () => {
    const { host } = await show(
      [event('A', [3]), event('B', [3]), event('Shift', [4], '', { type: 'SCH' })],
      { mode: 'Y' },
    );
    expect(find(`${day(3)} i.absence`).dataset['tip']).toBe('Ausências +1');
    await press(`${day(4)} button`);
    expect(texts('event-list .kel-no-data')[0]).toContain('Não há eventos visíveis');
    await press('event-list button');

    await press('.month-row:nth-child(5) .month-name');
    expect([texts('h2'), host.heard]).toEqual([['Maio de 2026'], [undefined]]);
    expect(document.activeElement?.ariaLabel).toContain(' 1 de maio');
  });

  it('shows the icon of a long event once, though a day in the middle shows another event', async () => {
    await show([event('Exam', [4], '', { class: 'task' }), event('Trip', [3, 5])], { mode: 'Y' });
    const begins = [3, 4, 5].map((number) =>
      find(`${day(number)} .tile`).matches('.absence:not(.joins-before)'),
    );
    expect([begins, find(`${day(4)} .tile`).matches('.task')]).toEqual([
      [true, false, false],
      true,
    ]);
  });

  it('colours a day by the event that shows, and not by one that ended at its midnight', async () => {
    const night = event('Night', [2, 3], '22:00-00:00');
    await show([night, event('Pending', [3], '23:00-23:30', { class: 'pending' })], { mode: 'Y' });
    expect(find(`${day(3)} i.pending`)).not.toBeNull();
  });

  it('keeps the progress bar in a month that is opened while the year is loading', async () => {
    const { service } = await show([], { mode: 'Y' });
    service.activateLoader();
    await press('.month-name');
    expect(find('.view:has(calendar-month) mat-progress-bar')).not.toBeNull();
  });

  it.each([
    [3, 0, ['', '', '']],
    [4, 0, ['', '', '+']],
    [3, 1, ['', '']],
  ])('in its old layout draws %i shown and %i hidden events as %j', async (shown, hidden, dots) => {
    const events = Array.from({ length: shown + hidden }, (_, index) =>
      event(`E${index}`, [18], '', index < shown ? {} : { type: 'SCH' }),
    );
    await show(events, { mode: 'Y', values: { calendarOldVersion: true } });
    expect(texts(`${day(18)} .event`)).toEqual(dots);
  });
});

describe("an event's detail", () => {
  const opener = `${day(3)} button`;

  it("shows the host's rows and runs its actions", async () => {
    const { host } = await show([event('Consulta', [3], '09:00-10:00')]);
    const action = { id: 'DEL', label: 'Anular', exe: vi.fn() };
    host.context['extraDetail'] = () => [[{ label: 'Regra', value: 'TS1', unseen: 'x' }]];
    host.context['actions'] = async () => [action];
    await press(opener);
    expect(texts('event-detail :is(h2, .content span, .extra-data)')).toEqual([
      'Consulta - ABS',
      'terça-feira, 03 de março de 2026',
      '09:00 - 10:00',
      'Regra TS1',
    ]);
    await press('[data-tour-step=event-detail-menu]');
    await press('[data-tour-step=event-detail-menu-DEL]');
    expect(action.exe).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ thisDay: '20260303' }),
      action,
    );
  });

  it("opens even if the host can't load its details, and shows the host's own template", async () => {
    const { host } = await show([event('Consulta', [3])]);
    host.ownDetail.set(true);
    host.context['extraDetail'] = () => Promise.reject(new Error('offline'));
    host.context['actions'] = () => [
      { id: 'A', label: '' },
      { id: 'B', label: 'B' },
    ];
    await settle();
    await press(opener);
    expect(texts('event-detail :is(p, button, mat-progress-bar)')).toEqual([
      'close',
      'Own Consulta',
    ]);
  });

  it('stays closed when the host handles the click, and days can still be selected', async () => {
    const { host } = await show([event('Consulta', [3])]);
    Object.assign(host.context, { eventClick: () => undefined, addClick: vi.fn() });
    await press(opener);
    await press(day(4));
    expect(find('event-detail')).toBeNull();
    expect(host.context['addClick']).toHaveBeenCalledExactlyOnceWith([
      Array(2).fill({ day: expect.objectContaining({ number: 4 }) }),
    ]);
  });

  it('closes the list under it if it has a result, which the host gets once', async () => {
    const { host } = await show(['A', 'B', 'C'].map((name) => event(name, [3])));
    const { openDialogs } = TestBed.inject(MatDialog);
    await press(`${day(3)} .more`);
    for (const [result, left] of [
      [undefined, 1],
      ['saved', 0],
    ]) {
      await press('event-list mat-dialog-content button');
      openDialogs[1].close(result);
      await settle();
      expect(openDialogs.length).toBe(left);
    }
    expect(host.heard).toEqual(['saved']);
  });
});

it("can't be set up again in a child injector", async () => {
  await show([]);
  expect(() =>
    createEnvironmentInjector([KelNgCalendarModule.forRoot()], TestBed.inject(EnvironmentInjector)),
  ).toThrow('KelNgCalendarModule is already loaded. Import it in the AppModule only');
});
