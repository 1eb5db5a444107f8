import type { HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ReadFailure } from '@core/http/read-failure';
import { GuidedTour } from '@core/tour/tour-step';
import { UserSession } from '@core/user-session';
import { CALENDAR_PROVIDERS } from '@framework/calendar/calendar-module';
import { KelNgCalendarService } from '@framework/calendar/calendar-service';
import { KelNgUtilService } from '@framework/files/util-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { screenOf } from '@testing/screen-of';
import { type } from '@testing/signed-in';
import {
  httpError,
  ok,
  refused,
  settle,
  shownMessage,
  type FakeServer,
} from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { TimegestEventsService } from '../events/events-service';
import { RequestCalls } from '../requests/frame/request-calls';
import { TimeRequestsModule } from '../requests/time-requests-module';
import absence from '../shared/calendario/components/absences/view-configs/pt/addAusenciaViewConfig.json';
import holidayChange from '../shared/calendario/components/holidays/view-configs/pt/holiday-change.viewconfig.json';
import { Timegest } from '../timegest';
import shipped from '../viewconfigs/pt/calendarioViewConfig.json';
import qualification from '../viewconfigs/pt/qualificacao-chart.viewconfig.json';
import attendance from '../web/assiduity/assiduidade/view-configs/pt/assiduidadeViewConfig.json';
import { Calendario } from './calendario';

const ON_THE_10TH = { DtStart: '2026/03/10', DtEnd: '2026/03/10', Status: 'APR' };
const task = (Description: string) => ok({ Tasks: { 1: { ID: 1, ...ON_THE_10TH, Description } } });
const days = (RemainingDays: number) => ok({ Holidays: { RemainingDays } });

let server: FakeServer;

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const texts = (selector: string) => all(selector).map((one) => one.textContent.trim());
const events = () => texts('[role=gridcell] button').join();
const figures = () => texts('kel-ng-ui-cardresume .value');
const dialogs = () => TestBed.inject(MatDialog).openDialogs.length;
const query = (request?: HttpRequest<unknown>) => request?.urlWithParams.split('?')[1];

async function press(text: string, among = 'button') {
  await waitFor(() => {
    const named = (one: HTMLElement) => (one.ariaLabel ?? '') + one.textContent;
    all(among)
      .filter((one) => named(one).includes(text))
      .at(-1)!
      .click();
  });
  await settle();
  await settle();
}

async function choose(action: string) {
  await press('more_vert');
  await press(action, '[role=menuitem]');
}

function offer(ID: string) {
  server.on(
    'get_events_actions',
    ok({ Actions: { ID, Label: 'Fazer', Action: 'p.do?a=5%&b=%3D' } }),
  );
}

