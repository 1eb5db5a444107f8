import { TestBed } from '@angular/core/testing';
import type { TooltipItem } from 'chart.js';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { type } from '@testing/signed-in';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { LatestMarkings } from '../markings/latest-markings';
import shipped from '../web/assiduity/assiduidade/view-configs/pt/assiduidadeViewConfig.json';
import { perDayChart } from './attendance-chart-configs';
import { figuresOf, getHourFormat } from './attendance-figures';
import { AttendanceScreen } from './attendance-screen';
import { AttendanceService } from './attendance-service';

const DAY = {
  MarkDate: '2026/03/09',
  PrevistDec: '8',
  TimeWorkedDec: '7,33',
  AcumulatedDec: '-0,67',
};

const view = { view: { ...shipped.view, noData: { label: 'Sem dados' } } };

const start = () => setUpViews({ FenwaGestaoTempo_assiduidade: view }, [AttendanceService]).server;
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((one) => one.textContent.trim());
const search = () => document.querySelector<HTMLButtonElement>('button[type=submit]')!;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12), toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('the figures', () => {
  it.each([
    [undefined, '00:00'],
    [2.5, '02:30'],
    [-0.25, '-00:15'],
    [7.999, '08:00'],
    [120, '120:00'],
  ])('%s hours read %s', (hours, text) => expect(getHourFormat(hours)).toBe(text));

  it('agree in totals and tooltips, and count what is no number as 0', () => {
    const figures = figuresOf({ 1: DAY, 2: DAY, 3: DAY, 4: { TimeWorkedDec: 'n/d' } });
    const { planned, worked, balance } = figures.totals;
    expect([planned, worked, balance].map(getHourFormat)).toEqual(['24:00', '22:00', '-02:00']);

    const names = { planned: 'P', worked: 'R', accumulated: 'A' };
    const { data, options } = perDayChart(figures, names, { colour: String, language: 'pt' });
    const label = options?.plugins?.tooltip?.callbacks?.label as (item: unknown) => string;
    expect(
      data.datasets.map((dataset) =>
        label({ dataset, raw: dataset.data[0] } as TooltipItem<'bar'>),
      ),
    ).toEqual(['P : 08:00', 'R : 07:20', 'A : -00:40']);
  });
});

describe('the attendance screen', () => {
  it.each([
    ['a day', ok({ Resume: { 1: DAY } }), ['08:00h', '07:20h', '-00:40h'], /^$/],
    ['no summary', ok({}), ['00:00h', '00:00h', '00:00h'], /Sem dados/],
    ['a refusal', refused(), ['00:00h', '00:00h', '00:00h'], /Sem dados/],
    ['no connection', httpError(0), [], /Não foi possível carregar/],
    ['nonsense', ok({ Resume: 'x' }), [], /Não foi possível carregar/],
  ])('after %s', async (_, reply, totals, line) => {
    start().on('get_resumos', reply);
    await openScreen(AttendanceScreen);
    expect(texts('.sums b')).toEqual(totals);
    expect(texts('.kel-state, .kel-no-data').join()).toMatch(line);
    expect(search().disabled).toBe(false);
  });

  it.each([
    ['dataFim', '2026-03-11'],
    ['dataFim', '2026-03-04'],
    ['dataInicio', '2026-03-11'],
    ['dataInicio', ''],
  ])('does not search with %s "%s"', async (field, day) => {
    start().on('get_resumos', ok({}));
    await openScreen(AttendanceScreen);
    await type(field, day);
    expect(search().disabled).toBe(true);
  });

  it('offers the new day when it was left open overnight', async () => {
    start().on('get_resumos', ok({}));
    await openScreen(AttendanceScreen);
    vi.setSystemTime(new Date(2026, 2, 11, 8));
    document.dispatchEvent(new Event('visibilitychange'));
    await settle();
    expect(document.querySelector('#dataFim')?.getAttribute('max')).toContain('2026-03-11');
  });

  it("shows the chosen colleague's figures, also when the user's own come later", async () => {
    const own = lateReply();
    const server = start()
      .on('get_resumos', ok({ Resume: { 1: DAY } }))
      .on('json?pv_cad_nre=1007&pv_dt_end=20260310&pv_dt_start=20260305', own.reply);
    await openScreen(AttendanceScreen);
    TestBed.inject(KelColaboradorService).setColaborador(1008);
    await settle();
    own.answer(ok({}));
    await settle();
    expect(server.requestsTo('get_resumos')).toHaveLength(2);
    expect(texts('.sums b')[0]).toBe('08:00h');
  });
});

