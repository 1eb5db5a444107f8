import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth-service';
import type { ConfigValues } from '@core/config/config-values';
import { HttpApiService } from '@core/http/http-api-service';
import { MessageBar } from '@core/message-bar/message-bar';
import {
  httpError,
  ok,
  refused,
  setUpClient,
  settle,
  shownMessage,
  TEST_ENV,
} from '@testing/test-client';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { AppInfo } from '@framework/frame/toolbar/app-info';
import type { ErrorReport } from './error-report';
import { ErrorsService } from './errors-service';
import { KelNgUiErrorsModule } from './errors-module';

const failure = (stack: string, more: object = {}) =>
  Object.assign(new Error('outer'), { stack }, more);

function start(values: ConfigValues = {}) {
  const consoleError = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { server } = setUpClient(values, [KelNgUiErrorsModule.forRoot()]);
  server.on('errors/', { ...ok(), id: 77 });
  const toolbar = TestBed.inject(ToolbarService);
  toolbar.setAppInfo({ name: 'Tarvelo', version: '3.20.0' } as AppInfo);
  toolbar.setLoadState(true);
  const reports = async () => {
    await settle();
    return server.requestsTo('/value').map(({ body }) => body as ErrorReport);
  };
  return { server, toolbar, consoleError, reports };
}