// The code of the events' actions is loaded on demand. Load it here, so that no test waits for it.
beforeAll(
  () =>
    Promise.all([import('../events/event-actions'), import('../markings/markings-edit-dialog')]),
  60_000,
);
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 12), toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const views = {
    FenwaGestaoTempo_calendario: shipped,
    FenwaGestaoTempo: {},
    FenwaGestaoTempo_addAusencia: absence,
    FenwaGestaoTempo_assiduidade: attendance,
    FenwaGestaoTempoHolidayChange: holidayChange,
    FenwaGestaoTempoQualificacaoChart: qualification,
  };
  const providers = [
    TimegestEventsService,
    CALENDAR_PROVIDERS,
    TimeRequestsModule,
    screenOf(1280).provider,
  ];
  ({ server } = setUpViews(views, providers, {
    mobile: false,
    calendarClick: true,
  }));
  server
    .on('HUX_FENWA_EVENTS', ok({ valor: 'TSKHOLIHT' }))
    .on('get_events_list', task('Inventário'))
    .on('WORK_DAYS', ok({}))
    .on('get_calendar_resume', days(13))
    .on('get_rest_resume', ok({}))
    .on('get_saldo_bhrs', ok({}))
    .on('get_colab_info', ok({ ColabInfo: { IS_COLAB: 'true' } }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('loading', () => {
  it('asks once for everything, and only the events wait for the parameter', async () => {
    const parameter = lateReply();
    server.on('HUX_FENWA_EVENTS', parameter.reply);
    await openScreen(Calendario);
    expect(server.requestsTo('pv_cad_nre=1007')).toHaveLength(6);
    expect(query(server.requestsTo('get_saldo_bhrs')[0])).toContain('pv_data=2026-03-11');

    parameter.answer(ok({ valor: 'TSKXYZ' }));
    await settle();
    expect(server.requestsTo('get_events_list').map(query)).toEqual([
      'pv_cad_nre=1007&pv_dt_ini=20260223&pv_dt_fim=20260405&pv_events=TSKXYZ&pv_idx=ID&pv_version=2',
    ]);
    expect(events()).toContain('Inventário');
    expect(figures()).toEqual(['13', '0', '00:00/00:00']);
  });

  it('shows the new day and its events after it was left open overnight', async () => {
    await openScreen(Calendario);
    const today = () => document.querySelector('[aria-current=date]')?.ariaLabel;
    expect(today()).toContain('11 de março');
    vi.setSystemTime(new Date(2026, 2, 12, 8));
    server.on('get_events_list', task('Aprovada de noite'));
    document.dispatchEvent(new Event('visibilitychange'));
    await settle();
    expect([today(), events()]).toEqual([
      expect.stringContaining('12 de março'),
      expect.stringContaining('Aprovada de noite'),
    ]);
  });

  it('selects no day of the new month by a click that was for the old one', async () => {
    await openScreen(Calendario);
    vi.setSystemTime(new Date(2026, 3, 1, 8));
    const day = document.querySelector('[role=gridcell]')!;
    day.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    day.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }));
    const calendar = TestBed.inject(KelNgCalendarService);
    expect([calendar.getCalendar().monthName, calendar.getDtsSelectedItems()]).toEqual([
      'Abril',
      [],
    ]);
  });

  it('opens in the organisation’s mode, and later in the one that its user has chosen', async () => {
    TestBed.inject(ConfigService).setConfigValue('calendarDefaultMode', 'Y');
    const { fixture } = await openScreen(Calendario);
    const calendar = TestBed.inject(KelNgCalendarService);
    expect([calendar.getMode(), calendar.getStartDate().month()]).toEqual(['Y', 0]);
    calendar.setMode('W');
    fixture.destroy();
    await openScreen(Calendario);
    expect(calendar.getMode()).toBe('W');
    TestBed.inject(UserSession).passTo(8);
    expect(calendar.getMode()).toBe('Y');
  });

  it('never shows one person’s events or figures under another’s name', async () => {
    await openScreen(Calendario);
    const [lateEvents, lateDays] = [lateReply(), lateReply()];
    server.on('get_events_list', lateEvents.reply).on('get_calendar_resume', lateDays.reply);
    TestBed.inject(KelColaboradorService).setColaborador('1002');
    await settle();
    expect([events(), ...figures()]).toEqual(['', '–', '–', '–']);

    server.on('get_events_list', task('Obras')).on('get_calendar_resume', days(3));
    TestBed.inject(KelColaboradorService).setColaborador('1003');
    await settle();
    lateEvents.answer(task('Outro'));
    lateDays.answer(days(22));
    await settle();
    expect(events()).toContain('Obras');
    expect(figures()[0]).toBe('3');
  });

  it('opens once "try again" has loaded its view', async () => {
    server.on('FenwaGestaoTempo_calendario.json', httpError(503));
    await openScreen(Calendario);
    expect(texts('load-state [role=alert]')).toHaveLength(1);
    server.on('FenwaGestaoTempo_calendario.json', shipped);
    await press('Tentar de novo');
    expect(events()).toContain('Inventário');
  });

  it.each([
    ['HUX_FENWA_EVENTS', ok({ valor: 'TSK' }), 3],
    ['get_events_list', task('Inventário'), 3],
    ['GET_NO_WORK_DAYS', ok({}), 3],
    ['get_calendar_resume', days(13), 0],
    ['get_saldo_bhrs', ok({}), 3],
    ['get_colab_info', ok({ ColabInfo: {} }), 3],
  ])('says so when %s fails, and reads again', async (call, good, cards) => {
    server.on(call, refused());
    await openScreen(Calendario);
    expect(texts('.unread [role=alert]')).toHaveLength(1);
    expect(figures()).toHaveLength(cards);
    if (call === 'get_saldo_bhrs') expect(figures()[2]).toBe('–');

    server.on(call, good);
    await press('Tentar de novo');
    expect(texts('.unread')).toEqual([]);
    expect(events()).toContain('Inventário');
    expect(figures()).toEqual(['13', '0', '00:00/00:00']);
  });

  it('opens the requests for days selected during the load, once the month is there', async () => {
    const late = lateReply();
    server.on('get_events_list', late.reply);
    const opened: boolean[] = [];
    TestBed.inject(ToolbarService)
      .getFabMenuObs()
      .subscribe((open) => opened.push(open));
    await openScreen(Calendario);
    all('[role=gridcell]')[16].click();
    await settle();
    expect(opened).toEqual([]);
    late.answer(task('Inventário'));
    await settle();
    expect(opened).toEqual([true]);
  });

  it('shows a guided tour a holiday to swap, until the tour ends', async () => {
    const { inProgress } = TestBed.inject(GuidedTour);
    inProgress.set(true);
    await openScreen(Calendario);
    await press('Férias(Ficticias)');
    await press('more_vert');
    expect(texts('[role=menuitem]')).toEqual(['Substituir Férias']);

    inProgress.set(false);
    await settle();
    await settle();
    expect([dialogs(), events().includes('Ficticias')]).toEqual([0, false]);
  });
});

