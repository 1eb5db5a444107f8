import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import markingsView from '@app/dashboard/components/markings-models/viewconfig/pt/markings-models.viewconfig.json';
import { ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { AttendanceService } from '../attendance/attendance-service';
import view from '../web/assiduity/assiduidade/view-configs/pt/assiduidadeViewConfig.json';
import type { MarkingRecord } from './clock-marking';
import { DayMarkings } from './day-markings';
import { MarkingsEditDialog } from './markings-edit-dialog';
import { MarkingsService } from './markings-service';

const MARKS = [
  { ID: '1', Data: '2026/03/05', Hour: '08:02', Type: 'E' },
  { ID: '2', Data: '?', Hour: '12:00', Type: 'S' },
];
const SAVED = ok({ text: 'Gravado' });

const start = () =>
  setUpViews({ FenwaGestaoTempo_assiduidade: view, FenwaMarkingsModels: markingsView }, [
    AttendanceService,
  ]);

async function open(markings: MarkingRecord[] | MarkingRecord) {
  const { server } = start();
  server.on('set_marks_sub', SAVED);
  const dialogs = TestBed.inject(MatDialog);
  const data = { mode: 'EDIT', markings, date: '2026-03-05' };
  const dialog = dialogs.open(MarkingsEditDialog, { data });
  const results: unknown[] = [];
  dialog.afterClosed().subscribe((result) => results.push(result));
  await settle();
  await settle();
  const sent = () => server.requestsTo('set_marks_sub').map(({ url }) => url.split('?')[1]);
  return { server, dialogs, results, sent };
}

async function typeHour(row: number, hour: string) {
  const box = document.querySelectorAll<HTMLInputElement>('marcacao-form input')[row];
  box.focus();
  box.value = hour;
  box.dispatchEvent(new Event('input'));
  await settle();
}

async function press(label: string) {
  [...document.querySelectorAll('button')].find((one) => one.textContent.includes(label))?.click();
  await settle();
}

async function escape() {
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await settle();
}

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('correcting a day', () => {
  it("sends an added marking for the dialog's day, with the unchanged one", async () => {
    vi.useFakeTimers({ now: new Date(2026, 2, 10, 17, 30), toFake: ['Date'] });
    const { sent, results } = await open(MARKS[0]);
    await press('Adicionar');
    await press('Confirmar');
    expect(sent()).toEqual([
      'pv_id=1&pv_data=20260305&pv_hr=08%3A02&pv_entrada_saida=E&pv_cad_nre=1007&pv_status=U',
      'pv_id=&pv_data=20260305&pv_hr=17%3A30&pv_entrada_saida=S&pv_cad_nre=1007&pv_status=U',
    ]);
    expect([await shownMessage(), results]).toEqual(['submetido com sucesso', [true]]);
  });

  it.each([
    [SAVED, refused('Não'), 'Erro ao submeter 1 registos, 1 submetidos com sucesso\nNão', true],
    [refused('Dia fechado'), refused('Não'), 'erro ao submeter - Dia fechado', false],
    [{ status: 0, message: [{ id: 1, text: 'Fechado' }] }, '', 'erro ao submeter - Fechado', false],
  ])('closes once, after the last of %j and %j', async (first, second, message, result) => {
    const { server, sent, results } = await open(MARKS);
    const late = lateReply();
    server.on('pv_id=1', first).on('pv_id=2&pv_data=20260305', late.reply);
    await typeHour(0, '08:15');
    await press('Confirmar');
    await press('Confirmar');
    await escape();
    expect([sent().length, results]).toEqual([2, []]);
    late.answer(second);
    expect([await shownMessage(), results]).toEqual([message, [result]]);
  });

  it('sends nothing while an hour is half typed', async () => {
    const { sent } = await open(MARKS);
    await typeHour(0, '08:15');
    await typeHour(1, '17:3');
    await press('Confirmar');
    expect(sent()).toEqual([]);
  });

  it('asks once before Escape drops a change in one of its forms', async () => {
    const { dialogs, results } = await open(MARKS);
    await typeHour(1, '12:10');
    await escape();
    expect([dialogs.openDialogs.length, results]).toEqual([2, []]);
  });

  it('closes on Escape on a day without markings', async () => {
    const { results } = await open([]);
    await escape();
    expect(results).toEqual([undefined]);
  });
});

it.each([
  [{ hasSch: true, sch: { HE1: '09:00', HS1: '13:00' } }, 'schedule09:00-13:00Não existem'],
  [{ hasSch: true, sch: { HE1: '' }, marcacoes: null }, 'Não existem'],
  [
    { marcacoes: [MARKS[0]], hasBalance: true, balance: '01:00' },
    '08:02 ENTRADASaldo Acumulado 01:00',
  ],
])("a day's list given %j begins with %s", async (inputs, text) => {
  start();
  const { fixture } = await openScreen(DayMarkings, { viewConfig: markingsView, ...inputs });
  expect((fixture.nativeElement as HTMLElement).textContent.slice(0, text.length)).toBe(text);
});

describe('the markings service', () => {
  it('keeps its view until the language changes', async () => {
    const { server, config } = start();
    const reads = async () => {
      await firstValueFrom(TestBed.inject(MarkingsService).getViewConfig());
      return server.requestsTo('FenwaMarkingsModels.json').length;
    };
    expect([await reads(), await reads()]).toEqual([1, 1]);
    config.setConfigValue('locale', 'en');
    expect(await reads()).toBe(2);
  });

  it('takes one record for a list of one', async () => {
    const day = { '2026/03/05': { Marks: MARKS } };
    start()
      .server.on('?pv_cad_nre=1007&pv_date=20260305', ok({ Marks: MARKS[0] }))
      .on('?pv_cad_nre=1008&pv_dt_ini=20260305&pv_dt_fim=20260306', ok({ MarksList: day }));
    const service = TestBed.inject(MarkingsService);
    expect(await firstValueFrom(service.getMarks('20260305'))).toEqual([MARKS[0]]);
    expect(await firstValueFrom(service.getMarksList('20260305', '20260306', 1008))).toEqual([day]);
  });
});
