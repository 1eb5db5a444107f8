import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { firstValueFrom } from 'rxjs';
import { InAppBrowser } from '@device/in-app-browser';
import { OpenUrlCallback } from '@device/open-url-callback';
import { ANA, byId, click, RUI, type } from '@testing/signed-in';
import { httpError, ok, refused, settle, setUpClient, shownMessage } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import type { ConfigValues } from '../../config/config-values';
import { AuthzService } from '../../authz/authz-service';
import { HttpApiService } from '../../http/http-api-service';
import { AuthGuard } from '../auth-guard';
import { AuthService } from '../auth-service';
import { authRoutes } from '../auth.routes';

const MISMATCH = 'Utilizador e Senha não correspondem';
const LOST = { status: 0, id: 401, message: ['Missing authentication'] };
const UNREACHABLE = 'Não foi possível contactar o servidor. Verifique a ligação e tente de novo.';

async function open(url: string, values: ConfigValues = {}) {
  const { server } = setUpClient(values, [
    provideRouter([
      { path: 'fenwa', canActivate: [AuthGuard], children: [{ path: '**', children: [] }] },
      { path: 'config', children: [] },
      ...authRoutes,
    ]),
  ]);
  server
    .on('app/login', ok({ userId: -1 }))
    .on(
      'providers',
      ok({ a: { enabled: true, label: 'Empresa' }, b: { enabled: false }, c: { enabled: true } }),
    );
  const auth = TestBed.inject(AuthService);
  auth.setAuthOptions({ onLoginUrl: '/fenwa', onLogoutUrl: 'login' });
  TestBed.inject(InAppBrowser).open = async () => 'shown';
  const router = TestBed.inject(Router);
  await RouterTestingHarness.create();
  await router.navigateByUrl(url);
  await settle();
  const openUrl = (address: string) => {
    TestBed.inject(OpenUrlCallback).callback?.(address);
    return settle();
  };
  return { server, auth, router, openUrl };
}

const isBusy = () => !!document.querySelector('mat-progress-spinner');

async function changePassword() {
  await type('auth-changepass-oldpassword', 'Velha1');
  await type('auth-changepass-newpassword', 'Nova12');
  await type('auth-changepass-checkpassword', 'Nova12');
  await click('auth-changepass-submit');
}

