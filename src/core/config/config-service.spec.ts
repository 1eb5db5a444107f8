import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { httpError, ok, setUpClient, settle, shownMessage, TEST_ENV } from '@testing/test-client';
import { lateReply } from '@testing/test-views';
import { AuthService } from '../auth/auth-service';
import type { ClientEnvironment, ConfigValues } from './config-values';

const CHECK = { status: 'OK', version: 300, client: 'ACME' };
const uiConfig = (record: unknown, status = '1') => ({ status, mensagem: [record] });
const plainLog = console.log;

/** A client at this page path, before it calls `loadConfig`, and a server that works. */
function beforeStart(path = '/', build: Partial<ClientEnvironment> = {}) {
  history.replaceState(null, '', path);
  const unset = ['env', 'server', 'api', 'client', 'services', 'mobile', 'locale'];
  const { server, config } = setUpClient(Object.fromEntries(unset.map((key) => [key, undefined])));
  server.on('check_kel_server', CHECK).on('get_ui_config_json', uiConfig({ theme: 'blue' }));
  const env = { ...TEST_ENV, ...build };
  const addresses = () => server.requests.map((request) => request.url);
  return { server, config, env, addresses, load: () => config.loadConfig({ file: '', env }) };
}

afterEach(() => {
  console.log = plainLog;
  history.replaceState(null, '', '/');
});