describe('actions', () => {
  it.each([
    [ok({ data: { result: '1' } }), 'Submetido com sucesso', 0, 2],
    [ok({ text: 'Mês fechado', data: { result: '0' } }), 'Mês fechado', 1, 2],
    [ok({}), 'Ocorreu um erro', 1, 2],
    [refused('Sem direito'), 'Sem direito', 1, 1],
    [httpError(0), 'pode ter chegado', 1, 2],
  ])('answered %o, says "%s", and shows what came of them', async (reply, message, open, reads) => {
    offer('TSK_DEL');
    server.on('p.do', reply);
    await openScreen(Calendario);
    await press('Inventário');
    await choose('Fazer');
    await press('Confirmar');
    expect(await shownMessage()).toContain(message);
    expect(server.requestsTo('p.do').map(query)).toEqual(['a=5%25&b=%3D']);
    expect(dialogs()).toBe(open);
    TestBed.inject(MatDialog).closeAll();
    await waitFor(() => dialogs() === 0);
    await settle();
    expect(server.requestsTo('get_events_list')).toHaveLength(reads);
  });

  it('cannot start an action again while it is under way', async () => {
    offer('TSK_DEL');
    server.on('p.do', lateReply().reply);
    await openScreen(Calendario);
    await press('Inventário');
    await choose('Fazer');
    await press('Confirmar');
    await choose('Fazer');
    expect([dialogs(), all('event-detail mat-progress-bar').length]).toEqual([1, 1]);
  });

  it.each([
    ['TSK_EDIT_MARS', 'get_marks', refused('Sem marcações'), 2],
    ['TSK_EDIT_MARS', 'get_marks', refused('ORA-1', -1), 1],
    ['TSK_EDIT_MARS', 'get_marks', httpError(0), 1],
    ['TSK_SHOW_QUAL', 'get_resume_by_periods', refused(), 2],
    ['TSK_SHOW_QUAL', 'get_resume_by_periods', httpError(0), 1],
  ])('for %s, with %s answered %j, shows %i dialogs', async (id, call, reply, count) => {
    offer(id);
    server.on(call, reply);
    await openScreen(Calendario);
    await press('Inventário');
    await choose('Fazer');
    await waitFor(() => expect(all('event-detail mat-progress-bar')).toEqual([]));
    await settle();
    expect(query(server.requestsTo(call)[0])).toBe('pv_cad_nre=1007&pv_date=20260310');
    await waitFor(() => expect(dialogs()).toBe(count));
  });

  it('asks for exempt hours as extra work, and leaves them under their own filter', async () => {
    offer('EXW_DOC');
    server
      .on('get_events_list', ok({ ExtraWork: { 8: { ID: 8, Type: 'I', ...ON_THE_10TH } } }))
      .on('get_rest_by_extrawork', ok({ Rest: { CodRegra: 'TS1' } }));
    await openScreen(Calendario);
    const opened = async () => {
      await press('Isenção de horário', '[role=gridcell] button');
      const shown = texts('event-detail .extra-data, event-detail [aria-haspopup]').join();
      await press('close');
      return shown;
    };
    expect(await opened()).toBe('');
    expect(query(server.requestsTo('get_events_actions')[0])).toContain('pv_id=8&pv_event=EXW');
    expect(await opened()).toMatch(/^Regra\s*TS1,Folga Adquirida\s*00:00\(\)$/);
  });

  it.each<[id: string, call: string, fillIn: () => Promise<void>]>([
    ['ABS_EDIT_MARS', 'set_marks_sub', () => press('Adicionar')],
    [
      'ABS_JUST',
      'set_absent_json',
      async () => (await type('codigo', 'Doe'), press('Doença', 'mat-option')),
    ],
    ['HOL_REPLACE', 'new_change_holidays', () => type('diaSubstituicao0', '2026-03-12')],
  ])('%s is about the employee whose events show, and no later request is', async (...action) => {
    const [id, call, fillIn] = action;
    offer(id);
    server
      .on('get_marks', ok({}))
      .on('ENTRADA_SAIDA', ok({ values: { value: 'E', meaning: 'Entrada' } }))
      .on('get_absent_types', ok({ value: 'N', meaning: 'Normal' }))
      .on('get_absent_codes', ok({ ABSENTS_CODES: { ID: '40', MEANING: 'Doença' } }))
      .on('get_absents_to', ok({}))
      .on(call, ok({ text: 'Feito' }));
    await openScreen(Timegest);
    const record = { ...ON_THE_10TH, type: id.slice(0, 3), ID: '5', Description: 'Falta' };
    const context = { getLabel: String, viewConfig: shipped, nameOf: () => 'Ana Modelo' };
    TestBed.inject(TimegestEventsService).openEventsDialog([record], '20260310', 1002, context);
    await choose('Fazer');
    await waitFor(() => expect(texts('colleague-name')).toEqual(['1002 - Ana Modelo']));
    await fillIn();
    await press('Confirmar');
    await waitFor(() => expect(server.requestsTo(call)).toHaveLength(1));
    const named = server.requests.flatMap(({ urlWithParams, body }) =>
      [...new URL(urlWithParams).searchParams, ...(body instanceof FormData ? body : [])]
        .filter(([name]) => /_cad_nre/.test(name))
        .map(([, employee]) => employee),
    );
    expect(new Set(named)).toEqual(new Set(['1002']));
    await waitFor(() => expect(dialogs()).toBe(0));
    expect(TestBed.inject(RequestCalls).employee()).toBe('1007');
  });

  it('closes a day’s list and its detail, and tells the opener once', async () => {
    offer('TSK_DEL');
    server.on('p.do', ok({ text: 'Feito' }));
    await openScreen(Timegest);
    const records = ['Um', 'Dois'].map((ID) => ({
      type: 'TSK',
      ID,
      Description: ID,
      ...ON_THE_10TH,
    }));
    const context = { getLabel: String, viewConfig: shipped };
    const results: unknown[] = [];
    TestBed.inject(TimegestEventsService)
      .openEventsDialog(records, '20260310', 1002, context)
      .afterClosed()
      .subscribe((result) => results.push(result));
    await press('Dois');
    await choose('Fazer');
    await press('Confirmar');
    expect(query(server.requestsTo('get_events_actions')[0])).toContain('pv_cad_nre=1002');
    expect([dialogs(), results]).toEqual([0, [{ status: 1, observacoes: '' }]]);
  });
});

