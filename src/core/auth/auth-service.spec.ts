import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { InAppBrowser } from '@device/in-app-browser';
import { ANA, RUI, setUpSignedIn } from '@testing/signed-in';
import {
  httpError,
  ok,
  refused,
  settle,
  setUpClient,
  shownMessage,
  TEST_ENV,
} from '@testing/test-client';
import { KelNgAuthzModule } from '../authz/authz-module';
import { AuthUser } from './auth-user';
import { KelNgAuthModule } from './auth-module';

const NOBODY = { userId: -1 };

describe('AuthService', () => {
  afterEach(() => vi.useRealTimers());

  it('keeps one user object, and emits only a change of identity', async () => {
    const { server, auth } = setUpSignedIn(NOBODY);
    const user = auth.getAuthUser();
    const told: number[] = [];
    auth.getAuthUserChange().subscribe(({ userId }) => told.push(userId));
    for (const record of [ANA, ANA, { userId: 0, photoUrl: 'fotos/0.png' }]) {
      server.on('login', ok(record));
      expect(await firstValueFrom(auth.login('ana', 'x'))).toBe(user);
    }
    expect(told).toEqual([101, 0]);
    expect(user.photoUrl).toBe('http://hr/fotos/0.png');
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(true);
  });

  it('drops the rights of the other user when somebody stops acting for them', async () => {
    const { server, auth } = setUpSignedIn(RUI);
    auth.setAuthUserSuper();
    server.on('assessoria/user', ok(ANA));
    const user = await firstValueFrom(auth.assessoriar(auth.getAuthUser(), true));
    expect([user.userId, user.hasSuperAccess]).toEqual([ANA.userId, false]);
  });

  it('fails on a reply that is a text, and leaves the user alone', async () => {
    const { server, auth } = setUpSignedIn();
    server.on('superUser', ok('Olá'));
    await expect(firstValueFrom(auth.superUser(new AuthUser(RUI)))).rejects.toThrow();
    expect(auth.getAuthUser()).toEqual(new AuthUser(ANA));
  });

  it('stores the token before it emits the new user', async () => {
    const { server, auth } = setUpSignedIn(NOBODY, { services: 'node' });
    server.on('login', ok({ ...ANA, jwt: 't1' }));
    auth.getAuthUserChange().subscribe(() => auth.getActiveUsers('').subscribe());
    await firstValueFrom(auth.login('ana', 'x'));
    await settle();
    expect(server.requestsTo('users')[0].headers.get('Authorization')).toBe('t1');
  });

  it("keeps a sign-in's own token through a switch of identity, and sends it with the sign-out", async () => {
    const { server, auth } = setUpSignedIn(NOBODY, { services: 'node' });
    localStorage['jwt'] = 'dead';
    server.on('login', ok({ ...ANA, jwt: 't1' })).on('superUser', ok({ ...RUI, jwt: 't2' }));
    await firstValueFrom(auth.login('ana ', 'x '));
    expect(server.requests[0].headers.get('Authorization')).toBeNull();
    expect(server.requests[0].body).toEqual({ user: 'ana', password: 'x ' });
    await firstValueFrom(auth.superUser(new AuthUser(RUI)));
    server.on('logout', httpError(0));
    expect(await firstValueFrom(auth.logout())).toEqual(new AuthUser());
    await settle();
    expect(
      server.requestsTo('http://hr/auth/acme/app/logout')[0].headers.get('Authorization'),
    ).toBe('t1');
    expect(Object.keys(localStorage)).toEqual(['signOutOwed@http://hr/']);
  });

  it.each([
    ['oracle', 'app', ['cookie']],
    ['node', 'app', ['cookie', 'jwt']],
    ['node', 'web', ['jwt']],
  ] as const)('after the start with %s and %s keeps %j', async (services, source, kept) => {
    const { server, config, auth } = setUpSignedIn(NOBODY, {
      services: undefined,
      mobile: undefined,
    });
    Object.assign(localStorage, { jwt: 't', cookie: 'c' });
    server
      .on('json', { status: 1, message: [{}], mensagem: [{}] })
      .on('config.json', { server: 'http://hr/' })
      .on('check_kel_server', { status: 'OK', version: 300, client: 'ACME' });
    await config.loadConfig({ file: '', env: { ...TEST_ENV, services, source } });
    await auth.tokensCleaned;
    expect(Object.keys(localStorage).sort()).toEqual(kept.map((key) => `${key}@http://hr/`));
  });

  it('after a lost session, shows the sign-in page, and checks no session for a second', async () => {
    const { server, auth, router } = setUpSignedIn();
    server.on('auth/', { status: 0, id: 401, message: ['Missing authentication'] });
    vi.useFakeTimers();
    await firstValueFrom(auth.getActiveUsers(''));
    await vi.advanceTimersByTimeAsync(999);
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
    expect([router.url, server.requestsTo('login').length]).toEqual(['/login', 0]);

    server.on('login', ok(ANA));
    await vi.advanceTimersByTimeAsync(1);
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(true);
  });

  it('keeps the former list of users when a search fails, until the sign-out', async () => {
    const { server, auth } = setUpSignedIn();
    server.on('users?search=ru&nRecords=15', ok({ userId: 205, nome: 'Rui', photoUrl: 'r.png' }));
    await firstValueFrom(auth.getActiveUsers('ru'));
    expect(await firstValueFrom(auth.getActiveUsers('other'))).toMatchObject([
      { loginName: 'Rui', photoUrl: 'http://hr/r.png' },
    ]);

    auth.unsetAuthUser();
    expect(await firstValueFrom(auth.getActiveUsers('other'))).toEqual([]);
  });

  it('shows why a password was refused, and reports that once, without passwords', async () => {
    const { server, auth } = setUpSignedIn();
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    server.on('changePass', refused('Senha já usada', -1));
    expect(await firstValueFrom(auth.changePass('Velha1', 'Nova12', 'Nova12'))).toBe(-1);
    expect(await shownMessage()).toBe('Senha já usada');
    expect(report).toHaveBeenCalledOnce();
    expect(report.mock.calls[0][1].stack).not.toMatch(/Velha1|Nova12/);
    report.mockRestore();
  });

  it('does not take an empty reply for a changed password', async () => {
    const { server, auth } = setUpSignedIn();
    server.on('changePass', null);
    expect(await firstValueFrom(auth.changePass('Velha1', 'Nova12', 'Nova12'))).toBe(0);
    expect(await shownMessage()).toContain('possível confirmar se ficou registado');
  });

  it('fails if the list of providers is unreadable', async () => {
    const { server, auth } = setUpSignedIn();
    server.on('providers', { error: 'Bad gateway' });
    await expect(firstValueFrom(auth.getProviders())).rejects.toThrow();
  });

  it('requests no providers if "api" is a relative address', async () => {
    const { server, auth } = setUpSignedIn(NOBODY, { api: 'api/' });
    expect(await firstValueFrom(auth.getProviders())).toBeUndefined();
    await settle();
    expect(server.requests).toEqual([]);
  });

  it.each([
    ['Browser indisponível', async () => 'missing' as const],
    ['Funcionalidade não suportada', async () => 'unsupported' as const],
    ['Sem rede', () => Promise.reject(new Error('Sem rede'))],
  ])('warns "%s" when the phone cannot show a provider', async (warning, open) => {
    const { auth } = setUpSignedIn(NOBODY);
    TestBed.inject(InAppBrowser).open = open;
    expect(await auth.loginProvider('idp1')).toBe(false);
    expect(await shownMessage()).toBe(warning);
  });
});

it.each([
  ['KelNgAuthModule', KelNgAuthModule],
  ['KelNgAuthzModule', KelNgAuthzModule],
])('%s refuses a second set-up', (name, module) => {
  setUpClient({}, [module.forRoot()]);
  expect(() =>
    createEnvironmentInjector([module.forRoot()], TestBed.inject(EnvironmentInjector)),
  ).toThrow(`${name} is already loaded. Import it in the AppModule only`);
});
