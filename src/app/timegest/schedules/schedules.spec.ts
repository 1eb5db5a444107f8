import type { HttpRequest } from '@angular/common/http';
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import dayjs from 'dayjs';
import { calendarLocale } from '@framework/calendar/state/calendar-locale';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { screenOf } from '@testing/screen-of';
import { type } from '@testing/signed-in';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import formView from '../../../../public/ngSchedules/pt/schedule-form.json';
import shiftView from '../../../../public/ngSchedules/pt/schedule-shift-form.json';
import view from '../../../../public/ngSchedules/pt/schedules.json';
import { ScheduleChange } from './change/schedule-change';
import { ScheduleDetail } from './change/schedule-detail';
import { ScheduleForm } from './change/schedule-form';
import { SchedulesGrid } from './grid/schedules-grid';
import { ShiftForm } from './grid/shift-form';
import { ShiftPlan } from './grid/shift-plan';
import { getEventClasses, commonDailyCode, getEventTooltip } from './schedule-cells';
import { ScheduleScreen } from './schedule-screen';
import { HuxNgSchedulesService } from './schedules-service';
import { SchedulesWeek } from './schedules-week';
import { yearMonths } from './year-layout';

const MORNING = { CdHorDaily: 'M1', DescDaily: 'Manhã', HE1: '08:00', HS1: '12:00' };
const WEEKLY = { CdHor: '40', Desc: 'Semana', Tipo: 'S', HE1: '09:00', HS1: '13:00' };
const SHIFTS = { CdHor: '10', Desc: 'Turnos', Tipo: 'T' };
const NAMES: Record<string, string> = { 1007: 'Beatriz', 1008: 'Rui', 1009: 'Emma', 1010: 'Tiago' };
const WEEK = 'get_schedule_colabs_info';

const queryOf = (request?: HttpRequest<unknown>) =>
  new URLSearchParams(request?.urlWithParams.split('?')[1]);

function people(request: HttpRequest<unknown>) {
  const named = queryOf(request).getAll('parr_cad_nre');
  const InfoSchedule = { 20260311: MORNING, 20260313: { Feriado: 8, Feriado_desc: 'Festa' } };
  const codes = named.length ? named : Object.keys(NAMES);
  return ok({
    Any: Object.fromEntries(codes.map((code) => [code, { Name: NAMES[code], InfoSchedule }])),
  });
}

function start() {
  const views = {
    generalSchedules: view,
    generalSchedulesForm: formView,
    generalSchedulesShiftForm: shiftView,
    FenwaGestaoTempoHorario: {},
  };
  const { server } = setUpViews(views, [screenOf(1280).provider]);
  server
    .on('funcionalidades', ok({ PAY_TG_ASS_SCH_PLANOS_TURNO_ACCESS: 1 }))
    .on('get_chefias_json', ok({ nre: 1007, children: [{ nre: 1008 }] }))
    .on(WEEK, people)
    .on('get_schedules', ok({ Schedule: [WEEKLY, SHIFTS] }))
    .on('get_daily_hours', ok({ Days: { 20260311: MORNING } }))
    .on('get_daily_hours_ac', ok({ SCHEDULE: { CD_HOR_DIARIO: 'M1', DESIG: 'Manhã' } }));
  return { server, last: (part: string) => queryOf(server.requestsTo(part).at(-1)) };
}

const openWeek = async () => (await openScreen(SchedulesWeek, { mode: 'W', by: 'User' })).screen;
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.textContent.trim());
const names = () => texts('[role=rowheader] h3');
const pick = (Cod: string) => ({ Cod, Name: NAMES[Cod], photoUrl: '' });

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 10), toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('days and years', () => {
  it.each([
    [MORNING, 'M1 - Manhã\n08:00 - 12:00', 'event schedule'],
    [
      { ...MORNING, HE2: '13:00', HS2: '17:00', Color: 'red' },
      'M1 - Manhã\n08:00 - 12:00\n13:00 - 17:00',
      'event',
    ],
    [{ CdHorDaily: 'F', DescDaily: 'Folga' }, 'F - Folga', 'event nowork'],
    [{ HE1: '08:00' }, '', 'event'],
  ])('describes and classes a day (%#)', (day, tooltip, classes) => {
    expect([getEventTooltip(day), getEventClasses(day)]).toEqual([tooltip, classes]);
  });

  it('prefills a daily schedule only where the planned days agree', () => {
    const row = { InfoSchedule: { a: MORNING, b: MORNING, c: { CdHorDaily: 'N1' } } };
    expect([commonDailyCode(row, ['a', 'b', 'x']), commonDailyCode(row, ['a', 'c'])]).toEqual([
      'M1',
      '',
    ]);
  });

  it.each([
    [2025, 36, 2],
    [2026, 37, 3],
  ])('lays %i out in %i columns', (year, columns, blanks) => {
    const { months } = yearMonths(dayjs(new Date(year, 0, 31)), 'Y', calendarLocale('pt'));
    expect(new Set(months.map(({ month }) => month.dates.length))).toEqual(new Set([columns]));
    expect(months[0].month.days.indexOf(1)).toBe(blanks);
  });
});

