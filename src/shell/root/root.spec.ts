import { Component, ErrorHandler, inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  provideRouter,
  Router,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { BehaviorSubject } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { ConfigValues } from '@core/config/config-values';
import { DeviceAnalytics } from '@device/device-analytics';
import { DeviceNetwork } from '@device/device-network';
import { DeviceSplash } from '@device/device-splash';
import { provideViews } from '@framework/view-config/view-registry';
import { httpError, setUpClient, settle, shownMessage } from '@testing/test-client';
import { appViewConfig } from '../view-files';
import { rootRoutes } from '../app.routes';
import { tellNavigationError } from '../navigation-errors';
import { AppRoot } from './root';

@Injectable({ providedIn: 'root' })
class Basket {}

@Component({ template: '' })
class AreaScreen {
  static baskets: Basket[] = [];
  constructor() {
    AreaScreen.baskets.push(inject(Basket));
  }
}

/** The areas' routes as the build makes them, without the portal and its guard around them. */
function areaRoutes() {
  const routes = [
    { path: 'Pessoal/:tab', component: AreaScreen },
    { path: '', children: [] },
  ];
  const [{ path, children }] = rootRoutes({
    colabModule: async () => ({ declarations: [], imports: [], providers: [Basket], routes }),
    expModule: () => Promise.reject(new Error('Failed to fetch')),
  });
  return [{ path, children }];
}

const general = (loginBtn: string) => ({
  view: { loginBtn: { label: loginBtn }, labelNewPass: { minLength: '8', pattern: '\\d' } },
});

async function start(values: ConfigValues = {}, before = async () => {}, texts?: object) {
  const device = {
    connected: new BehaviorSubject(true),
    hide: vi.fn(),
    requestMessagingToken: vi.fn(),
    logEvent: vi.fn(),
  };
  const handleError = vi.fn();
  const { server, config } = setUpClient(values, [
    provideViews(appViewConfig),
    provideRouter(
      areaRoutes(),
      withRouterConfig({ resolveNavigationPromiseOnError: true }),
      withNavigationErrorHandler(tellNavigationError),
    ),
    [DeviceNetwork, DeviceSplash, DeviceAnalytics].map((provide) => ({
      provide,
      useValue: device,
    })),
    { provide: ErrorHandler, useValue: { handleError } },
  ]);
  server.on('validators', {}).on('pt/geral', general('Entrar')).on('en/geral', general('Sign in'));
  if (texts) server.on('geral', texts);
  await before();
  TestBed.createComponent(AppRoot);
  await settle();
  const [auth, router] = [TestBed.inject(AuthService), TestBed.inject(Router)];
  return { server, config, device, handleError, auth, router };
}

const themes = () =>
  [...document.querySelectorAll('link[href*=themes]')].map((link) => link.getAttribute('href'));

afterEach(() => {
  vi.useRealTimers();
  document.querySelectorAll('link[href*=themes]').forEach((link) => link.remove());
});

describe('the root', () => {
  it('sets the sign-in texts and routes from the general view, and hides the splash', async () => {
    const { config, device, auth } = await start();
    expect(config.getConfigOptionsVal('onSaveUrl')).toBe('login');
    expect(auth.getAuthOptions()).toMatchObject({
      labelLogin: 'Entrar',
      labelBack: '',
      onLoginUrl: '/fenwa',
      link: expect.stringContaining('utm_medium=acme'),
    });
    expect(auth.getChangePassOptions()).toMatchObject({ minLength: 8, pattern: '\\d' });
    expect(device.hide).toHaveBeenCalledOnce();
  });

  it.each([
    ['pt', 'Entrar'],
    ['en', 'Sign in'],
  ])('uses built-in texts in "%s" while the general view cannot be read', async (locale, text) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { server, auth, router } = await start({ locale }, async () => {}, httpError(503));
    const login = () => auth.getAuthOptionsVal('labelLogin');
    expect(login()).toBe(text);
    server.on('geral', general('Nosso'));
    await router.navigateByUrl('/welcome');
    await settle();
    expect(login()).toBe('Nosso');
  });

  it('reads the general view once for each server, and signs the user out when the server changes', async () => {
    const { server, config, auth } = await start({ server: undefined });
    async function readsAfter(address: string) {
      config.setConfigValue('server', address);
      await settle();
      return server.requestsTo('geral').length;
    }
    expect(server.requestsTo('geral')).toEqual([]);
    expect(await readsAfter('http://a/')).toBe(1);
    await auth.setAuthUser({ userId: 7 });
    expect([await readsAfter('http://a/'), auth.getAuthUser().userId]).toEqual([1, 7]);
    expect([await readsAfter('http://b/'), auth.getAuthUser().userId]).toEqual([2, -1]);
  });

  it('leaves the texts to the portal while the last user may be signed in', async () => {
    const signIn = () => TestBed.inject(AuthService).setAuthUser({ userId: 7 });
    const { server, device, auth } = await start({}, signIn);
    expect(server.requests).toEqual([]);
    expect(device.hide).toHaveBeenCalled();
    expect(auth.getAuthOptionsVal('onLoginUrl')).toBe('/fenwa');

    auth.unsetAuthUser();
    await settle();
    await settle();
    expect(auth.getAuthOptionsVal('labelLogin')).toBe('Entrar');
    expect(server.requestsTo('validators')).toHaveLength(1);
  });

  it("follows a new server's language on the sign-in page", async () => {
    const { config, auth } = await start();
    config.setConfigValue('locale', 'en');
    await settle();
    expect(document.documentElement.lang).toBe('en');
    expect(auth.getAuthOptionsVal('labelLogin')).toBe('Sign in');
  });

  it('keeps one theme in the page, the default one where none is named', async () => {
    const { config } = await start({ theme: 'blue' });
    expect(themes()).toEqual([
      expect.stringMatching(/^assets\/themes\/blue\.css\?cache_burst=[\d-]+T\d\d$/),
    ]);
    config.setConfigValue('theme', '');
    config.setConfigValue('server', 'http://hr/');
    expect(themes()).toEqual([expect.stringContaining('kelbrant-theme.css')]);
  });

  it('shows the offline notice until the network has been back for a second', async () => {
    // jsdom lacks these two methods.
    Object.assign(HTMLDialogElement.prototype, { showModal() {}, close() {} });
    const { device } = await start();
    vi.useFakeTimers();
    const noticesAfter = (connected: boolean, milliseconds: number) => {
      device.connected.next(connected);
      vi.advanceTimersByTime(milliseconds);
      return document.querySelectorAll('app-offline-notice').length;
    };
    expect(noticesAfter(false, 0)).toBe(1);
    expect(noticesAfter(true, 999)).toBe(1);
    expect(noticesAfter(false, 5000)).toBe(1);
    expect(noticesAfter(true, 1000)).toBe(0);
  });

  it('logs the screens of an area, which keeps its own services between visits', async () => {
    const { device, router } = await start();
    for (const url of ['Colaborador/Pessoal/1', 'Colaborador', '', 'Colaborador/Pessoal/2']) {
      await router.navigateByUrl(`/fenwa/${url}`.replace(/\/$/, ''));
    }
    const view = [
      'page_view',
      { app: 'Tarvelo', modulo: 'Colaborador', interface: 'Pessoal', cliente: 'acme' },
    ];
    expect(device.logEvent.mock.calls).toEqual([view, view]);
    const [first, second] = AreaScreen.baskets;
    expect(first).toBe(second);
    expect(first).not.toBe(TestBed.inject(Basket));
  });

  it('shows an error for an area that cannot be loaded, but not for one that this build lacks', async () => {
    const { router, handleError } = await start();
    await router.navigateByUrl('/fenwa/GestaoTempo');
    expect([await shownMessage(), handleError.mock.calls]).toEqual(['', []]);
    await router.navigateByUrl('/fenwa/Despesas');
    expect(await shownMessage()).toContain('Não foi possível abrir este ecrã');
    expect(handleError).toHaveBeenCalledOnce();
  });
});