describe('error reports', () => {
  const original = console.error;
  afterEach(() => (console.error = original));

  it('posts an error that Angular catches, and shows its number', async () => {
    const { server, toolbar, reports } = start({ schema: 'PROD' });
    toolbar.setHeaderLocation({ name: 'Pessoal', route: '/fenwa/Pessoal', group: '', order: 2 });
    TestBed.inject(ErrorHandler).handleError(new TypeError('x is no function'));

    expect(await reports()).toEqual([
      {
        message: 'x is no function',
        stack: expect.stringMatching(/^TypeError: x.*\n\nError occurred at \S+\.\d{3}Z$/s),
        location: '/fenwa/Pessoal',
        app: 'Tarvelo v3.20.0',
        schema: 'PROD',
        origin: location.origin,
        type: 'TypeError',
        agent: navigator.userAgent,
        user: '-1',
      },
    ]);
    expect(server.requests[0].url).toBe('http://hr/api/errors/acme/app/pt/value');
    expect(await shownMessage()).toMatch(/Erro inesperado do sistema\.\n.* 77,/);
  });

  it.each([
    ['a failed call', failure('Error: down', { name: 'HttpError' }), 'UnknownError', 'outer'],
    ['a named error', failure('XError: x', { name: 'OracleError' }), 'OracleError', 'outer'],
    [
      'a promise',
      failure('Error: y', { rejection: new RangeError('inner') }),
      'RangeError',
      'inner',
    ],
    ['a promise without stack', failure('Error: y', { rejection: 'no' }), 'UnknownError', 'outer'],
  ])('reports the type and message of %s', async (_, error, type, message) => {
    const { reports } = start();
    console.error('label', error);
    expect(await reports()).toMatchObject([{ type, message, location: '/' }]);
  });

  it.each([
    ['write', 'is stored', /pode ter chegado.*\n.*\n.* 77,/],
    ['write', 'fails too', /pode ter chegado/],
    ['read', 'is stored', /Verifique a ligação e tente de novo\.$/],
    ['read', 'fails too', /Verifique a ligação/],
  ])('shows a message for a %s without reply, if its report %s', async (call, report, told) => {
    const { server, reports } = start();
    server.on('call', httpError(0));
    if (report === 'fails too') server.on('errors/', httpError(0));
    TestBed.inject(HttpApiService)
      .get('call', {}, { write: call === 'write' })
      .subscribe();
    await reports();
    expect(await shownMessage()).toMatch(told);
  });

  it("shows its number below the screen's own message", async () => {
    const { reports } = start();
    console.error('', failure('Error: x'));
    TestBed.inject(MessageBar).show({ message: 'O formulário não abriu', status: -1 });
    await reports();
    expect(await shownMessage()).toMatch(/^O formulário não abriu\nErro inesperado.*\n.* 77,/);
  });

  it('reports a refused sign-in, and leaves the message to the form', async () => {
    const { server, reports } = start();
    server.on('login', refused('Senha errada', -1));
    TestBed.inject(AuthService).login('ana', 'Segredo1').subscribe();
    const [{ stack }] = await reports();
    expect(stack).not.toContain('Segredo1');
    expect(await shownMessage()).toBe('');
  });

  it('drops what is no error, and a lost session', async () => {
    const { server, reports } = start();
    console.error(new Error('first value'), 'a text');
    server.on('call', refused('Missing authentication', -1));
    TestBed.inject(HttpApiService).get('call').subscribe();
    expect(await reports()).toEqual([]);
  });

  it.each([404, 500, 502, 503, 504])(
    'shows a message for a read that gets HTTP %i, and reports nothing',
    async (code) => {
      const { server, reports } = start();
      server.on('call', httpError(code));
      TestBed.inject(HttpApiService).get('call').subscribe();
      expect(await reports()).toEqual([]);
      expect(await shownMessage()).toBe(
        `Não foi possível concluir a operação (erro ${code}). Tente mais tarde.`,
      );
    },
  );

  it.each<[string, ConfigValues, boolean]>([
    ['in development', { env: { ...TEST_ENV, production: false } }, true],
    ['without an address for reports', { api: undefined }, true],
    ['with "node", which needs no API base', { api: undefined, services: 'node' }, false],
  ])('whether the console stays unchanged %s', (_, values, isLeftAlone) => {
    const { consoleError } = start(values);
    expect(console.error === consoleError).toBe(isLeftAlone);
  });

  it.each([
    ['another version', '<script src="main-2.js">', 'Gravado\nHá uma nova versão'],
    ['the same page', '<script src="main-1.js">', 'Gravado\nNão foi possível abrir este ecrã'],
    ['no answer', undefined, 'Gravado\nNão foi possível abrir este ecrã'],
  ])(
    'says, below a success message, that some code could not be loaded: %s',
    async (_, page, told) => {
      const script = document.body.appendChild(document.createElement('script'));
      Object.assign(script, { type: 'module' }).setAttribute('src', 'main-1.js');
      const ask = vi.fn(() =>
        page ? Promise.resolve(new Response(page)) : Promise.reject(Error()),
      );
      vi.stubGlobal('fetch', ask);
      onTestFinished(() => (script.remove(), void vi.unstubAllGlobals()));
      const { reports } = start();
      TestBed.inject(MessageBar).show({ message: 'Gravado', status: 1 });

      const handler = TestBed.inject(ErrorHandler);
      handler.handleError(
        new TypeError('Failed to fetch dynamically imported module: http://a/b.js'),
      );
      handler.handleError(Object.assign(new Error('NG0750'), { code: -750 }));
      expect(await reports()).toEqual([]);
      expect(await shownMessage()).toContain(told);
    },
  );

  it('reports a fault that repeats once, and a failed call each time', async () => {
    const { reports } = start();
    for (let round = 0; round < 2; round++) {
      TestBed.inject(ErrorHandler).handleError(failure('TypeError: cannot draw'));
      console.error('down', failure('Error: down'));
    }
    const types = (await reports()).map(({ type }) => type);
    expect(types).toEqual(['TypeError', 'UnknownError', 'UnknownError']);
  });

  it.each([
    [[5, 6], 'TypeError', 'POST', '', { ids: [5, 6] }],
    [[5], 'A&id=1#', 'DELETE', '?type=A%26id%3D1%23', null],
    [[5], '', 'DELETE', '?id=5', null],
  ])('deletes %j of type "%s" by %s %s', async (ids, type, method, query, body) => {
    const { server } = start();
    TestBed.inject(ErrorsService).del(ids, type).subscribe();
    await settle();
    const url = `http://hr/api/errors/acme/app/pt${query}`;
    expect(server.requests).toMatchObject([{ method, url, body }]);
  });
});