describe('the week', () => {
  it('shows the team with the holidays of the user, and reads no list for a closed drawer', async () => {
    const { server, last } = start();
    await openWeek();
    expect([names(), texts('.freeday b'), texts('schedule-mark small')]).toEqual([
      ['Beatriz', 'Rui'],
      ['13'],
      ['08:00 - 12:00', '08:00 - 12:00'],
    ]);
    expect(String(last(WEEK))).toBe(
      'pv_cd_horario=&pv_tp_horario=&pv_dt_ini=2026-03-09&pv_dt_fim=2026-03-15&pv_param_hor=N&parr_cad_nre=1007&parr_cad_nre=1008',
    );
    expect([server.requestsTo(WEEK).length, server.requestsTo('get_schedules').length]).toEqual([
      1, 0,
    ]);
  });

  it('loads the team and its days in parallel with the views, and shows them after the views', async () => {
    const { server } = start();
    const [screenView, weekView] = [lateReply<object>(), lateReply<object>()];
    server
      .on('FenwaGestaoTempoHorario.json', screenView.reply)
      .on('generalSchedules.json', weekView.reply);
    await openScreen(ScheduleScreen);
    const timesAsked = () =>
      ['Schedules.json', 'get_chefias', WEEK].map((path) => server.requestsTo(path).length);
    expect(timesAsked()).toEqual([1, 1, 0]);

    screenView.answer({ view: {} });
    await settle();
    expect([timesAsked(), names()]).toEqual([[1, 1, 1], []]);
    weekView.answer(view);
    await settle();
    expect([timesAsked(), names()]).toEqual([
      [1, 1, 1],
      ['Beatriz', 'Rui'],
    ]);
  });

  it('reads the days of whoever is picked, and not those of the others again', async () => {
    const { last } = start();
    const screen = await openWeek();
    screen.userControl.setValue(pick('1009'));
    await settle();
    expect([names(), last(WEEK).getAll('parr_cad_nre')]).toEqual([
      ['Beatriz', 'Rui', 'Emma'],
      ['1009'],
    ]);
  });

  it.each([
    ['while it loads', lateReply().reply],
    ['after it could not be read', refused()],
  ])('loses nobody when people are picked %s', async (_, reply) => {
    const { server } = start();
    const screen = await openWeek();
    server.on(WEEK, reply);
    screen.update('add');
    screen.userControl.setValue(pick('1009'));
    await settle();
    server.on(WEEK, people);
    screen.userControl.setValue(pick('1010'));
    await settle();
    expect(names()).toEqual(['Beatriz', 'Rui', 'Emma', 'Tiago']);
  });

  it('keeps who is picked before the team of a new type arrives', async () => {
    const { server } = start();
    const screen = await openWeek();
    const { reply, answer } = lateReply();
    server.on('get_chefias_json', reply);
    screen.typeScheduleControl.setValue(new DomainValue({ value: 'T' }));
    screen.userControl.setValue(pick('1009'));
    answer(ok({ nre: 1007, children: [{ nre: 1008 }] }));
    await settle();
    expect(names()).toEqual(['Beatriz', 'Rui', 'Emma']);
  });

  it('filters one list of people by the typed text, and "add all" adds that whole list', async () => {
    const { server, last } = start();
    const screen = await openWeek();
    document.querySelector<HTMLElement>('#advanced-filters-btn-mb')!.click();
    await settle();
    const found = vi.fn();
    screen.getUsers('EMM').subscribe(found);
    expect([found.mock.calls, server.requestsTo(WEEK).length]).toEqual([[[[pick('1009')]]], 2]);
    screen.addAll();
    await settle();
    expect(names()).toHaveLength(4);

    server.on(WEEK, refused());
    screen.scheduleControl.setValue(WEEKLY);
    await settle();
    expect(screen.canAddAll()).toBe(false);

    server.on(WEEK, ok({}));
    // The same code, but another type.
    screen.scheduleControl.setValue({ ...SHIFTS, CdHor: WEEKLY.CdHor });
    await settle();
    expect(String(last(WEEK))).toMatch(/^pv_cd_horario=40&pv_tp_horario=T&.*=N$/);
    expect([screen.acUsers(), names().length]).toEqual([[], 4]);
  });

  it('requests only the user if there are no rows, and loads the team again for a new type', async () => {
    const { last } = start();
    const screen = await openWeek();
    screen.remove();
    screen.update('add');
    await settle();
    expect([names(), last(WEEK).getAll('parr_cad_nre')]).toEqual([[], ['1007']]);
    screen.typeScheduleControl.setValue(new DomainValue({ value: 'T' }));
    await settle();
    expect([names(), last(WEEK).get('pv_tp_horario')]).toEqual([['Beatriz', 'Rui'], 'T']);
  });

  it.each([
    [WEEK, refused(), ['1007', '1008']],
    [WEEK, ok({ Any: 'nonsense' }), ['1007', '1008']],
    ['get_chefias_json', httpError(0), []],
  ])('says that %s failed, and reads it again (%#)', async (path, reply, keys) => {
    const { server } = start();
    server.on(path, reply);
    await openWeek();
    expect([
      names(),
      texts('[role=rowheader] small'),
      texts('schedules-notice [role=alert]'),
    ]).toEqual([[], keys, ['Não foi possível carregar os horários da semana.']]);
    server
      .on(WEEK, people)
      .on('get_chefias_json', ok({ nre: '1007', children: [{ nre: '1008' }] }));
    document.querySelector<HTMLElement>('schedules-notice button')!.click();
    await settle();
    expect([names(), texts('schedules-notice')]).toEqual([['Beatriz', 'Rui'], ['']]);
    expect(document.activeElement?.getAttribute('role')).toBe('grid');
  });

  it('leaves only the row empty whose data is unreadable', async () => {
    start().server.on(
      WEEK,
      ok({
        Any: {
          1007: null,
          1008: { Name: 'Rui', InfoSchedule: { 20260310: '', 20260311: MORNING } },
        },
      }),
    );
    await openWeek();
    expect([names(), texts('schedule-mark b')]).toEqual([['Rui'], ['M1 - Manhã']]);
  });
});

