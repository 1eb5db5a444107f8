import { provideLocationMocks } from '@angular/common/testing';
import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, withRouterConfig, type Routes } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { firstValueFrom } from 'rxjs';
import english from '../../app/viewconfigs/en/geral.viewconfig.json';
import portuguese from '../../app/viewconfigs/pt/geral.viewconfig.json';
import { AuthService } from '@core/auth/auth-service';
import { AuthzService } from '@core/authz/authz-service';
import type { ConfigValues } from '@core/config/config-values';
import { HttpApiService } from '@core/http/http-api-service';
import { UnsavedForms } from '@core/unsaved-forms';
import { DeviceFiles } from '@device/device-files';
import { KelNgDateService } from '@framework/dates/date-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { KelNgUtilsModule } from '@framework/view-config/utils-module';
import { httpError, ok, refused, settle, setUpClient, shownMessage } from '@testing/test-client';
import { lateReply } from '@testing/test-views';
import { LIKELY_FIRST_ROUTE } from '../environment';
import { AppSuiteMobile } from './portal';

@Component({ selector: 'test-record', template: '' })
class Screen {
  constructor() {
    inject(KelColaboradorService).showColabAutocompleteVisble();
  }
}

/** Sends a request when it's created, and shows the reply's message. */
@Component({ selector: 'test-early', template: '{{ answer() }}' })
class EarlyScreen {
  readonly answer = signal<unknown>('');
  constructor() {
    const reply = inject(HttpApiService).get('early');
    reply.subscribe(({ message }) => this.answer.set(message[0]));
  }
}

const MENU = [
  { name: 'me', label: 'Eu', route: 'Me', order: 1, type: '9', visible: true },
  { name: 'team', label: 'Equipa', route: 'Team', order: 2, atomo: 'TEAM', visible: true },
];

const calm = () => settle().then(settle).then(settle);
const areas = () =>
  [...document.querySelectorAll('.rail button')].map((button) => button.getAttribute('aria-label'));
const badge = () =>
  document.querySelector('.mat-badge:not(.mat-badge-hidden) .mat-badge-content')?.textContent;

async function setUp(values: ConfigValues = {}, routes: Routes = []) {
  const children = [{ path: 'Me', component: Screen }, ...routes];
  const { server, config } = setUpClient({ uiConfigs: true, instSigla: 'ACME', ...values }, [
    provideRouter(
      [
        { path: 'fenwa', component: AppSuiteMobile, children },
        { path: 'login', children: [] },
      ],
      withRouterConfig({ onSameUrlNavigation: 'reload' }),
    ),
    provideLocationMocks(),
    { provide: LIKELY_FIRST_ROUTE, useValue: 'Early' },
    KelNgUtilsModule.forRoot([{ viewName: 'Tarvelo', path: './pt/general.json' }]),
  ]);
  const auth = TestBed.inject(AuthService);
  TestBed.inject(KelNgViewConfigService).setAppName('Tarvelo');
  const isBoss = () => Number(auth.getAuthUser().userId === 2);
  server
    .on('', ok())
    .on('get_manager_all', ok({ EMPLOYEES: '' }))
    .on('get_wfui_info', () => ok({ ActPend: 3 * isBoss() }))
    .on('funcionalidades', () => ok({ TEAM: isBoss(), VORMI_SUPER_USER: isBoss() }))
    .on('menu-mobile', { menu: MENU })
    .on('/pt/general', portuguese)
    .on('/en/general', english);
  const harness = await RouterTestingHarness.create();

  async function signIn(userId: number, lang = 'PT') {
    await harness.navigateByUrl('/login');
    auth.unsetAuthUser();
    await auth.setAuthUser({ userId, userCode: `100${userId}`, lang });
    const portal = await harness.navigateByUrl('/fenwa', AppSuiteMobile);
    await calm();
    return portal;
  }
  return { server, config, auth, signIn };
}