describe('loading the configuration at start-up', () => {
  it("merges the server's configuration into the file for the page's path", async () => {
    const { server, config, env, load, addresses } = beforeStart('/Beta/', { source: 'web' });
    server.on('config_beta.json', { server: 'http://hr', theme: 'red', schema: 'DEV' });
    server.on('get_ui_config_json', uiConfig({ theme: 'blue', services: 'node', client: 'x' }));

    expect(await load()).toBe(true);
    expect(addresses()).toEqual([
      'config_beta.json',
      'http://hr/check_kel_server',
      'http://hr/fw_ui_json.get_ui_config_json?pv_app_name=Tarvelo&pv_client=beta',
    ]);
    expect(config.getConfig()).toEqual({
      server: 'http://hr/',
      theme: 'blue',
      schema: 'DEV',
      services: 'oracle',
      mobile: false,
      client: 'beta',
      env,
    });
    expect(config.getClientCompanyLogo()).toBe('http://hr/ui/beta/web/config/app/Tarvelo/logo');
  });

  it.each([
    ['/', 'acme'],
    ['/a&b=c/', 'a%26b%3Dc'],
    ['/a%20b/', 'a%20b'],
  ])('at the path %s, requests the configuration of client %s', async (path, code) => {
    const { server, load, addresses } = beforeStart(path, { source: 'web' });
    server.on('.json', { server: 'http://hr/' });
    await load();
    expect(addresses().at(-1)?.split('pv_client=')[1]).toBe(code);
  });

  it('without a file, uses the server stored on the device, here a "node" server', async () => {
    const { server, config, load } = beforeStart('/', { services: 'node' });
    localStorage['server'] = 'http://hr';
    server.on('http://hr/ui/acme/app/json/app/Tarvelo', ok({ locale: 'en' }));

    expect(await load()).toBe(true);
    expect(config.getConfig()).toMatchObject({ instSigla: 'ACME', locale: 'en', mobile: true });
  });

  it.each<['app' | 'web', ConfigValues]>([
    ['app', { mobile: true, client: '' }],
    ['web', {}],
  ])('without a file or a stored server, is still the %s build', async (source, values) => {
    const { config, env, load } = beforeStart('/', { source });
    expect(await load()).toBe(false);
    expect(config.getConfig()).toMatchObject({ env, ...values });
    expect(config.isAppMobile()).toBe(source === 'app');
  });

  it('accepts a language with a region, and an "api" without its last slash', async () => {
    const { server, config, load } = beforeStart('/', { source: 'web' });
    server.on('config.json', { server: 'http://hr', api: 'http://hr/api', locale: 'EN-gb' });
    await load();
    expect(config.getConfig()).toMatchObject({ api: 'http://hr/api/', locale: 'en' });
    server.on('get_ui_config_json', uiConfig({ locale: 'fr-FR' }));
    await load();
    expect(config.getLanguage()).toBe('pt');
  });

  it.each([
    ['once', 'http://hr/api/', ['http://hr/api/']],
    ['and again if that names another "api"', 'http://rest/', ['http://hr/api/', 'http://rest/']],
  ])("checks the session while the server's configuration loads, %s", async (_, api, asked) => {
    const { server, load, addresses } = beforeStart('/acme/', { source: 'web' });
    server.on('config_acme.json', { server: 'http://hr', api: 'http://hr/api' });
    server.on('get_ui_config_json', uiConfig({ api })).on('login', ok({ userId: 101 }));
    localStorage['user@http://hr/'] = '101';
    const auth = TestBed.inject(AuthService);
    await load();
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(true);
    const checks = addresses().filter((address) => address.endsWith('login'));
    expect(checks).toEqual(asked.map((base) => `${base}auth/acme/web/login`));
  });

  it('lets nobody in by an early session check while a sign-out is owed', async () => {
    const { server, load } = beforeStart('/acme/', { source: 'web' });
    Object.assign(localStorage, { 'user@http://hr/': '101', 'signOutOwed@http://hr/': '1' });
    server.on('config_acme.json', { server: 'http://hr', api: 'http://hr/api' });
    server.on('get_ui_config_json', uiConfig({ api: 'http://hr/api' }));
    server.on('login', ok({ userId: 101 })).on('logout', ok({}));
    const auth = TestBed.inject(AuthService);
    await load();
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
    await settle();
    server.on('login', ok({ userId: -1 }));
    expect(await firstValueFrom(auth.isAuthenticated())).toBe(false);
  });

  const notJson = new HttpErrorResponse({ status: 200, error: new SyntaxError() });
  it.each([
    ['config_beta.json', httpError(404), '/config_beta.json gave HTTP 404', ''],
    ['config_beta.json', notJson, 'gave no JSON', 'O ficheiro config_beta.json não está'],
    ['check_kel_server', httpError(0), 'http://hr/check_kel_server gave no answer', ''],
    ['check_kel_server', { status: 'NOK' }, 'check_kel_server gave {"status":"NOK"}', ''],
    ['get_ui_config_json', httpError(500), 'pv_client=beta gave HTTP 500', ''],
  ])('logs once what was wrong with %s', async (part, reply, logged, told) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    onTestFinished(() => log.mockRestore());
    const { server, load } = beforeStart('/beta/', { source: 'web' });
    server.on('config_beta.json', { server: 'http://hr' }).on(part, reply);
    expect(await load()).toBe(false);
    expect(log.mock.calls).toEqual([[expect.stringContaining(logged)]]);
    expect(await shownMessage()).toContain(told);
  });

  it.each([
    ['config.json', {}, 'Configuração de servidor em falta no config.json'],
    ['config.json', null, 'Configuração de servidor em falta no config.json'],
    ['check_kel', httpError(0), ''],
    ['check_kel', null, ''],
    ['check_kel', { ...CHECK, status: 'NOK' }, ''],
    [
      'check_kel',
      { ...CHECK, version: 299 },
      'Versão do servidor precisa de ser actualizada para a 300 ou maior',
    ],
    ['get_ui_config', httpError(500), ''],
    ['get_ui_config', uiConfig({}, '0'), 'Configuração do cliente acme em falta'],
    ['get_ui_config', uiConfig('a text'), 'Configuração do cliente acme em falta'],
  ])('ends with false and keeps the environment when %s gives %j', async (part, reply, message) => {
    const { server, config, env, load } = beforeStart('/', { source: 'web' });
    server.on('config.json', { server: 'http://hr/' }).on(part, reply);

    expect(await load()).toBe(false);
    await config.loadEnded;
    expect(config.getConfig()).toMatchObject({ env, server: undefined, services: undefined });
    expect(await shownMessage()).toBe(message);
  });

  it.each([
    [300, 'blue', ''],
    [299, undefined, 'Versão do servidor'],
  ])('below a path, requests both at once, and checks version %i', async (version, theme, told) => {
    const { server, config, load } = beforeStart('/beta/', { source: 'web' });
    const check = lateReply<object>();
    server.on('config_beta.json', { server: 'http://hr/' }).on('check_kel_server', check.reply);
    const loading = load();
    await settle();
    expect(server.requestsTo('get_ui_config_json')).toHaveLength(1);
    expect(config.getConfigValue('theme')).toBeUndefined();

    check.answer({ ...CHECK, version });
    expect([await loading, config.getConfigValue('theme')]).toEqual([!!theme, theme]);
    expect(await shownMessage()).toContain(told);
  });

  it('gives up on a server that stays silent', async () => {
    const { server, load } = beforeStart();
    localStorage['server'] = 'http://hr/';
    server.on('check_kel_server', () => new Promise(() => {}));
    vi.useFakeTimers();
    const loading = load();
    await vi.advanceTimersByTimeAsync(60_000);
    vi.useRealTimers();
    expect(await loading).toBe(false);
  });

  it('is repeated once for several callers when the server is back', async () => {
    const { server, config, load } = beforeStart();
    localStorage['server'] = 'http://hr/';
    const lateLoad = vi.fn();
    config.configRecovered().subscribe(lateLoad);
    server.on('check_kel_server', httpError(0));
    await load();
    server.on('check_kel_server', CHECK);

    expect(await Promise.all([config.ensureLoaded(), config.ensureLoaded()])).toEqual([true, true]);
    await config.ensureLoaded();
    expect(server.requestsTo('get_ui_config_json')).toHaveLength(1);
    expect(lateLoad).toHaveBeenCalledOnce();
  });

  it.each([
    [true, false, false],
    [true, true, true],
    [false, false, true],
  ])(
    'with production %s and consoleLog %s keeps the plain log: %s',
    async (production, consoleLog, kept) => {
      const { server, load } = beforeStart('/', { production });
      server.on('config.json', { server: 'http://hr/', consoleLog });
      await load();
      expect(console.log === plainLog).toBe(kept);
    },
  );
});