describe('the change form', () => {
  async function openForm() {
    TestBed.inject(HuxNgSchedulesService).setSelected('1008', '20260312');
    const content = new ScheduleChange('20260312', 'N', 'S', 'M1', 0, 4);
    return (await openScreen(ScheduleForm, { id: 1, mode: 'edit', content })).screen;
  }

  it('sends the change for the selected day, and needs a new schedule after a new type', async () => {
    const { server, last } = start();
    server.on('set_schedule_change', ok('Feito'));
    const screen = await openForm();
    expect(String(last('get_schedules'))).toBe(
      'pv_date=20260311&pv_type=S&pv_search=M1&pv_cod_hor=&pv_cad_nre=1007',
    );
    expect(screen.isFormValid()).toBe(false);

    screen.form().markAsDirty();
    screen.form().patchValue({ tipo: new DomainValue({ value: 'T' }) });
    await settle();
    expect([screen.isFormValid(), last('get_schedules').get('pv_type')]).toEqual([false, 'T']);

    screen.form().patchValue({ horario: WEEKLY });
    await settle();
    expect(texts('schedule-periods .kel-label')).toEqual(['1º período']);
    await screen.submit();
    expect(String(last('set_schedule_change'))).toBe(
      'pv_dt_start=2026-03-12&pv_dt_end=2026-03-12&pv_dt_com=2026-03-11&pv_prem_change=N&pv_tp_to=T&pv_cod_to=40' +
        '&pv_marcacoes=&pv_marcacoes_max=4&pv_dt_ini_original=2026-03-12&pv_cad_nre=1008',
    );
  });

  it.each([
    ['late', lateReply().reply],
    ['lost', httpError(0)],
  ])('offers no schedule of the former type while the new search is %s', async (_, reply) => {
    const { server } = start();
    const screen = await openForm();
    const box = document.querySelector<HTMLInputElement>('#horario')!;
    const offered = async () => (box.focus(), box.click(), await settle(), texts('mat-option'));
    expect(await offered()).toEqual(['40 - Semana', '10 - Turnos']);
    server.on('get_schedules', reply);
    screen.form().patchValue({ tipo: new DomainValue({ value: 'T' }) });
    await settle();
    expect(await offered()).toEqual([]);
  });
});

