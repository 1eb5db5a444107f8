import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { httpError, ok, refused, setUpClient, settle, shownMessage } from '@testing/test-client';
import { HttpApiService } from './http-api-service';

function open(values = {}) {
  const { server, config } = setUpClient(values);
  const api = TestBed.inject(HttpApiService);
  const get = (...args: Parameters<typeof api.get>) => firstValueFrom(api.get(...args));
  return { server, config, api, get };
}

describe('HttpApiService', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['a/{client}/{source}/{lang}/{client}', {}, 'http://hr/a/a$&/app/pt/{client}'],
    ['http://other/x?y=1', { a: 1, b: undefined }, 'http://other/x?y=1&a=1&b=undefined'],
    ['p', { a: ['x y', '&'], none: [], c: '' }, 'http://hr/p?a=x%20y&a=%26&&c='],
    ['p', [{ a: 1 }, { a: 2 }], 'http://hr/p?a=1&a=2'],
  ])('sends %s with %j to %s', async (path, params, address) => {
    const { server, get } = open({ client: 'a$&' });
    await get(path, params, { quiet: true });
    expect(server.requests[0].urlWithParams).toBe(address);
  });

  it('puts a relative server in front of a path once', async () => {
    const { server, api, get } = open({ server: '/hr/' });
    await get(api.addressOf('p'));
    expect(server.requests[0].url).toBe('/hr/p');
  });

  const file = (content: object) =>
    new Blob([JSON.stringify(content)], { type: 'application/json' });

  it.each([
    ['a procedure', { status: '1', mensagem: [{ A: 1 }] }, 1, [{ A: 1 }]],
    ['a refusal', { status: '-1', mensagem: ['Não'] }, -1, ['Não']],
    ['a plain document', { view: {} }, 3, [{ view: {} }]],
    ['a failure without a list', { status: 0 }, -3, [{ status: 0 }]],
    ['an HTTP error', httpError(500), -2, [expect.stringContaining('erro 500')]],
    ['a refused download', file(refused('Não')), 0, ['Não']],
    ['a downloaded JSON file', file({ a: 1 }), 3, [expect.any(Blob)]],
  ])('reads %s', async (_, reply, status, message) => {
    const { server, get } = open({ api: undefined });
    server.on('p', reply);
    expect(await get('p')).toMatchObject({ status, message });
  });

  it('shows a warning line by line, but not the session token in it', async () => {
    const { server, get } = open();
    server.on('p', { status: 0, message: ['Um', { a: 'Dois', jwt: 't1', b: 'Três' }] });
    await get('p');
    expect(await shownMessage()).toBe('Um\nDois\nTrês');
  });

  const told = expect.stringContaining('erro 503');
  it.each([
    ['shows the refusal of a read', refused('Não'), { write: false }, 'Não'],
    ['forgets the failure of a read', httpError(503), { write: false }, ''],
    [
      'shows the failure of a download',
      httpError(503),
      { write: false, responseType: 'blob' },
      told,
    ],
    ['shows the failure of a write', httpError(503), { write: true }, told],
  ] as const)('while the page is hidden, %s', async (_, reply, options, shown) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    const { server, get } = open();
    server.on('p', reply);
    await get('p', {}, options);
    expect(await shownMessage()).toEqual(shown);
  });

  it('signals a lost session without a message', async () => {
    const { server, api, get } = open();
    const lost = vi.fn();
    api.getUnauthorizedObs().subscribe(lost);
    server.on('p', { ...refused('Missing authentication'), id: 401 });
    await get('p');
    expect(lost).toHaveBeenCalledOnce();
    expect(await shownMessage()).toBe('');
  });

  it('reports an error without its passwords instead of showing it, unless quiet', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { server, api, get } = open();
    api.reportsErrors = true;
    server.on('p', refused('ORA-1', -1));
    await firstValueFrom(api.post('p', { user: 'ana', oldPass: 'secret' }));
    await get('p?PASS=secret', { user: 'ana', password: 'secret' });
    await get('p', {}, { quiet: true });

    expect(report).toHaveBeenCalledTimes(2);
    for (const [, error] of report.mock.calls) {
      expect(error.name).toBe('OracleError');
      expect(error.stack).toContain('ana');
      expect(error.stack).not.toContain('secret');
    }
    expect(await shownMessage()).toBe('');
  });

  it.each([
    ['p', 'ORA-1'],
    ['auth/acme/app/login', ''],
  ])('until errors are reported, shows that of %s as "%s"', async (path, shown) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { server, get } = open();
    server.on(path, refused('ORA-1', -1));
    await get(path);
    expect(await shownMessage()).toBe(shown);
  });

  it.each([
    ['read', {}, httpError(0), 3],
    ['read', { responseType: 'blob' }, httpError(502), 3],
    ['read', { heavy: true }, httpError(503), 3],
    ['read', {}, httpError(504), 3],
    ['read', {}, httpError(500), 1],
    ['read', {}, httpError(200), 1],
    ['read', {}, refused(), 1],
    ['get', {}, httpError(0), 1],
    ['get', { write: true }, httpError(0), 1],
    ['post', {}, httpError(503), 1],
    ['post', { heavy: true }, httpError(0), 1],
    ['post', { write: false }, httpError(503), 3],
    ['put', {}, httpError(502), 1],
    ['delete', {}, httpError(0), 1],
  ] as const)(
    'sends a %s with %j that ends in %j %i times',
    async (method, options, reply, times) => {
      const { server, api } = open({ api: '' });
      server.on('p', reply);
      expect(
        (await firstValueFrom(api[method]('p', {}, options as never))).status,
      ).toBeLessThanOrEqual(0);
      expect(server.requests).toHaveLength(times);
    },
  );

  it('shows no message if a read succeeds when it is repeated', async () => {
    const { server, api } = open({ api: '' });
    server.on('p', () => (server.requests.length < 3 ? httpError(0) : ok('a')));
    expect(await firstValueFrom(api.read('p'))).toMatchObject({ status: 1, message: ['a'] });
    expect(await shownMessage()).toBe('');
  });

  it('does not repeat a read for a closed screen or another server, or after a long wait', async () => {
    const { server, config, api } = open({ api: '' });
    server.on('left', () => (asked.unsubscribe(), httpError(0)));
    const asked = api.read('left').subscribe();
    server.on('moved', () => (config.setConfigValue('server', 'http://b/'), httpError(0)));
    api.read('moved').subscribe();
    await settle();
    server.on('silent', () => new Promise(() => {}));
    server.on('slow', () => new Promise((fail) => setTimeout(fail, 60_000, httpError(504))));
    vi.useFakeTimers();
    api.read('silent').subscribe();
    api.read('slow', {}, { heavy: true }).subscribe();
    await vi.advanceTimersByTimeAsync(200_000);
    vi.useRealTimers();
    expect(server.requests).toHaveLength(4);
  });

  it('sends the stored token, "jwt" before "cookie"', async () => {
    const { server, get } = open();
    server.on('p', ok());
    localStorage.setItem('cookie', 'c1');
    await get('p');
    localStorage.setItem('jwt', 't1');
    await get('p');
    expect(server.requests.map((r) => r.headers.get('Authorization'))).toEqual(['c1', 't1']);
  });
});