describe('the sign-in form', () => {
  beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['oracle', 'user -1', ok({ userId: -1 }), MISMATCH],
    ['oracle', 'an error', refused('Não', -1), MISMATCH],
    ['oracle', 'HTTP 401', httpError(401), MISMATCH],
    ['oracle', 'a warning', refused('Conta bloqueada'), 'Conta bloqueada'],
    [
      'oracle',
      'HTTP 403',
      httpError(403),
      'Não foi possível concluir a operação (erro 403). Tente mais tarde.',
    ],
    ['oracle', 'HTTP 503', httpError(503), UNREACHABLE],
    ['oracle', 'HTTP 404', httpError(404), UNREACHABLE],
    ['oracle', 'no JSON', httpError(200), UNREACHABLE],
    ['oracle', 'a foreign document', { hello: 1 }, UNREACHABLE],
    ['node', 'no connection', httpError(0), UNREACHABLE],
    ['node', 'an error', refused('Não', -1), 'Não'],
    ['node', 'user -1', ok({ userId: -1 }), ''],
    ['node', 'a lost session', LOST, MISMATCH],
    ['node', 'the error of a lost session', { ...LOST, status: -1 }, MISMATCH],
    ['node', 'nobody as a warning', { ...LOST, message: [{ userId: -1 }] }, MISMATCH],
    ['node', 'HTTP 401', httpError(401), MISMATCH],
  ] as const)('with "%s", shows the right message for %s', async (services, _, reply, message) => {
    const { server, router } = await open('login', { services });
    server.on('app/login', reply);
    await click('auth-form-submit');
    expect([await shownMessage(), isBusy(), router.url]).toEqual([message, false, '/login']);
  });

  it('words a refusal in English for an English reader', async () => {
    await open('login', { services: 'oracle', locale: 'en' });
    await click('auth-form-submit');
    expect(await shownMessage()).toMatch(/ and .* do not match$/);
  });

  it('sends one request while a sign-in is under way', async () => {
    const { server } = await open('login');
    server.on('app/login', () => new Promise(() => {}));
    await click('auth-form-submit');
    byId('auth-form-password').form?.requestSubmit();
    await settle();
    expect(server.requests.filter(({ method }) => method === 'POST')).toHaveLength(1);
    expect(isBusy()).toBe(true);
  });

  it('does not let a user with an expired password in by another URL', async () => {
    const { server, auth, router } = await open('login');
    server.on('app/login', ok({ ...ANA, expirada: 1 })).on('logout', ok());
    await click('auth-form-submit');
    await waitFor(() => byId('auth-changepass-cancel'));
    await settle();
    await router.navigateByUrl('fenwa/secret');
    server.on('app/login', ok({ userId: -1 }));
    await click('auth-changepass-cancel');
    expect([auth.getAuthUserVal('userId'), router.url]).toEqual([-1, '/login']);
  });

  it.each([
    ['here', '', ANA],
    ['on another tab', '205', RUI],
    ['on another tab, with the new password', '101', ANA],
  ])('an expired password does not end a later sign-in %s', async (_, id, user) => {
    const { server, auth } = await open('login');
    server.on('app/login', ok({ ...ANA, expirada: 1 })).on('logout', ok());
    await click('auth-form-submit');
    await waitFor(() => byId('auth-changepass-cancel'));
    server.on('app/login', ok(user));
    if (!id) await firstValueFrom(auth.login('ana', 'x'));
    const signedIn = { key: 'user@http://hr/', newValue: id };
    if (id) window.dispatchEvent(new StorageEvent('storage', signedIn));
    await settle();
    const { length } = server.requestsTo('logout');
    byId('auth-changepass-cancel')?.click();
    await settle();
    expect(server.requestsTo('logout')).toHaveLength(length);
  });

  it.each(['before', 'after'])(
    'an expired password without a session does not end a sign-in in another tab %s',
    async (moment) => {
      const { server } = await open('login');
      server.on('app/login', ok({ ...ANA, userId: -1, expirada: '1' }));
      server.on('changePass', ok('Feito'));
      const key = 'user@http://hr/';
      if (moment === 'before') localStorage[key] = '205';
      await click('auth-form-submit');
      await waitFor(() => byId('auth-changepass-cancel'));
      if (moment === 'after') {
        localStorage[key] = '205';
        window.dispatchEvent(new StorageEvent('storage', { key, newValue: '205' }));
      }
      await changePassword();
      await waitFor(() => !byId('auth-changepass-cancel'));
      const codigo = ANA.userCode;
      expect(server.requestsTo('changePass')[0].body).toMatchObject({ codigo });
      expect([server.requestsTo('logout'), localStorage[key]]).toEqual([[], '205']);
    },
  );

  it.each([
    ['has opened a session', ANA],
    ['has opened none', { ...ANA, userId: -1 }],
  ])('signs out after the change of an expired password, where the server %s', async (_, user) => {
    const { server, auth } = await open('login');
    server.on('app/login', ok({ ...user, expirada: '1' })).on('changePass', ok('Feito'));
    await click('auth-form-submit');
    await waitFor(() => byId('auth-changepass-cancel'));
    await changePassword();
    await waitFor(() => server.requestsTo('logout').length);
    expect(auth.getAuthUserVal('userId')).toBe(-1);
    const codigo = ANA.userCode;
    expect(server.requestsTo('changePass')[0].body).toMatchObject({ codigo });
  });

  it.each([
    [9, LOST, 'Não foi possível manter a sessão'],
    [9, ok({}), 'A sessão terminou'],
    [11, LOST, 'A sessão terminou'],
  ])(
    'after a session lost %i s after the sign-in, with rights %j, says "%s"',
    async (seconds, rights, text) => {
      const { server } = await open('login');
      server.on('app/login', ok(ANA));
      server.on('record', LOST).on('funcionalidades', rights);
      await click('auth-form-submit');
      const then = Date.now() + seconds * 1000;
      vi.spyOn(Date, 'now').mockImplementation(() => then);
      await firstValueFrom(TestBed.inject(AuthzService).getAuthz(['TEAM']));
      TestBed.inject(HttpApiService).get('record').subscribe();
      await settle();
      expect(document.querySelector('[role=alert]')?.textContent).toContain(text);
    },
  );

  it('closes the message of a refusal at the next attempt', async () => {
    const { server, router } = await open('login');
    await click('auth-form-submit');
    server.on('app/login', ok(ANA));
    await click('auth-form-submit');
    expect([await shownMessage(), router.url]).toEqual(['', '/fenwa']);
  });

  it('is not where "back" leads from the first screen', async () => {
    const { server, router } = await open('config');
    router.setUpLocationChangeListener();
    await router.navigateByUrl('login');
    server.on('app/login', ok(ANA));
    await type('auth-form-username', 'ana');
    await type('auth-form-password', 'x');
    await click('auth-form-submit');
    expect(router.url).toBe('/fenwa');
    TestBed.inject(Location).back();
    await waitFor(() => expect(router.url).toBe('/config'));
  });

  it('is replaced in the history when a signed-in user goes back to it', async () => {
    const { auth, router } = await open('config');
    router.setUpLocationChangeListener();
    await auth.setAuthUser(ANA);
    const location = TestBed.inject(Location);
    location.go('/login');
    location.go('/fenwa/later');
    location.back();
    await waitFor(() => expect(location.path()).toBe('/fenwa'));
    location.back();
    expect(location.path()).toBe('/config');
  });

  it('offers the enabled providers, by label or else by key', async () => {
    await open('login');
    const labels = ['a', 'b', 'c'].map((key) => byId(`auth-form-${key}`)?.textContent.trim());
    expect(labels).toEqual(['Empresa', undefined, 'c']);
  });

  it.each([
    ['app://in?s=a%3Db=c;', 'a=b=c', '/fenwa'],
    ['app://in?s=%E0%A4', null, '/login'],
    ['app://in', null, '/login'],
  ])('handles the link %s from a provider', async (address, cookie, url) => {
    const { server, router, openUrl } = await open('login');
    server.on('app/login', ok(ANA));
    localStorage['cookie'] = 'old';
    await click('auth-form-a');
    await openUrl(address);
    expect([localStorage.getItem('cookie@http://hr/'), router.url, isBusy()]).toEqual([
      cookie,
      url,
      false,
    ]);
  });

  it('ignores a link with a session that it does not expect', async () => {
    const { server, openUrl } = await open('login');
    await openUrl('app://in?s=unasked');

    await click('auth-form-a');
    await openUrl('app://in');
    await openUrl('app://in?s=second');

    await click('auth-form-a');
    await click('auth-form-submit');
    await openUrl('app://in?s=after-password');

    await click('auth-form-a');
    const later = Date.now() + 11 * 60_000;
    vi.spyOn(Date, 'now').mockImplementation(() => later);
    await openUrl('app://in?s=too-late');

    expect(server.requestsTo('stateCookies')).toEqual([]);
    expect(localStorage.getItem('cookie@http://hr/')).toBeNull();
  });
});