it.each([
  ['may have been stored', httpError(504), 0, 2],
  ['was refused', refused(), 1, 1],
])('a day whose change %s is shown as it is now', async (_, reply, open, reads) => {
  const { server } = start();
  server.on('set_schedule_change', reply);
  const screen = await openWeek();
  screen.openDetailDialog('1008', '20260311');
  const press = async (text: string) => {
    await settle();
    const buttons = [...document.querySelectorAll<HTMLElement>('button, mat-option')];
    buttons.findLast(({ textContent }) => textContent.includes(text))!.click();
    await settle();
  };
  await press('Alterar horário');
  await type('horario', 'Sem');
  for (const text of ['40 - Semana', 'Confirmar', 'Cancelar']) await press(text);
  await settle();
  expect(server.requestsTo('set_schedule_change')).toHaveLength(1);
  expect(TestBed.inject(MatDialog).openDialogs).toHaveLength(open);
  expect(server.requestsTo(WEEK)).toHaveLength(reads);
});

it.each([
  ['1008', '1008 - Rui', '1008 - Rui'],
  ['1008', '', '1008'],
  ['1009', '1008 - Rui', '1009'],
])('the change of a day of %s, with "%s" selected, is headed "%s"', async (User, name, heading) => {
  start();
  const colleagues = TestBed.inject(KelColaboradorService);
  colleagues.setColaborador('1008');
  colleagues.selectedName.set(name);
  const { screen } = await openScreen(ScheduleDetail, { data: { User, DataIni: '20260311' } });
  screen.changeSchedule();
  await settle();
  expect(texts('.subtitle')).toEqual([heading]);
});

describe('the shift form', () => {
  async function openForm(code: string) {
    const content = new ShiftPlan('20260130', '20260202', code, '0');
    return (await openScreen(ShiftForm, { id: 1, mode: 'edit', content, schedule: SHIFTS })).screen;
  }

  it('sends a prefilled plan untouched, also after a failed search', async () => {
    const { server, last } = start();
    server.on('get_daily_hours_ac', refused()).on('set_planos_turno', ok('Feito'));
    const screen = await openForm('M1');
    expect([screen.getLabel('title'), screen.isFormValid()]).toEqual(['Planear 10 - Turnos', true]);
    await screen.submit();
    expect(String(last('set_planos_turno'))).toBe(
      'pv_dt_start=2026-01-30&pv_dt_end=2026-02-02&pv_cd_hor_diario=M1&pv_dia_turno=0&pv_cd_turno=10',
    );
  });

  it('sets a daily schedule whose code is the number 0', async () => {
    const { server, last } = start();
    server.on('set_planos_turno', ok('Feito'));
    const screen = await openForm('');
    screen.form().patchValue({ horarioDiario: { CD_HOR_DIARIO: 0, DESIG: 'Folga' } });
    await screen.submit();
    expect(String(last('set_planos_turno'))).toContain('pv_cd_hor_diario=0&pv_dia_turno=0');
  });

  it('clears each day of the run once the daily schedule is emptied', async () => {
    const { server } = start();
    server.on('del_planos_turno', ok('Feito'));
    const screen = await openForm('M1');
    screen.form().patchValue({ horarioDiario: '' });
    expect(screen.form().get('tipoDia')?.disabled).toBe(true);
    await screen.submit();
    expect([...(server.requestsTo('del_planos_turno')[0].body as FormData).values()].join()).toBe(
      '2026-01-30,2026-01-31,2026-02-01,2026-02-02,10,10,10,10',
    );
  });
});

