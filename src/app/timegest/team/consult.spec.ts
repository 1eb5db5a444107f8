import type { HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import dayjs from 'dayjs';
import { firstValueFrom, of, toArray } from 'rxjs';
import { KelFabService } from '@framework/frame/fab/fab-service';
import {
  httpError,
  ok,
  refused,
  settle,
  shownMessage,
  type FakeServer,
} from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import view from '../../framework/hux-ng-events/viewconfig/pt/hux-ng-events.viewconfig.json';
import { injectBulkAction } from './bulk-action';
import type { EventsConsultType } from './consult-records';
import { HuxNgEventsService } from './consult-service';
import { ConsultWeek } from './consult-week';

const node = (nre: number, ...children: object[]) => ({ nre, name: `Nome ${nre}`, children });
const TREE = node(900, node(1001, node(1007), node(1003, node(1004))), node(1002));
const holiday = { DtStart: '2026/03/10', DtEnd: '2026/03/17' };
const week = (Holidays: unknown = { 71: holiday }) =>
  ok({ Events: { 1001: { Name: 'Um' }, 1003: { Name: 'Três', photoUrl: '3.png', Holidays } } });
const query = (request?: HttpRequest<unknown>) => request?.urlWithParams.split('?')[1];

const setUp = () => answerWell(setUpViews({ FenwaHuxNgEvents: view }).server);

function answerWell(server: FakeServer) {
  const values = ['HOL', 'EXW', 'ABS'].map((value) => ({
    value,
    enabled: value === 'EXW' ? 'N' : 'S',
  }));
  return server
    .on('PAY_TG_PUBLIC_CONSULT_EVENTS', ok({ values }))
    .on('HUX_FENWA_EVENTS', ok({ valor: 'EXPENSESDISPOHOL' }))
    .on('get_chef_public_consult', ok(TREE))
    .on('.get_public_consult', week())
    .on('get_plan_dispon_consult', week());
}

async function open(inputs: Record<string, unknown> = {}) {
  const { fixture, screen } = await openScreen(ConsultWeek, inputs);
  const page: HTMLElement = fixture.nativeElement;
  return { screen, page, marks: () => page.querySelectorAll('consult-cell .event').length };
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11, 12) }));
afterEach(() => void vi.useRealTimers());

describe('HuxNgEventsService', () => {
  it.each<[string, EventsConsultType, unknown, string[]]>([
    ['1007', 'F', TREE, ['1001', '1003']],
    ['1007', 'T', TREE, ['1003']],
    ['1007', 'T', node(1007, node(1003), node(1007)), ['1007', '1003']],
    ['1001', 'F', node(1001, node(1003, node(1004))), ['1001', '1003']],
    ['1007', 'F', node(900), []],
    ['1007', 'F', '', []],
  ])('finds the team of %s for "%s" (%#)', async (employee, type, tree, team) => {
    setUp().on('get_chef_public_consult', ok(tree));
    const service = TestBed.inject(HuxNgEventsService);
    expect(await firstValueFrom(service.getTeam(employee, type))).toEqual(team);
  });

  it.each<[EventsConsultType, string]>([
    ['F', 'HOL ABS FER'],
    ['GE', 'EXPENSES DISPO HOL FER'],
    ['E', 'FER DISPP DISPC DISPA DISPE DISPN SCH ABS EXW HOL'],
  ])('has for "%s" the codes %s', async (type, codes) => {
    setUp();
    const service = TestBed.inject(HuxNgEventsService);
    service.setType(type);
    await service.init();
    expect(service.getEvents().join(' ')).toBe(codes);
  });

  it('gives no list after a refused search, and no file after a refused export', async () => {
    const server = setUp()
      .on('get_tesq_estruturas', refused())
      .on('sheet', new Blob(['x']));
    const service = TestBed.inject(HuxNgEventsService);
    expect(await firstValueFrom(service.getEstruturas('1007', '').pipe(toArray()))).toEqual([]);
    expect((await firstValueFrom(service.doExportExcel('sheet')))?.name).toBe('Consulta_Eventos');
    expect(server.requestsTo('sheet')[0].headers.get('Content-Type')).toBe('application/json');
    server.on('sheet', refused());
    expect(await firstValueFrom(service.doExportExcel('sheet'))).toBeUndefined();
  });

  it('asks for many people in parts, all of which must come', async () => {
    const people = Array.from({ length: 850 }, (_, at) => String(10_000 + at));
    const server = setUp().on('.get_public_consult', ({ urlWithParams }) => {
      const asked = new URL(urlWithParams).searchParams.getAll('parr_cad_nre');
      return ok({ Events: Object.fromEntries(asked.map((one) => [one, { Name: one }])) });
    });
    const read = () =>
      firstValueFrom(
        TestBed.inject(HuxNgEventsService).getPublicEvents('a', 'b', people).pipe(toArray()),
      );
    expect((await read()).map(Object.keys)).toEqual([people]);
    const lengths = server.requests.map(({ urlWithParams }) => urlWithParams.length);
    expect(Math.max(...lengths)).toBeLessThan(7000);
    server.on('parr_cad_nre=10849', refused());
    expect(await read()).toEqual([]);
  });

  it('runs a bulk action on every part of a large team, and tells what became of each', async () => {
    const server = setUp();
    const people = Array.from({ length: 700 }, (_, at) => String(10_000 + at));
    const { send } = TestBed.runInInjectionContext(injectBulkAction);
    const told = async (employee: number, reply: unknown) => {
      server.on('x_json.do', ({ urlWithParams }) =>
        urlWithParams.includes(`=${employee}&`) ? reply : ok('Tratados: 4'),
      );
      await send({ id: '1', label: 'Aprovar', action: 'x_json.do' }, people, [dayjs(), dayjs()]);
      return shownMessage();
    };
    expect(await told(10_000, refused('Nada por aprovar'))).toMatch(
      /^Tratados: 4\nTratados: 4\nPara \d+ de 700 pessoas: Nada por aprovar$/,
    );
    expect(await told(10_699, httpError(500))).toMatch(/erro 500.*\nFeito para \d+ de 700/);
  });

  it('builds the months of a leap year from its last day', () => {
    setUp();
    const service = TestBed.inject(HuxNgEventsService);
    service.makeMonths(dayjs(new Date(2028, 11, 31)));
    const { shortMonth, dates } = service.getMonths()[1];
    expect([shortMonth, dates[0], dates.at(-1)]).toEqual(['FEV', '20280201', '20280229']);
  });
});

