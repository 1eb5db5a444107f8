import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth-service';
import { SessionHold } from '@core/auth/session-hold';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import cardView from '@app/core/kelMarcacaoPonto/viewconfig/pt/clocking.viewconfig.json';
import { AttendanceService } from '../attendance/attendance-service';
import view from '../web/assiduity/assiduidade/view-configs/pt/assiduidadeViewConfig.json';
import { ClockingCard } from './clocking-card';
import { ClockingScreen } from './clocking-screen';
import { ClockingService } from './clocking-service';

function start() {
  const views = { FenwaGestaoTempo_assiduidade: view, FenwaClocking: cardView };
  return setUpViews(views, [AttendanceService])
    .server.on('get_status_json', ok({ nextMark: 'E' }))
    .on('get_marks', ok({ Marks: '' }))
    .on('set_mark_json', ok('Registada'));
}

/** Like a real server, this offers an exit after an entry. */
function startCounting() {
  const server = start();
  return server.on('get_status_json', () =>
    ok({ nextMark: server.requestsTo('set_mark').length % 2 ? 'S' : 'E' }),
  );
}

const button = () => document.querySelector<HTMLElement>('clock-button button')!;
const offered = () => button().querySelector('.face > span')?.textContent.toLowerCase();
const notice = () => document.querySelector('clock-button [role=status]')?.textContent.trim();
const isLocked = () => button().getAttribute('aria-disabled') === 'true';

async function press() {
  button().click();
  button().click();
  await settle();
}

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe.each<[string, Type<unknown>]>([
  ['APP', ClockingScreen],
  ['MP', ClockingCard],
])('the clock of origin %s', (origin, screen) => {
  it('sends one mark for two presses, and offers the exit a minute later', async () => {
    vi.useFakeTimers({
      now: new Date(2026, 2, 10, 10, 2),
      shouldAdvanceTime: true,
      advanceTimeDelta: 1,
    });
    const server = startCounting();
    await openScreen(screen);
    await press();
    expect(
      server.requestsTo('set_mark').map(({ body }) => [...(body as FormData)].join(' ')),
    ).toEqual([`pv_login_codigo,1007 pv_entrada_saida,E pv_origin,${origin}`]);
    await vi.advanceTimersByTimeAsync(50_000);
    expect([offered(), isLocked()]).toEqual(['saída', true]);
    // While a phone sleeps, its timers stand still, but not the time of day.
    vi.setSystemTime(Date.now() + 3_600_000);
    await vi.advanceTimersByTimeAsync(1000);
    await settle();
    expect([offered(), isLocked(), notice()]).toEqual(['saída', false, '']);
    expect(document.body.textContent).toMatch(/11:02\s*terça-feira, 10 de março de 2026[^ ]/);
  });

  it('forgets an entry after a minute if its screen has closed', async () => {
    vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 1 });
    startCounting();
    const { fixture } = await openScreen(screen);
    await press();
    fixture.destroy();
    await vi.advanceTimersByTimeAsync(61_000);
    await openScreen(screen);
    expect([offered(), notice()]).toEqual(['saída', '']);
  });

  it.each([
    ['refused', refused(), 'não ficou registada'],
    ['lost', httpError(0), 'não foi confirmada'],
    ['answered with a page', '<html>', 'não foi confirmada'],
  ])('keeps the entry on offer after a mark that was %s', async (_, reply, text) => {
    start().on('set_mark_json', reply);
    await openScreen(screen);
    await press();
    expect([offered(), isLocked()]).toEqual(['entrada', false]);
    expect(notice()).toContain(text);
  });

  it('stays open behind the sign-in dialog if the session is lost at a mark', async () => {
    const lost = { status: 0, id: 401, message: ['Missing authentication'] };
    start().on('set_mark_json', lost);
    TestBed.inject(SessionHold);
    await openScreen(screen);
    await press();
    expect(TestBed.inject(AuthService).held()).toBe(true);
    expect(button()).not.toBeNull();
  });
});