describe('the readers for approvals and dialogs', () => {
  const ABSENTS = { Absents: { 9: { ID: 9, canBeJustified: 'N' }, 10: { ID: 10 } } };

  it.each<[(service: TimegestEventsService) => Promise<unknown>, object, unknown, unknown]>([
    [(service) => service.getAbsencePrtByKey(10), ABSENTS, { ID: 10 }, undefined],
    [(service) => firstValueFrom(service.getAbsencePrtByDates('', '')), ABSENTS, [{ ID: 10 }], []],
    [
      (service) => service.getMarcacoesWFPrtByKey(9),
      { MARKS_WFM: [{ HR: 1 }, { HR: 2 }] },
      [{ HR: 1 }, { HR: 2 }],
      [],
    ],
    [(service) => service.getEscalaHoraria(9), { ESCALA_HOR: { OBS: 1 } }, [{ OBS: 1 }], []],
    [(service) => service.getRestUnused(1), { RestUnused: { ID: 1 } }, [{ ID: 1 }], []],
    [
      (service) => service.getHolAbsBetweenDates(1, '', ''),
      { records: { ID: 1 } },
      [{ ID: 1 }],
      [],
    ],
  ])('%s tell "nothing" from a failure', async (read, record, found, nothing) => {
    const answered = (reply: object) => {
      server.on('_json.', reply);
      return read(TestBed.inject(TimegestEventsService));
    };
    expect(await answered(ok(record))).toEqual(found);
    expect(await answered(refused())).toEqual(nothing);
    await expect(answered(httpError(500))).rejects.toBeInstanceOf(ReadFailure);
  });
});

it('saves the forecast map only when it has arrived', async () => {
  const saved = vi.spyOn(KelNgUtilService, 'downloadFile').mockImplementation(() => {});
  for (const reply of [httpError(500), new Blob(['%PDF'])]) {
    server.on('disponibilidade/getMapPrevision/5', reply);
    await TestBed.inject(TimegestEventsService).getMapaPrev(5);
  }
  expect(saved.mock.calls).toMatchObject([[{ name: 'Mapa_Previsão.pdf' }]]);
});