describe('the week of a consult', () => {
  // The filters are in a `@defer` block, so the component must be compiled first.
  beforeEach(() => TestBed.configureTestingModule({ imports: [ConsultWeek] }).compileComponents());

  it('loads the team once, and ignores a late reply for a week that was left', async () => {
    const server = setUp();
    const { screen, page, marks } = await open();
    expect(server.requestsTo('.get_public_consult').map(query)).toEqual([
      'parr_cad_nre=1001&parr_cad_nre=1003&pv_dt_ini=2026-03-09&pv_dt_fim=2026-03-15&pv_events=HOLABSFER&pv_idx=ID',
    ]);
    screen.toggleType('HOL');
    await settle();
    expect(marks()).toBe(0);

    const late = lateReply();
    server.on('pv_dt_ini=2026-03-02', late.reply);
    // The search gives a name but no photo. While a week loads, the grid keeps the earlier photo.
    screen.acUsers.set([{ CAD_NRE_EMPLOYEE: '1003', CAD_NRE_EMPLOYEE_NOME_COMP: 'Três' }]);
    screen.update('subtract');
    await settle();
    expect(page.textContent).toContain('Três');
    expect(page.querySelector('[style*="3.png"]')).not.toBeNull();
    screen.update('add');
    screen.update('add');
    await settle();
    late.answer(week(''));
    await settle();
    expect(marks()).toBe(2);
  });

  it.each([
    ['.get_public_consult', httpError(0)],
    ['.get_public_consult', ok()],
    ['.get_public_consult', ok({ Events: 'ORA-01403' })],
    ['.get_public_consult', ok({ Events: {}, Error: 'ORA-01403' })],
    ['get_chef_public_consult', refused()],
    ['PAY_TG_PUBLIC_CONSULT_EVENTS', httpError(500)],
  ])('says so when %s fails, and goes on when asked (%#)', async (call, failure) => {
    const server = setUp().on(call, failure);
    const { page, marks } = await open();
    expect(page.querySelector('[role=alert]')?.textContent).toContain('Não foi possível carregar');
    expect(page.querySelector('[role=rowheader], .kel-no-data, mat-progress-bar')).toBeNull();

    answerWell(server);
    page.querySelector<HTMLElement>('[role=alert] button')?.click();
    await settle();
    expect(page.querySelector('[role=alert]')).toBeNull();
    expect(marks()).toBe(6);
  });

  it('marks the new day in a week that was left open', async () => {
    setUp();
    const { page } = await open();
    vi.setSystemTime(new Date(2026, 2, 12, 8));
    document.dispatchEvent(new Event('visibilitychange'));
    await settle();
    expect(page.querySelector('.today')?.ariaLabel).toContain('12 de março');
  });

  it('adds a person once, and never asks for everybody', async () => {
    const server = setUp();
    const { screen, page } = await open();
    for (const employee of ['1003', '1004', '1005', '1004']) screen.add(employee);
    await settle();
    expect([...screen.dayMaps().keys()]).toEqual(['1001', '1003', '1004', '1005']);

    screen.remove();
    screen.update('add');
    await settle();
    expect(query(server.requests.at(-1))).toMatch(/^parr_cad_nre=1007&pv_dt_ini/);
    expect(page.querySelector('.kel-no-data')).not.toBeNull();
  });

  it('keeps all rows when "add all" adds the employees whom a search has found', async () => {
    setUp();
    const { screen } = await open();
    const found = ['01003', '1005'];
    screen.acUsers.set(
      found.map((CAD_NRE_EMPLOYEE) => ({ CAD_NRE_EMPLOYEE, CAD_NRE_EMPLOYEE_NOME_COMP: '' })),
    );
    screen.addAll();
    expect(screen.rows()).toEqual(['1001', '1003', '1005']);
  });

  it('opens the chosen month, also from a week that ends on the 31st', async () => {
    setUp();
    vi.setSystemTime(new Date(2026, 4, 27));
    const { screen } = await open();
    screen.setMonth(5);
    expect(screen.week().days).toEqual([22, 23, 24, 25, 26, 27, 28]);
  });

  it.each([
    [ok('Feito'), 'Feito'],
    [refused('Período fechado'), 'Período fechado'],
    ['', 'possível confirmar se ficou registado'],
  ])('runs a confirmed bulk action on all rows, and tells its end (%#)', async (reply, told) => {
    const action = { id: '1', label: 'Aprovar $&', action: 'x_json.do?pv_a=1' };
    const server = setUp()
      .on('get_all_events_actions', ok({ Actions: action }))
      .on('x_json.do', reply);
    const { screen } = await open({ type: 'GE' });
    expect(query(server.requestsTo('get_all_events_actions')[0])).toMatch(
      /=FER&PARR_CAD_NRE=1001&PARR_CAD_NRE=1003&pv_date_start=20260309&PV_DATE_END=20260315$/,
    );
    const fab = TestBed.inject(KelFabService);
    expect(fab.isFabMenuTriggerVisible()).toBe(true);

    fab.menuAction(fab.getMenuItems()?.[0].elem);
    await settle();
    expect(document.querySelector('kel-confirm-dialog')?.textContent).toContain('«Aprovar $&»');
    TestBed.inject(MatDialog).getDialogById('doActionEvent')?.close({ status: 1 });
    await settle();
    expect(await shownMessage()).toContain(told);
    expect(server.requestsTo('x_json.do').map(query)).toEqual([
      'pv_a=1&parr_cad_nre=1001&parr_cad_nre=1003&pv_dt_ini=20260309&pv_dt_fim=20260315',
    ]);
    expect(server.requestsTo('.get_public_consult')).toHaveLength(2);
    screen.remove(0);
    expect(fab.isFabMenuTriggerVisible()).toBe(false);
  });

  it('leads to somebody far down the list, once they are picked', async () => {
    const team = Array.from({ length: 40 }, (_, at) => node(2000 + at));
    setUp().on('get_chef_public_consult', ok(node(1007, ...team)));
    const { screen, page } = await open();
    const box = page.appendChild(document.createElement('input'));
    const focused = () => document.activeElement?.ariaLabel;
    box.focus();
    screen.add('2038');
    await settle();
    expect(focused()).toContain('2038');
  });

  it('adds all where the organisation hides the search for one person', async () => {
    const users = { visible: false };
    const { server } = setUpViews({ FenwaHuxNgEvents: { view: { ...view.view, users } } });
    answerWell(server).on(
      'get_hol_all_employees',
      ok({ EMPLOYEES: [{ CAD_NRE_EMPLOYEE: '1005' }] }),
    );
    const { screen } = await open();
    screen.toggleFiltersDrawer();
    await settle();
    expect(screen.canAddAll()).toBe(true);
  });

  it('hands selected people and days to the add dialog, and a strip to the events dialog', async () => {
    const server = setUp().on('get_chef_public_consult', ok(node(1007, node(1003))));
    const openAddDialog = vi.fn(() => ({ afterClosed: () => of(undefined) }));
    const openEventsDialog = vi.fn(() => ({ afterClosed: () => of(true) }));
    const inputs = { type: 'T', selection: true, openAddDialog, openEventsDialog };
    const { screen, page } = await open(inputs);
    const dates = ['20260310', '20260311', '20260312'];
    screen.onSelectEnd(['1007', '1003'].flatMap((user) => dates.map((date) => ({ user, date }))));
    expect(openAddDialog).toHaveBeenCalledWith('20260310', '20260312', screen, 'T');
    expect(TestBed.inject(HuxNgEventsService).getTeamMembersSel()).toMatchObject([
      { CAD_NRE_EMPLOYEE: '1007' },
      { CAD_NRE_EMPLOYEE: '1003', CAD_NRE_EMPLOYEE_NOME_COMP: 'Três' },
    ]);

    page.querySelector<HTMLElement>('button.strip')?.click();
    await settle();
    const records = [expect.objectContaining({ ...holiday, type: 'HOL' })];
    expect(openEventsDialog).toHaveBeenCalledWith(records, '20260310', '1003', screen);
    expect(openAddDialog).toHaveBeenCalledOnce();
    expect(server.requestsTo('get_plan_dispon_consult')).toHaveLength(2);
  });
});