it('does not send a mark twice if the user leaves the screen and returns', async () => {
  const { reply, answer } = lateReply();
  const server = start().on('set_mark_json', reply);
  const { fixture } = await openScreen(ClockingScreen);
  await press();
  fixture.destroy();
  await openScreen(ClockingScreen);
  await press();
  expect([offered(), isLocked()]).toEqual(['entrada', true]);

  const reads = server.requestsTo('get_marks').length;
  answer(ok('Registada'));
  await settle();
  expect(document.querySelector('clock-button [role=status]')?.textContent).toContain('registada');
  expect([offered(), isLocked(), server.requestsTo('set_mark').length]).toEqual(['saída', true, 1]);
  expect(server.requestsTo('get_marks').length).toBe(reads + 1);
});

it('offers the exit after an entry that was recorded although no reply came', async () => {
  startCounting().on('set_mark_json', httpError(504));
  await openScreen(ClockingScreen);
  await press();
  expect([offered(), isLocked()]).toEqual(['saída', false]);
});

it.each([
  [ok({ nextMark: '' }), 'saída'],
  [ok(), 'saída'],
  [refused(), 'saída'],
  [refused('ORA-1', -1), 'tentar de novo'],
  [httpError(0), 'tentar de novo'],
  ['<html>', 'tentar de novo'],
])('after the status %j the button reads "%s"', async (reply, label) => {
  start().on('get_status_json', reply);
  await openScreen(ClockingScreen);
  expect(offered()).toBe(label);
});

it('tries again to load the direction without marking, and says that the markings are missing', async () => {
  const server = start().on('pay_tg_ass_mar', httpError(0));
  await openScreen(ClockingScreen);
  expect(document.body.textContent).toContain('Não foi possível carregar as marcações');
  server.on('get_status_json', ok({ nextMark: 'E' }));
  await press();
  expect([offered(), server.requestsTo('set_mark')]).toEqual(['entrada', []]);
});

it.each([
  ['is recorded if the direction is the same', 'E', 1, 'saída', 'registada'],
  ['says that nothing was recorded after a mark elsewhere', 'S', 0, 'saída', 'não ficou registada'],
])(
  'a click just after the user returns waits for the new direction, and %s',
  async (_, nextMark, marks, next, news) => {
    const server = start();
    await openScreen(ClockingScreen);
    const { reply, answer } = lateReply();
    server.on('get_status_json', reply);
    document.dispatchEvent(new Event('visibilitychange'));
    await press();
    expect(server.requestsTo('set_mark')).toEqual([]);
    answer(ok({ nextMark }));
    await settle();
    expect([offered(), isLocked()]).toEqual([next, !!marks]);
    expect(server.requestsTo('set_mark')).toHaveLength(marks);
    expect(document.querySelector('clock-button [role=status]')?.textContent).toContain(news);
  },
);

it("lists the user's own day whoever is selected, and the new day after midnight", async () => {
  vi.useFakeTimers({
    now: new Date(2026, 2, 10, 23, 59),
    toFake: ['Date', 'setInterval', 'clearInterval'],
  });
  const server = start();
  TestBed.inject(KelColaboradorService).setColaborador(1008);
  await openScreen(ClockingScreen);
  vi.advanceTimersByTime(61_000);
  await settle();
  expect(server.requestsTo('get_marks').map(({ url }) => url.split('?')[1])).toEqual([
    'pv_cad_nre=1007&pv_date=20260310',
    'pv_cad_nre=1007&pv_date=20260311',
  ]);
  expect(server.requestsTo('get_status')).toHaveLength(2);
});

it('tells listeners of a mark on the card only when it counted', async () => {
  const server = start().on('set_mark_json', refused());
  const heard: boolean[] = [];
  TestBed.inject(ClockingService)
    .getIsMark()
    .subscribe((flag) => heard.push(flag));
  await openScreen(ClockingCard);
  await press();
  server.on('set_mark_json', ok('Registada'));
  await press();
  expect(heard).toEqual([true]);
});