describe('the configuration after start-up', () => {
  it.each([
    [' http://hr ', 'http://hr/', 'token'],
    ['https://other/', 'https://other/', null],
    ['hr.pt/app ', 'https://hr.pt/app/', null],
    ['HTTPS://HR.PT', 'https://HR.PT/', null],
  ])('checks "%s" at %s, with the token: %s', async (typed, address, token) => {
    const { server, config } = setUpClient();
    localStorage['jwt'] = 'token';
    server.on(`${address}check_kel_server`, CHECK);
    const result = vi.fn();
    config.getServerStatus(typed).subscribe(result);
    await settle();
    expect(result).toHaveBeenCalledExactlyOnceWith(address);
    expect(server.requests[0].headers.get('Authorization')).toBe(token);
  });

  it("drops a former server's late configuration", async () => {
    const { server, config } = setUpClient({ api: undefined });
    server.on('http://hr/', uiConfig({ api: 'http://hr/api/' }));
    const loading = config.loadConfigServer();
    config.setConfigValue('server', 'http://other/');
    expect(await loading).toBe(false);
    expect(config.getConfigValue('api')).toBeUndefined();
  });

  it('announces a new server and a new language at once, and nothing else', () => {
    const { config } = setUpClient();
    const heard: string[] = [];
    config.getConfigServerChange().subscribe((value) => heard.push(`server ${value}`));
    config.getConfigLocaleChange().subscribe((value) => heard.push(`locale ${value}`));
    for (const key of ['client', 'locale', 'server']) config.setConfigValue(key, 'x');
    expect(heard).toEqual(['locale x', 'server x']);
  });
});