describe('the portal', () => {
  it.each([
    ['EN', 'pt', 'en', english.view.logout.label],
    ['0', 'EN', 'en', english.view.logout.label],
    ['ES', 'en', 'en', english.view.logout.label],
    ['ES', 'fr', 'pt', portuguese.view.logout.label],
    ['', undefined, 'pt', portuguese.view.logout.label],
  ])('opens for a user with %j, configured with %j, in %s', async (lang, locale, shown, text) => {
    const { config, auth, server, signIn } = await setUp({ locale });
    await TestBed.inject(KelNgViewConfigService).loadInterface('Tarvelo');
    await signIn(7, lang);
    expect(config.getConfigValue('locale')).toBe(shown);
    expect(auth.getAuthOptionsVal('labelLogout')).toBe(text);
    expect(server.requestsTo('save_lang')).toEqual([]);
  });

  it.each([
    ['a failure', httpError(0), 2],
    ['a refusal', refused(), 1],
  ])(
    'after %s, requests date mask and employees again only if that may help',
    async (_, reply, times) => {
      const { server, signIn } = await setUp();
      const reads = ['FW_DATE_MASK', 'get_manager_all'];
      for (const part of reads) server.on(part, reply);
      await signIn(7);
      const before = reads.map((part) => server.requestsTo(part).length - 1);
      server
        .on('FW_DATE_MASK', ok({ valor: 'DD-MM-YYYY' }))
        .on('get_manager_all', ok({ EMPLOYEES: '' }));
      for (const visit of [1, 2]) {
        await TestBed.inject(Router).navigateByUrl(`/fenwa/Me?visit=${visit}`);
        await calm();
      }
      expect(reads.map((part, at) => server.requestsTo(part).length - before[at])).toEqual([
        times,
        times,
      ]);
    },
  );

  it('opens although its reads have failed, and repeats them at the next navigation', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { server, auth, signIn } = await setUp();
    TestBed.inject(KelNgViewConfigService).setValidatorsPath('./pt/validators.json');
    const row = { name: 'own', label: 'Nosso', route: 'Own', order: 3, visible: true };
    const replies: [string, object][] = [
      ['/pt/general', portuguese],
      ['general=', ok()],
      ['validators', ok()],
      ['validators.json', { list: [{ type: 'required', errorMessage: 'Obrigatório' }] }],
      ['funcionalidades', ok({ TEAM: 1, VORMI_SUPER_USER: 1 })],
      ['tipo/M', ok(row)],
      ['get_wfui_info', ok({ ActPend: 47 })],
    ];
    const state = () => [
      areas(),
      auth.getAuthUser().hasSuperAccess,
      badge(),
      auth.getAuthOptionsVal('labelLogout'),
      KelNgValidatorsService.getValidatorErrorMessage('required'),
    ];
    for (const [part] of replies) server.on(part, httpError(503));
    await signIn(2);
    expect(state()).toEqual([['Eu'], false, undefined, 'Terminar sessão', undefined]);

    const visit = async (times: number) => {
      await TestBed.inject(Router).navigateByUrl(`/fenwa/Me?visit=${times}`);
      await calm();
    };
    await visit(1);
    for (const [part, reply] of replies) server.on(part, reply);
    await visit(2);
    expect(state()).toEqual([
      ['Eu', 'Equipa', 'Nosso'],
      true,
      '47',
      'Terminar sessão',
      'Obrigatório',
    ]);
    const sent = server.requests.length;
    await visit(3);
    expect(server.requests.length).toBe(sent);
  });

  it("keeps the organisation's texts after a switch of identity", async () => {
    const { server, auth, signIn } = await setUp();
    server.on('pv_geral=Y', ok({ view: { logout: { label: 'Sair' } } }));
    await signIn(2);
    await auth.setAuthUser({ userId: 1, userCode: '1001' });
    await calm();
    const view = await TestBed.inject(KelNgViewConfigService).loadInterface('Tarvelo');
    expect([auth.getAuthOptionsVal('labelLogout'), view?.view['logout'].label]).toEqual([
      'Sair',
      'Sair',
    ]);
    expect(server.requestsTo('pv_geral=Y').length).toBe(3);
  });

  it("removes the phone's pictures when it opens and when its user leaves", async () => {
    const { auth, signIn } = await setUp();
    const remove = vi.spyOn(TestBed.inject(DeviceFiles), 'removePictures');
    await signIn(7);
    auth.unsetAuthUser();
    expect(remove).toHaveBeenCalledTimes(2);
  });

  it('sends its requests together, and opens without the count and the languages', async () => {
    const { server, signIn } = await setUp();
    const needed = ['get_specs', 'get_validators', 'FW_DATE_MASK', 'funcionalidades', 'tipo/M'];
    const others = ['get_wfui_info', 'FW_UI_CONFIG_LANGS'];
    let answer!: (reply: object) => void;
    const late = new Promise((resolve) => (answer = resolve));
    for (const part of needed) server.on(part, late);
    for (const part of others) server.on(part, new Promise(() => {}));

    const portal = await signIn(7);
    const unsent = [...needed, ...others].filter((part) => !server.requestsTo(part).length);
    expect(unsent).toEqual(others);
    expect(portal.loaded()).toBe(false);
    answer(ok());
    await calm();
    expect(TestBed.inject(Router).url).toBe('/fenwa/Me');
    expect(['tipo/M', ...others].map((part) => server.requestsTo(part).length)).toEqual([1, 1, 1]);
  });

  it('renders its layout hidden, and starts no screen before the date mask has loaded', async () => {
    const { server, signIn } = await setUp();
    const mask = lateReply<object>();
    server.on('FW_DATE_MASK', mask.reply);
    const portal = await signIn(7);
    // `Screen` shows the picker when it's created, so this tells whether it has started.
    const state = () => [!!document.querySelector('.unseen .rail'), portal.isUsersAcVisible()];
    expect(state()).toEqual([true, false]);
    mask.answer(ok());
    await calm();
    expect(state()).toEqual([false, true]);
  });

  it.each([
    ['gets its reply once the date mask has loaded', 'Early', ['Recusado', 'Recusado']],
    ['is replaced by another one, and shows no message', 'Me', [undefined, '']],
  ])('starts the likely first screen at once, which %s', async (_, route, end) => {
    const early = { path: 'Early', component: EarlyScreen, data: { startsWithoutMask: true } };
    const { server, signIn } = await setUp({}, [early]);
    const [menu, mask] = [lateReply<object>(), lateReply<object>()];
    server.on('menu-mobile', menu.reply).on('FW_DATE_MASK', mask.reply).on('early', refused());
    const shown = async () => [
      document.querySelector('test-early')?.textContent,
      await shownMessage(),
    ];
    await signIn(7);
    menu.answer({ menu: [{ ...MENU[0], route }] });
    await calm();
    expect([server.requestsTo('early').length, await shown()]).toEqual([1, [undefined, '']]);

    mask.answer(ok());
    await calm();
    expect([TestBed.inject(Router).url, await shown()]).toEqual([`/fenwa/${route}`, end]);
  });

  it('reads a lost date mask again, and starts no screen without it', async () => {
    const { server, signIn } = await setUp();
    server.on('FW_DATE_MASK', httpError(500));
    const portal = await signIn(7);
    expect(portal.isUsersAcVisible()).toBe(false);
    server.on('FW_DATE_MASK', ok({ valor: 'DD-MM-YYYY' }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await calm();
    expect([KelNgDateService.getDateStr('1985-03-05'), portal.isUsersAcVisible()]).toEqual([
      '05-03-1985',
      true,
    ]);
  });

  it.each([
    ['another entry', MENU, '/fenwa/Me'],
    ['that screen', [{ ...MENU[0], atomo: 'TEAM' }], '/fenwa'],
  ])(
    'opens its first screen only if that is certain, while the right to %s is unknown',
    async (_, menu, address) => {
      const { server, signIn } = await setUp();
      server.on('menu-mobile', { menu });
      server.on('funcionalidades', ({ body }) =>
        JSON.stringify(body).includes('TEAM') ? new Promise(() => {}) : ok({}),
      );
      await signIn(7);
      expect([TestBed.inject(Router).url, areas()]).toEqual([address, []]);
    },
  );

  it('stops refreshing the rights when it is left', async () => {
    const { server, signIn } = await setUp({ authzTimer: 30 });
    await signIn(7);
    await TestBed.inject(Router).navigateByUrl('/login');
    const asked = server.requestsTo('funcionalidades').length;
    vi.useFakeTimers();
    TestBed.inject(AuthzService).observableTimer();
    await vi.advanceTimersByTimeAsync(62_000);
    vi.useRealTimers();
    expect(server.requestsTo('funcionalidades')).toHaveLength(asked);
  });

  it('leaves nothing of one user to the next', async () => {
    const { server, config, auth, signIn } = await setUp();
    await signIn(2, 'EN');
    expect([areas(), auth.getAuthUser().hasSuperAccess]).toEqual([['Eu', 'Equipa'], true]);
    TestBed.inject(KelColaboradorService).setColaborador('1002');

    await signIn(7, '0');
    expect([areas(), auth.getAuthUser().hasSuperAccess]).toEqual([['Eu'], false]);
    expect(config.getLanguage()).toBe('pt');
    expect(server.requestsTo('get_specs').at(-1)?.url).toContain('pv_cad_nre&parr_values=1007&');
  });

  it('reads every right again after a switch of identity, and leaves the picker visible', async () => {
    const { auth, signIn } = await setUp({ authzTimer: 30 });
    const portal = await signIn(2);
    await auth.setAuthUser({ userId: 1, userCode: '1001' });
    await calm();
    expect(areas()).toEqual(['Eu']);
    expect(auth.getAuthUser()).toMatchObject({ info: '1001', actPend: 0 });
    expect(badge()).toBe('0');
    expect(portal.isUsersAcVisible()).toBe(true);
  });

  it('reads menu, rights and count again after a sign-in over it on a later day', async () => {
    const { auth, server, signIn } = await setUp();
    const shown = () => [areas(), auth.getAuthUser().hasSuperAccess, badge()];
    await signIn(2);
    expect(shown()).toEqual([['Eu', 'Equipa'], true, '3']);
    TestBed.inject(UnsavedForms).add({ isUnsaved: () => true });
    server
      .on('record', { status: 0, id: 401, message: ['Missing authentication'] })
      .on('auth/', ok({ userId: 2, userCode: '1002', lang: 'PT' }))
      .on('funcionalidades', ok({ TEAM: 0 }))
      .on('get_wfui_info', ok({ ActPend: 5 }));
    vi.setSystemTime(Date.now() + 86_400_000);
    await firstValueFrom(TestBed.inject(HttpApiService).get('record'));
    await calm();
    expect(auth.held()).toBe(true);
    await firstValueFrom(auth.login('ana', 'x'));
    await calm();
    expect(shown()).toEqual([['Eu'], false, '5']);
  });

  it('stores and shows another of the offered languages', async () => {
    const { server, auth, signIn } = await setUp();
    server.on('FW_UI_CONFIG_LANGS', ok({ nome: 'FW_UI_CONFIG_LANGS', valor: 'EN,PT' }));
    const portal = await signIn(7);
    expect(portal.availableLocales()).toEqual(['en', 'pt']);
    void portal.changeLanguage('pt');
    void portal.changeLanguage('en');
    await calm();
    expect(server.requestsTo('save_lang').map(({ url }) => url)).toEqual([
      'http://hr/user_mng_json.save_lang_preference?pv_language=EN',
    ]);
    expect(auth.getAuthOptionsVal('labelLogout')).toBe(english.view.logout.label);
    expect(server.requestsTo('/en/menu-mobile')).toHaveLength(1);
  });

  it.each([
    [[], '/fenwa/Me'],
    [[{ path: 'FluxosTrabalho', component: Screen }], '/fenwa/FluxosTrabalho'],
  ])('leads from the badge to the approvals only in a build with them', async (routes, address) => {
    const { signIn } = await setUp({}, routes);
    await signIn(2);
    document.querySelector<HTMLElement>('[aria-label="Aprovações pendentes: 3"]')!.click();
    await calm();
    expect(TestBed.inject(Router).url).toBe(address);
  });
});