describe('the guards', () => {
  it.each([
    ['login', true, '/config'],
    ['login', false, '/'],
    ['fenwa', true, '/'],
    ['noAccess', true, '/noAccess'],
  ])('without a server lead from %s (phone: %s) to %s', async (url, mobile, end) => {
    const { router } = await open(url, { server: undefined, mobile });
    expect(router.url).toBe(end);
  });

  it('can ask for the sign-in in one dialog, and then enter the wanted address', async () => {
    const { server, auth, router } = await open('config');
    auth.setAuthOptions({ memorizeLoginUrl: true });
    await router.navigateByUrl('fenwa/first');
    await settle();

    server.on('app/login', { status: 0, id: 401, message: ['Missing authentication'] });
    await router.navigateByUrl('fenwa/second');
    await router.navigateByUrl('fenwa/third');
    await settle();
    expect([document.querySelectorAll('kel-ng-auth-form').length, router.url]).toEqual([
      1,
      '/config',
    ]);

    server.on('app/login', ok(ANA));
    await type('auth-form-username', 'ana');
    await click('auth-form-submit');
    expect([byId('loginDialog'), router.url]).toEqual([null, '/fenwa/first']);
  });
});

it('the no-access page leads one step back', async () => {
  await open('noAccess');
  const back = vi.spyOn(TestBed.inject(Location), 'back').mockImplementation(() => {});
  const click = new MouseEvent('click', { cancelable: true });
  document.querySelector('kel-ng-auth-noaccess a')?.dispatchEvent(click);
  expect([back.mock.calls.length, click.defaultPrevented]).toEqual([1, true]);
});
