import type { HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { ok, refused, settle, setUpClient, shownMessage } from '@testing/test-client';
import { AuthzService } from './authz-service';

const codesOf = (request: HttpRequest<unknown>) =>
  (request.body as { funcionalidades: string[] }).funcionalidades;

function setUp() {
  const { server } = setUpClient();
  const grants: Record<string, unknown> = { A: 1, B: 0, C: '1' };
  server.on('funcionalidades', (request) =>
    ok(Object.fromEntries(codesOf(request).map((code) => [code, grants[code]]))),
  );
  const authz = TestBed.inject(AuthzService);
  const ask = (codes: string[], force?: boolean) => firstValueFrom(authz.getAuthz(codes, force));
  return { server, authz, ask, sent: () => server.requests.map(codesOf) };
}

describe('AuthzService', () => {
  afterEach(() => vi.useRealTimers());

  it('grants a right only for the number 1, and requests only codes that it lacks', async () => {
    const { server, authz, ask, sent } = setUp();
    await ask(['A', 'B']);
    await firstValueFrom(authz.loadAuthz([{ parr_vld_name: 'B' }, { parr_vld_name: 'C' }]));
    await firstValueFrom(authz.loadAuthz({ parr_vld_name: 'A' }));

    expect(['A', 'B', 'C', 'D'].filter((code) => authz.hasAccess(code))).toEqual(['A']);
    expect(sent()).toEqual([['A', 'B'], ['C'], []]);
    expect(server.requests[0].url).toBe('http://hr/api/authz/acme/app/utilizador/funcionalidades');
  });

  it('replaces the profile only when a forced reply arrives, and not after a failure', async () => {
    const { server, authz, ask } = setUp();
    await ask(['A', 'B']);
    const forced = ask(['B'], true);
    expect(authz.hasAccess('A')).toBe(true);
    expect(await forced).toEqual({ B: 0 });
    server.on('funcionalidades', { error: 'Bad gateway' });
    expect(await ask(['B'], true)).toMatchObject({ B: 0 });
  });

  it('adds no right after a failure, but counts as loaded', async () => {
    const { server, authz, ask } = setUp();
    server.on('funcionalidades', refused());
    expect(await ask(['A'])).toEqual({});
    expect(authz.isAuthzLoaded()).toBe(true);
  });

  it('shows a message if a reply lacks the rights, and requests them again', async () => {
    const { server, authz, ask, sent } = setUp();
    server.on('funcionalidades', { error: 'Bad gateway' });
    await ask(['A']);
    expect(await shownMessage()).toContain('Não foi possível carregar os dados');
    expect(authz.hasUnknownRight(['A'])).toBe(true);
    await ask(['A']);
    expect(sent()).toEqual([['A'], ['A']]);
  });

  it('asks anew when the profile was emptied while a reply was under way', async () => {
    const { server, authz, ask } = setUp();
    let answer!: (reply: unknown) => void;
    server.on('funcionalidades', () => new Promise((resolve) => (answer = resolve)));
    const asked = ask(['A', 'B']);
    await settle();

    authz.clrAuthzProfile();
    server.on('funcionalidades', ok({ A: 0, B: 1 }));
    const granted: boolean[] = [];
    authz.onAuthzProfileChange().subscribe(() => granted.push(authz.hasAccess('A')));
    answer(ok({ A: 1, B: 0 }));

    expect(await asked).toEqual({ A: 0, B: 1 });
    expect(granted).toEqual([false]);
  });

  it('with `setTimer`, refreshes the rights on a single timer', async () => {
    vi.useFakeTimers();
    const { server, authz, ask, sent } = setUp();
    authz.setTimer(3);
    await ask(['A']);
    await ask(['A']);
    await vi.advanceTimersByTimeAsync(1000);
    await ask(['A']);
    await vi.advanceTimersByTimeAsync(5999);
    expect(sent()).toEqual([['A'], []]);

    server.on('funcionalidades', refused());
    await vi.advanceTimersByTimeAsync(1 + 7000);
    expect(sent()).toEqual([['A'], [], ['A'], ['A']]);

    authz.setTimer(0);
    await vi.advanceTimersByTimeAsync(7000);
    expect([sent().length, authz.hasAccess('A')]).toEqual([4, true]);
  });
});