describe('the latest markings', () => {
  it('are grouped by day, the latest first, without those that have no hour', async () => {
    const Marks = {
      20260309: { Data: '2026/03/09', Hour: '08:02', Type: 'E' },
      20260310: [{ Data: '2026/03/10', Hour: '17:00', Type: '?' }, { Type: 'E' }],
    };
    start().on('get_last_marks?pv_cad_nre=1007&pv_nr_dias=5&pv_nr_pag=1', ok({ Marks }));
    await openScreen(LatestMarkings);
    expect(texts('h2, li')).toEqual([
      'ter, 10 março 2026',
      '17:00 Saída',
      'seg, 09 março 2026',
      '08:02 Entrada',
    ]);
  });

  it('are read again when the user comes back to them', async () => {
    const day = (Hour: string) => ok({ Marks: [{ Data: '2026/03/10', Hour, Type: 'E' }] });
    const server = start().on('get_last_marks', day('08:02'));
    await openScreen(LatestMarkings);
    for (const reply of [day('13:00'), refused('Em baixo', -1)]) {
      server.on('get_last_marks', reply);
      document.dispatchEvent(new Event('visibilitychange'));
      await settle();
      expect(texts('li')).toEqual(['13:00 Entrada']);
    }
  });

  it('show an error, and not an empty list, when they could not be loaded', async () => {
    start().on('get_last_marks', refused('ORA-1', -1));
    await openScreen(LatestMarkings);
    expect(texts('[role=alert] p')[0]).toContain('Não foi possível carregar as marcações');
  });
});

describe('the service', () => {
  const about = 'pv_cad_nre=1007&pv_date=20260310';

  it.each<[string, (service: AttendanceService) => Promise<unknown>, unknown]>([
    [
      'flexiveis_json?pv_cad_nre=1007&pv_dt_end=20260310&pv_dt_start=20260310&pv_type=G',
      (s) => s.getResumosbyDay('', '2026-03-10'),
      1,
    ],
    [`SCH_json.get_schedule_info?${about}`, (s) => s.getScheduleInfo(1007, new Date()), 2],
    [`QUAL_LOG_JSON?${about}`, (s) => s.getLogQualificacao(1007, '20260310'), 3],
    [`get_resume_by_periods?${about}`, (s) => s.getDayResume(1007, '2026/03/10'), 4],
    [
      `get_schedules?${about}&pv_type=T&pv_search=`,
      (s) => s.getSchedules(1007, new Date(), 'T'),
      5,
    ],
    ['colab?pv_cad_nre=1007&pv_date=10-03-2026', (s) => s.getHorarioColab(1007, '10-03-2026'), 5],
    ['flexibilidade?pv_search=', (s) => s.getRegrasFlex(), [{ CD_FLEX: 6 }]],
    [
      'set_schedule_change?pv_a=1&pv_cad_nre=1007',
      (s) => s.setTrocaHorario({ toParams: () => ({ pv_a: '1' }) }).then(({ status }) => status),
      1,
    ],
    [
      'status?pv_id=9&pv_status=T',
      (s) => s.setChangeStatusQual(9, 'T'),
      { status: 1, text: 'Sim' },
    ],
  ])('asks %s', async (address, ask, expected) => {
    const record = { records: 1, InfoSchedule: 2, QualLog: 3, DayResume: 4, Schedule: 5 };
    start().on(address, ok({ ...record, REGRAS_FLEX: { CD_FLEX: 6 }, text: 'Sim' }));
    expect(await ask(TestBed.inject(AttendanceService))).toEqual(expected);
  });

  it('gathers the days that have markings, and goes on without one that fails', async () => {
    const server = start()
      .on('pv_date=20260309', ok({ Marks: { ID: 1 } }))
      .on('pv_date=20260310', ok({}))
      .on('pv_date=20260311', httpError(0));
    const service = TestBed.inject(AttendanceService);
    const lists = await service.getMarksArray(1007, [DAY, '20260310', '20260311']);
    expect(lists).toEqual([[{ ID: 1 }]]);
    expect(Object.values(service.getSelectedMarcacao() ?? {})).toEqual([lists]);

    await service.ignoreMarks([{ ID: 2 }, { ID: 1 }]);
    const body = server.requestsTo('ignore_marks')[0].body as FormData;
    expect(body.getAll('parr_id')).toEqual(['2', '1']);
  });
});