it.each<[string, Type<ScheduleForm | ShiftForm>, object]>([
  ['change', ScheduleForm, { content: new ScheduleChange('20260312', 'N', 'S') }],
  ['shift', ShiftForm, { content: new ShiftPlan('20260312', '20260312', 'M1', '0'), schedule: '' }],
])(
  'the %s form keeps to one day, and is held back while an end that was given lies before its start',
  async (_, form, inputs) => {
    start();
    const { screen } = await openScreen(form, { id: 1, mode: 'edit', ...inputs });
    await type('dataInicio', '2026-03-10');
    expect(dayjs(screen.form().get('dataFim')?.value).date()).toBe(10);
    await type('dataInicio', '2026-03-14');
    expect(screen.form().get('dataFim')?.valid).toBe(true);
    await type('dataFim', '2026-03-13');
    expect(screen.form().get('dataFim')?.valid).toBe(false);
    await type('dataFim', '2026-03-14');
    expect(screen.form().get('dataFim')?.valid).toBe(true);
  },
);

describe('the wide grid', () => {
  it('opens with a row for each schedule, and shows one in the year', async () => {
    const { last } = start();
    const { screen } = await openScreen(SchedulesGrid, { mode: 'M', by: 'Schedule' });
    expect([names(), TestBed.inject(KelFabService).menuItems()?.length]).toEqual([
      ['Semana', 'Turnos'],
      1,
    ]);
    screen.showYear();
    await settle();
    expect(screen.items()).toEqual([]);
    screen.scheduleControl.setValue(SHIFTS);
    screen.update('add');
    screen.update('subtract');
    await settle();
    expect(String(last('get_daily_hours?'))).toBe(
      'pv_dt_ini=2026-01-01&pv_dt_fim=2026-12-31&pv_tp_horario=T&pv_cd_horario=10',
    );
    expect([screen.items(), texts('schedules-year .schedule'), screen.canSelect()]).toEqual([
      ['10-T'],
      ['M1'],
      false,
    ]);
  });

  it('renders all rows of a large team only for the picture', async () => {
    const children = Array.from({ length: 99 }, (_, at) => ({ nre: 2000 + at }));
    start().server.on('get_chefias_json', ok({ nre: 1007, children }));
    const { screen } = await openScreen(SchedulesGrid, { mode: 'M', by: 'User' });
    const drawn = async (printing: boolean) => {
      screen.printing.set(printing);
      await settle();
      return texts('[role=rowheader]').length;
    };
    expect([await drawn(false), await drawn(true), await drawn(false)]).toEqual([30, 100, 30]);
  });

  it('saves no file of a failed export, and puts the page back after a failed picture', async () => {
    const { server } = start();
    server.on('getXlsx', httpError(500));
    const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click');
    const { screen } = await openScreen(SchedulesGrid, { mode: 'M', by: 'User' });
    await screen.fabMenu(1);
    expect(server.requestsTo('getXlsx')[0].url).toContain(
      '_info?parr_cad_nre=1007&parr_cad_nre=1008&pv_dt_ini=2026-03-01&pv_dt_fim=2026-03-31&pv_cd_horario=&pv_tp_horario=&pv_show_info=Y',
    );

    // The test environment has no canvas, so no picture can be made.
    const toolbar = TestBed.inject(ToolbarService);
    toolbar.toggleLeftSideNav();
    await screen.fabMenu(0);
    expect(await shownMessage()).toContain('Não foi possível criar a imagem');
    expect([
      document.querySelector('[mayShow]'),
      toolbar.getLeftSideNavToggleVal(),
      saved.mock.calls,
    ]).toEqual([null, true, []]);
  });

  it('exports more people than an address can hold in several workbooks', async () => {
    const { server } = start();
    server.on('getXlsx', new Blob(['PK']));
    const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    const { screen } = await openScreen(SchedulesGrid, { mode: 'M', by: 'User' });
    screen.items.set(Array.from({ length: 500 }, (_, at) => String(100_000 + at)));
    await screen.fabMenu(1);
    const addresses = server.requestsTo('getXlsx').map(({ url }) => url);
    expect(addresses.join().match(/parr_cad_nre=/g)).toHaveLength(500);
    expect(Math.max(...addresses.map(({ length }) => length))).toBeLessThan(8000);
    expect(saved.mock.contexts.map((link) => (link as HTMLAnchorElement).download)).toEqual([
      'Consulta_Eventos_1.xlsx',
      'Consulta_Eventos_2.xlsx',
    ]);
  });
});
