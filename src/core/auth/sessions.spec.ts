import { TestBed } from '@angular/core/testing';
import { firstValueFrom, skip } from 'rxjs';
import { InAppBrowser } from '@device/in-app-browser';
import { ANA, byId, click, RUI, setUpSignedIn } from '@testing/signed-in';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { AuthzService } from '../authz/authz-service';
import { OUTDATED } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { MessageBar } from '../message-bar/message-bar';
import { injectDialog } from '../inject-dialog';
import { keptPerPerson } from '../user-session';
import { AuthUser } from './auth-user';
import { KelNgAuthChangePassDialog } from './change-password/change-password-dialog';
import { injectSessionCheck } from './session-check';
import { holdWhileUnsaved, SessionHold } from './session-hold';
import { SessionStore } from './session-store';

const NOBODY = { userId: -1 };
const LOST = { status: 0, id: 401, message: ['Missing authentication'] };
const OWED = 'signOutOwed@http://hr/';
const never = () => new Promise(() => {});

function open(user: object = { ...ANA, jwt: 'ana' }) {
  const client = setUpSignedIn(user, { services: 'node' });
  const get = (path: string) => firstValueFrom(TestBed.inject(HttpApiService).get(path));
  const tokensTo = (part: string) =>
    client.server.requestsTo(part).map(({ headers }) => headers.get('Authorization'));
  function answerLater(part: string) {
    let answer!: (reply: object) => void;
    const reply = new Promise((resolve) => (answer = resolve));
    client.server.on(part, () => reply);
    return answer;
  }
  return { ...client, get, tokensTo, answerLater };
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('with two servers', () => {
  it('a token is sent and removed only while its own server is configured', async () => {
    const { auth, config, get, tokensTo } = open(NOBODY);
    localStorage['jwt'] = 'of an earlier version';
    for (const server of ['http://hr/', 'http://beta/', 'http://hr/']) {
      config.setConfigValue('server', server);
      await get('record');
      if (server === 'http://beta/') auth.unsetAuthUser();
    }
    expect(tokensTo('record')).toEqual(['of an earlier version', null, 'of an earlier version']);
  });

  it('a sign-in is dropped if the server changes meanwhile, and a sign-out is owed', async () => {
    const { auth, config, answerLater } = open(NOBODY);
    const answer = answerLater('login');
    const user = firstValueFrom(auth.login('ana', 'x'));
    await settle();
    config.setConfigValue('server', 'http://beta/');
    answer(ok({ ...ANA, jwt: 'ana' }));
    expect([(await user).userId, Object.keys(localStorage)]).toEqual([-1, [OWED]]);
  });
});

it.each([
  ['record', ok({ salary: 1 })],
  ['lost session', LOST],
])("the next user doesn't get the previous user's late %s", async (_, late) => {
  const { auth, get, answerLater } = open();
  const answer = answerLater('record');
  const reply = get('record');
  await auth.setAuthUser(RUI);
  answer(late);
  expect(await reply).toMatchObject({ status: -3, message: [] });
  expect([auth.getAuthUser().userId, await shownMessage()]).toEqual([RUI.userId, '']);
});

describe('a sign-out', () => {
  it.each([
    ['no connection', httpError(0), true, ['ana']],
    ['a gateway error', httpError(502), true, ['ana']],
    ['a gateway without its server', httpError(404), true, ['ana']],
    ["a gateway's own document", { error: 'Bad gateway' }, true, ['ana']],
    ['silence', never, true, []],
    ['a refusal', refused(), true, ['ana']],
    ['HTTP 401', httpError(401), true, ['ana']],
    ['a success', ok(), false, []],
    ["a gateway's own document", { status: 503, message: 'Service Unavailable' }, true, ['ana']],
    ['no session', LOST, false, []],
  ])('is owed until the server confirms it: %s', async (_, reply, isOwed, repeats) => {
    const { auth, server, tokensTo } = open();
    server.on('logout', reply).on('login', ok(ANA));
    auth.logout().subscribe();
    expect(auth.getAuthUser().userId).toBe(-1);
    await settle();
    expect(Object.keys(localStorage)).toEqual(isOwed ? [OWED] : []);

    expect(await firstValueFrom(auth.isAuthenticated())).toBe(!isOwed);
    await settle();
    expect(tokensTo('logout')).toEqual(['ana', ...repeats]);
  });

  it.each([
    ['the user', ok(ANA), true],
    ['nobody', ok(NOBODY), false],
    ['no session', LOST, false],
    ['a gateway error', httpError(502), true],
    ['HTTP 401', httpError(401), false],
  ])('with an empty reply is owed until the session check finds nobody: %s', async (...row) => {
    const [, reply, isOwed] = row;
    const { auth, server, tokensTo } = open();
    server.on('logout', null).on('login', reply);
    auth.logout().subscribe();
    await settle();
    expect([!!localStorage[OWED], tokensTo('login')]).toEqual([isOwed, [null]]);
  });

  it.each(['password', 'provider'])('gets a last try before a sign-in by %s', async (way) => {
    const { auth, server } = open(NOBODY);
    TestBed.inject(InAppBrowser).open = async () => 'shown';
    localStorage[OWED] = '1';
    server.on('logout', never).on('login', ok(way === 'password' ? RUI : NOBODY));
    vi.useFakeTimers();
    const signIn =
      way === 'password' ? firstValueFrom(auth.login('rui', 'x')) : auth.loginProvider('idp');
    await vi.advanceTimersByTimeAsync(4999);
    expect(server.requests.map(({ url }) => url)).toEqual(['http://hr/auth/acme/app/logout']);
    await vi.advanceTimersByTimeAsync(1);
    await signIn;
    server.on('login', ok(RUI));
    expect([localStorage[OWED], await firstValueFrom(auth.isAuthenticated())]).toEqual([
      undefined,
      true,
    ]);
  });

  it.each([
    ['somebody', ok(ANA), 'sessão anterior ainda está aberta'],
    ['a gateway error', httpError(502), 'Não foi possível contactar'],
    ['nobody', LOST, ''],
  ])(
    'that is owed blocks the way to a provider until the session check finds nobody: %s',
    async (...row) => {
      const [, reply, why] = row;
      const { auth, server } = open(NOBODY);
      TestBed.inject(InAppBrowser).open = async () => 'shown';
      localStorage[OWED] = '1';
      server.on('logout', httpError(502)).on('login', reply);
      expect([await auth.loginProvider('idp'), !!localStorage[OWED]]).toEqual([!why, !!why]);
      expect(await shownMessage()).toContain(why);
      server.on('login', ok(ANA));
      expect(await firstValueFrom(auth.isAuthenticated())).toBe(!why);
    },
  );

  it.each([
    ['no other tab', '', httpError(504), true, -1],
    ['its session is open', '101', ok(ANA), false, -1],
    ['this sign-in has replaced its session', '101', ok(RUI), false, RUI.userId],
    ['its session has ended', '101', LOST, false, -1],
    ['the server still gives no reply', '101', httpError(504), false, -1],
  ])('is owed after a sign-in without reply, unless another tab is in: %s', async (...row) => {
    const [, user, reply, isOwed, userId] = row;
    const { auth, server } = open(NOBODY);
    if (user) localStorage['user@http://hr/'] = user;
    server.on('login', () => (server.requestsTo('login').length > 1 ? reply : httpError(504)));
    await firstValueFrom(auth.login('rui', 'x'));
    expect([!!localStorage[OWED], auth.getAuthUser().userId]).toEqual([isOwed, userId]);
  });

  it('is owed while an expired password is being changed, but no other tab sends it', async () => {
    const { auth, server } = open(NOBODY);
    server.on('login', ok({ ...ANA, expirada: '1' }));
    await firstValueFrom(auth.login('ana', 'x'));
    const otherTab = TestBed.runInInjectionContext(() => injectSessionCheck(() => {}));
    expect(await firstValueFrom(otherTab.ask())).toBe(OUTDATED);
    await settle();
    expect(server.requestsTo('logout')).toEqual([]);
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
  });
});

/**
 * Each row has a server's replies to a session check without session, to a sign-out without
 * session, and to a sign-out that ends a session.
 */
it.each([
  ['envelopes', LOST, LOST, ok()],
  ['an empty reply to sign-outs', LOST, null, null],
  ['user -1', ok(NOBODY), { status: 1 }, { status: 1 }],
  ['a plain text', refused('Sessão inexistente', -1), refused('Sessão inexistente', -1), ok()],
  ['HTTP 401', httpError(401), httpError(401), ok()],
  ['HTTP 401, and an empty reply to sign-outs', httpError(401), httpError(401), null],
  ['HTTP 401, and a text to sign-outs', httpError(401), httpError(200), httpError(200)],
  ['HTTP 403', httpError(403), httpError(403), ok()],
])('a provider lets in at the first click if the server sends %s', async (...row) => {
  const [, nobody, idleSignOut, signOut] = row;
  const { auth, server } = open(NOBODY);
  TestBed.inject(InAppBrowser).open = async () => 'shown';
  let isOpen = false;
  server.on('login', () => (isOpen ? ok(ANA) : nobody));
  server.on('logout', () => {
    const reply = isOpen ? signOut : idleSignOut;
    isOpen = false;
    return reply;
  });
  // In the first round the session has ended by itself, in the second the user signs out.
  localStorage['user@http://hr/'] = '101';
  for (let time = 0; time < 2; time++) {
    if (time) await firstValueFrom(auth.logout());
    // The check errors if a reply with status 0 contains a text instead of a user.
    const isIn = await firstValueFrom(auth.isAuthenticated()).catch(() => false);
    expect(isIn).toBe(false);
    expect(await auth.loginProvider('idp')).toBe(true);
    isOpen = true;
    expect((await firstValueFrom(auth.enterProviderSession())).userId).toBe(ANA.userId);
  }
});

it.each([
  ['no connection', httpError(0)],
  ['a gateway error', httpError(502)],
  ['a gateway without its server', httpError(404)],
  ['a warning of the server', refused('Em manutenção até às 9h')],
  ['a foreign page', httpError(200)],
  ['a foreign document', { error: 'Bad gateway' }],
])('a start that gets %s signs nobody out, and waits for the server', async (_, reply) => {
  const { auth, server, router } = open(NOBODY);
  const stored = { 'user@http://hr/': '101', 'jwt@http://hr/': 'ana' };
  Object.assign(localStorage, stored);
  server.on('login', reply);
  const tries: unknown[] = [];
  auth.unsettled.pipe(skip(1)).subscribe((reason) => tries.push(reason));
  vi.useFakeTimers();
  const isSignedIn = firstValueFrom(auth.isAuthenticated());
  // The pauses grow from 5 to 20 seconds, so that waiting clients don't overload the server.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(tries).toHaveLength(5);
  expect([{ ...localStorage }, router.url]).toEqual([stored, '/']);
  server.on('login', ok(ANA));
  auth.checkSessionAgain();
  expect([await isSignedIn, auth.unsettled.value]).toEqual([true, undefined]);
});

it.each([
  ['the user', ok(ANA), true],
  ['nobody', ok(NOBODY), false],
])(
  'a user who returns from a provider waits until the server says who is signed in: %s',
  async (...row) => {
    const [, reply, isIn] = row;
    const { auth, config, server } = open(NOBODY);
    config.setConfigValue('mobile', false);
    // jsdom can't open another page, only another hash of this one.
    config.setConfigValue('server', '#/');
    await auth.loginProvider('idp');
    // All tabs share this storage. If it said that the user has left for a provider, a tab that
    // starts now could end their new session.
    expect(Object.keys(localStorage)).toEqual([]);
    server.on('login', httpError(502));
    const isSignedIn = firstValueFrom(auth.isAuthenticated());
    await waitFor(() => !!auth.unsettled.value);
    server.on('login', reply);
    auth.checkSessionAgain();
    expect(await isSignedIn).toBe(isIn);
    server.on('login', httpError(502));
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(isIn);
  },
);

it('a user who goes "back" from a provider is not expected to have signed in there', async () => {
  const { auth, config, server } = open(NOBODY);
  config.setConfigValue('mobile', false);
  config.setConfigValue('server', '#/');
  await auth.loginProvider('idp');
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  server.on('login', httpError(502));
  expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
});

it.each([
  ['at the start', 'login', ok(NOBODY)],
  ['later', 'record', LOST],
])('a user signed out by the server %s is not signed in at the next start', async (_, path, no) => {
  const { auth, server, get } = open(path === 'login' ? NOBODY : undefined);
  localStorage['user@http://hr/'] = '101';
  server.on(path, no);
  if (path === 'login') await firstValueFrom(auth.isAuthenticated());
  else await get(path);
  expect(await TestBed.inject(SessionStore).endedSignedIn()).toBe(false);
});

it.each([
  ["HTTP 401, perhaps a gateway's", httpError(401)],
  ['an error of the server', refused('ORA-12541', -1)],
])('a reload does not let in a user who was signed out by %s', async (_, reply) => {
  const { auth, server } = open(NOBODY);
  localStorage['user@http://hr/'] = '101';
  server.on('login', reply);
  expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
  // Removing this entry informs the other tabs.
  await settle();
  expect(localStorage['user@http://hr/']).toBeUndefined();
  server.on('login', ok(ANA));
  expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
});

it('checks the session before other requests if a switch of identity gets no reply', async () => {
  const { auth, server, get } = open();
  server.on('login', ok(RUI)).on('assessoria/user', () => {
    void get('record');
    return httpError(504);
  });
  const user = await firstValueFrom(auth.assessoriar(new AuthUser(RUI), false));
  expect(user.userId).toBe(RUI.userId);
  await settle();
  expect(server.requests.map(({ url }) => url.split('/').at(-1))).toEqual(['user', 'login']);
});

it('goes to a provider on a device whose storage is full', async () => {
  const { auth } = open(NOBODY);
  TestBed.inject(InAppBrowser).open = async () => 'shown';
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  expect(await auth.loginProvider('idp')).toBe(true);
});

it('switches identity on a device whose storage is full', async () => {
  const { auth, server } = open();
  await settle();
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  server.on('assessoria/user', ok(RUI));
  const user = await firstValueFrom(auth.assessoriar(new AuthUser(RUI), false));
  expect(user.userId).toBe(RUI.userId);
});

it('accepts a sign-in by a provider right after a lost session', async () => {
  const { auth, get, server } = open();
  server.on('record', LOST).on('login', ok(RUI));
  await get('record');
  expect((await firstValueFrom(auth.enterProviderSession())).userId).toBe(RUI.userId);
});

it.each([
  ['signs out', 'user@http://hr/', null, true],
  ['signs in as another', 'user@http://hr/', '205', true],
  ['finds the same session', 'user@http://hr/', '101', false],
  ['finds the session ended', 'user@http://hr/', ' ', false],
  ['signs in at another server', 'user@http://beta/', '205', false],
])('a tab signs out only if another changes the user: it %s', async (_, key, newValue, leaves) => {
  const { auth, server, router } = open();
  TestBed.runInInjectionContext(injectDialog).open(KelNgAuthChangePassDialog, { id: 'open' });
  TestBed.inject(MessageBar).showText('Ana');
  window.dispatchEvent(new StorageEvent('storage', { key, newValue }));
  await vi.dynamicImportSettled();
  expect([await shownMessage(), auth.getAuthUser().userId, router.url, !!byId('open')]).toEqual(
    leaves ? ['', -1, '/login', false] : ['Ana', 101, '/', true],
  );
  expect([localStorage['jwt@http://hr/'], server.requests]).toEqual(['ana', []]);
});

it('a sign-in changes nothing for other tabs before it has succeeded', async () => {
  const { auth, server, tokensTo, answerLater } = open();
  await settle();
  const kept = { ...localStorage };
  server.on('login', refused('Errada', -1));
  await firstValueFrom(auth.login('ana', 'y'));
  expect({ ...localStorage }).toEqual(kept);
  const answer = answerLater('login');
  const signIn = firstValueFrom(auth.login('ana', 'x'));
  await settle();
  expect([{ ...localStorage }, tokensTo('login')]).toEqual([kept, [null, null]]);
  answer(ok({ ...ANA, jwt: 'new' }));
  await signIn;
  expect({ ...localStorage }).toEqual({ ...kept, 'jwt@http://hr/': 'new' });
});

it.each([
  ['101', 101],
  ['205', -1],
  ['', -1],
])('a page from the cache, while "%s" is signed in, has user %i', async (stored, userId) => {
  const { auth } = open();
  await settle();
  localStorage['user@http://hr/'] = stored;
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  await settle();
  expect(auth.getAuthUser().userId).toBe(userId);
});

it('a lost session closes the open dialogs', async () => {
  const { server, get, router } = open();
  TestBed.runInInjectionContext(injectDialog).open(KelNgAuthChangePassDialog, { id: 'open' });
  server.on('record', LOST);
  await get('record');
  await vi.dynamicImportSettled();
  await settle();
  expect([router.url, !!byId('open')]).toEqual(['/login', false]);
});

it('a new password refused for a lost session is reported as not saved', async () => {
  const { auth, server } = open();
  server.on('changePass', LOST);
  await firstValueFrom(auth.changePass('Old1', 'New12', 'New12'));
  expect(await shownMessage()).toContain('não ficou registada');
});

it('a write refused for a lost session must be repeated after the sign-in', async () => {
  const { auth, server } = open();
  TestBed.inject(SessionHold);
  server.on('record', LOST).on('login', ok({ ...ANA, jwt: 'new' }));
  await firstValueFrom(TestBed.inject(HttpApiService).post('record', {}, { write: true }));
  expect(auth.held()).toBe(true);
  await waitFor(() => byId('auth-form-submit'));
  await firstValueFrom(auth.login('ana', 'x'));
  expect(await shownMessage()).toContain('Tente de novo');
});

/** Moves the mouse for the first time after ten minutes. */
function comeBack(): void {
  vi.setSystemTime(Date.now() + 10 * 60_000);
  window.dispatchEvent(new Event('pointermove'));
}

it('a refused cookie is recognised, even after a late return to the sign-in page', async () => {
  const { auth, get, server } = open(NOBODY);
  TestBed.inject(SessionHold);
  comeBack();
  server.on('login', ok(ANA)).on('record', LOST);
  await firstValueFrom(auth.login('ana', 'x'));
  await get('record');
  expect(auth.loss()).toBe('refused');
});

it.each([
  ['nothing unsaved goes to a provider in the same tab', false, 'held'],
  ['a write under way goes there in another tab', true, 'beside'],
])('a user who returns to an ended session with %s', async (_, isWriting, loss) => {
  const { auth, get, server } = open();
  TestBed.inject(SessionHold);
  TestBed.inject(InAppBrowser).open = async () => 'shown';
  server.on('record', LOST).on('slow', never);
  comeBack();
  if (isWriting) TestBed.inject(HttpApiService).post('slow', {}, { write: true }).subscribe();
  await get('record');
  server.on('login', ok(NOBODY));
  await auth.loginProvider('idp');
  expect(auth.loss()).toBe(loss);
});

it('a held screen is covered once somebody returns to it', async () => {
  const { auth, get, server } = open();
  const hold = TestBed.inject(SessionHold);
  server.on('record', LOST).on('slow', never);
  TestBed.inject(HttpApiService).post('slow', {}, { write: true }).subscribe();
  await get('record');
  expect([auth.held(), hold.isVeiled()]).toEqual([true, false]);
  comeBack();
  expect(hold.isVeiled()).toBe(true);
});

it.each([
  ['stays, covered, if the server was out of reach', httpError(0), true],
  ['closes if its session had still worked', ok({}), false],
])('a screen whose session is lost minutes after a return %s', async (_, reply, stays) => {
  const { auth, server } = open();
  const hold = TestBed.inject(SessionHold);
  const read = () => firstValueFrom(TestBed.inject(HttpApiService).read('record'));
  comeBack();
  server.on('record', reply);
  await read();
  vi.setSystemTime(Date.now() + 4 * 60_000);
  server.on('record', LOST);
  await read();
  expect(auth.held() && hold.isVeiled()).toBe(stays);
});

describe('an unsaved form whose session is lost', () => {
  async function hold(user?: object) {
    const client = open(user);
    const { auth, router } = client;
    await router.navigateByUrl('/fenwa/form');
    auth.setAuthUserSuper();
    const told: number[] = [];
    auth.getAuthUserChange().subscribe(({ userId }) => told.push(userId));
    const kept = TestBed.runInInjectionContext(() => {
      holdWhileUnsaved({ isUnsaved: () => true });
      return keptPerPerson(() => new Set());
    });
    kept().add('document');
    const state = () => ({
      url: router.url,
      asks: !!byId('loginDialog'),
      kept: kept().size,
      isSuper: auth.getAuthUser().hasSuperAccess,
      hasRight: TestBed.inject(AuthzService).hasAccess('TEAM'),
      token: localStorage['jwt@http://hr/'],
      told,
    });
    return { ...client, state };
  }
  async function lose(user?: object) {
    const client = await hold(user);
    client.server.on('funcionalidades', LOST);
    TestBed.inject(AuthzService).getAuthz(['TEAM']).subscribe();
    await waitFor(() => byId('auth-form-submit'));
    await settle();
    client.server.on('funcionalidades', ok({ TEAM: 1 }));
    return client;
  }
  const STAYS = { url: '/fenwa/form', kept: 1, isSuper: true, told: [] };
  const GONE = { asks: false, kept: 0, isSuper: false, hasRight: false };

  it.each([
    [
      'the same user',
      ok({ ...ANA, jwt: 'new' }),
      { ...STAYS, asks: false, hasRight: true, token: 'new' },
    ],
    ['a wrong password', ok(NOBODY), { ...STAYS, asks: true, token: undefined }],
    ['no connection', httpError(0), { ...STAYS, asks: true }],
    [
      'another user',
      ok({ ...RUI, jwt: 'rui' }),
      { ...GONE, url: '/fenwa', token: 'rui', told: [205] },
    ],
  ])('stays, except after a sign-in by another user: %s', async (_, reply, expected) => {
    const { server, state } = await lose();
    server.on('login', reply);
    await click('auth-form-submit');
    await waitFor(() => expect(state()).toMatchObject(expected));
  });

  it('lets its user act for the same person again', async () => {
    const { server, state } = await lose({ ...RUI, assessorId: ANA.userId });
    server.on('login', ok(ANA)).on('assessoria/user', ok({ ...RUI, assessorId: ANA.userId }));
    await click('auth-form-submit');
    await waitFor(() => expect(state()).toMatchObject({ ...STAYS, asks: false }));
    expect(server.requestsTo('assessoria/user').map(({ body }) => body)).toEqual([
      { loginId: '205', exit: false },
    ]);
  });

  it('is not held a second time by a late reply to an earlier request', async () => {
    const { server, state, get, answerLater } = await hold();
    const answer = answerLater('slow');
    void get('slow');
    server.on('record', LOST).on('login', ok({ ...ANA, jwt: 'new' }));
    await get('record');
    await waitFor(() => byId('auth-form-submit'));
    await click('auth-form-submit');
    await waitFor(() => expect(state()).toMatchObject({ ...STAYS, asks: false }));
    answer(LOST);
    await settle();
    expect(state()).toMatchObject({ ...STAYS, asks: false, token: 'new' });
  });

  it('says that a write was not saved if another tab has signed out', async () => {
    const { answerLater } = await hold();
    const answer = answerLater('slow');
    const http = TestBed.inject(HttpApiService);
    const reply = firstValueFrom(http.post('slow', {}, { write: true }));
    await settle();
    window.dispatchEvent(new StorageEvent('storage', { key: 'user@http://hr/', newValue: null }));
    answer(LOST);
    await reply;
    expect(await shownMessage()).toContain('não ficou registada');
  });

  it('stays when somebody else signs in at a provider, and shows their name', async () => {
    const { auth, server, state } = await lose();
    server.on('login', ok(RUI));
    expect((await firstValueFrom(auth.enterProviderSession())).userId).toBe(-1);
    expect(await shownMessage()).toContain(RUI.loginName);
    expect(state()).toMatchObject({ ...STAYS, asks: true });
  });

  it.each([
    ['its own user', '101', ANA, false],
    ['somebody else', '205', RUI, true],
  ])('leaves %s signed in in another tab if a password change is cancelled', async (...row) => {
    const [, newValue, user, asks] = row;
    const { server, state } = await lose();
    server.on('login', ok({ userId: 307, expirada: '1' }));
    await click('auth-form-submit');
    await waitFor(() => byId('auth-changepass-cancel'));
    server.on('login', ok(user));
    localStorage.removeItem(OWED);
    window.dispatchEvent(new StorageEvent('storage', { key: 'user@http://hr/', newValue }));
    await settle();
    await click('auth-changepass-cancel');
    await waitFor(() => expect(state()).toMatchObject({ ...STAYS, asks }));
    expect(server.requestsTo('logout')).toEqual([]);
  });

  it('closes by the button of the sign-in dialog, but not by a click outside', async () => {
    const { state } = await lose();
    document.querySelector<HTMLElement>('.cdk-overlay-backdrop')?.click();
    await settle();
    expect(state()).toMatchObject({ ...STAYS, asks: true });
    await click('auth-form-cancel');
    await waitFor(() => expect(state()).toMatchObject({ ...GONE, url: '/login' }));
  });

  it('sends nothing after another tab has changed the user, until its own is back', async () => {
    const { server, state, get } = await hold();
    const follow = async (newValue: string | null) => {
      window.dispatchEvent(new StorageEvent('storage', { key: 'user@http://hr/', newValue }));
      await settle();
    };
    await follow('205');
    await waitFor(() => byId('auth-form-submit'));
    void get('record');
    await follow(null);
    expect([state(), server.requestsTo('record')]).toMatchObject([{ ...STAYS, asks: true }, []]);

    server.on('login', ok(ANA));
    await follow('101');
    await waitFor(() => expect(state()).toMatchObject({ ...STAYS, asks: false }));
    expect(server.requestsTo('record')).toHaveLength(1);
  });
});
