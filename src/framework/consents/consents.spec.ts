import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import type { ConfigValues } from '@core/config/config-values';
import { provideViews } from '@framework/view-config/view-registry';
import { httpError, ok, refused, settle, setUpClient } from '@testing/test-client';
import { lateReply, openScreen } from '@testing/test-views';
import { KelNgUiRgpdAdmin } from './admin/rgpd-admin';
import { KelNgUiRgpdForm } from './form/rgpd-form';
import { RgpdDownloadParams } from './rgpd-records';
import { RgpdService } from './rgpd-service';
import { KelNgUiRgpdUser } from './user/rgpd-user';

const FIELD = { label: 'Campo', visible: true, editable: true, type: '2' };
const VIEW = {
  view: { msgNoData: { label: 'Nada' }, labelPendConsents: { label: 'por dar' } },
  edit: { titleCons: FIELD, dtIni: FIELD, dtFim: FIELD, tipoUsuario: FIELD, text: FIELD },
};

function setUp(values: ConfigValues = {}) {
  const views = ['User', 'Admin', 'Form'].map((name) => ({
    viewName: `UiRgpd${name}`,
    path: './pt/view.json',
  }));
  const client = setUpClient(values, [provideRouter([]), provideViews(views)]);
  client.server.on('view.json', VIEW).on('setConsentSession', ok());
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  return { ...client, rgpd: TestBed.inject(RgpdService) };
}

const shownText = () => document.body.textContent;

describe("the user's screen", () => {
  it.each([
    ['refused', refused()],
    ['lost', httpError(0)],
    ['not confirmed', null],
  ])('undoes a consent that was %s, and ignores a second tap', async (_, failure) => {
    const { server } = setUp();
    const { reply, answer } = lateReply();
    server.on('/consents', (request) =>
      request.method === 'GET'
        ? ok([{ title: 'A' }, { title: 'B', detalhe: { id: 3 } }])
        : request.url.endsWith('Session')
          ? ok()
          : reply,
    );
    await openScreen(KelNgUiRgpdUser);
    const toggle = document.querySelector('[role=switch]') as HTMLElement;
    toggle.click();
    toggle.click();
    await settle();
    expect(toggle.getAttribute('aria-checked')).toBe('true');

    answer(failure);
    await settle();
    const sent = server.requests.filter(({ url }) => url.endsWith('/consents'));
    expect(sent.map(({ body }) => body)).toEqual([{ id: '3', userId: '7', valid: '1' }]);
    expect(toggle.getAttribute('aria-checked')).toBe('false');
    expect(shownText()).toContain('1 por dar');
  });

  it('shows a consent that was stored although no reply came, and keeps the focus', async () => {
    const { server } = setUp();
    let stored = {};
    server.on('/consents', httpError(504)).on('setConsentSession', ok());
    server.on('consents/list', () => ok({ title: 'A', detalhe: { id: 3, ...stored } }));
    await openScreen(KelNgUiRgpdUser);
    const toggle = document.querySelector('[role=switch]') as HTMLElement;
    toggle.focus();
    stored = { consent_given_date: '20260301' };
    // The consent session was opened when the screen started, so a refusal changes nothing now.
    server.on('setConsentSession', refused());
    toggle.click();
    await settle();
    await settle();
    expect(toggle.getAttribute('aria-checked')).toBe('true');
    expect(document.activeElement).toBe(toggle);
  });
});

it.each([
  ['setConsentSession', refused(), 'Nada'],
  ['setConsentSession', httpError(500), 'Não foi possível carregar'],
  ['consents/list', ok(), 'Nada'],
  ['consents/list', ok('<html>'), 'Não foi possível carregar'],
  ['questions', refused(), 'Nada'],
  ['questions', refused('ORA-1', -1), 'Não foi possível carregar'],
])('shows whether %s failed or there are no questions (%#)', async (path, reply, text) => {
  setUp().server.on(path, reply);
  await openScreen<unknown>(path === 'questions' ? KelNgUiRgpdAdmin : KelNgUiRgpdUser);
  expect(shownText()).toContain(text);
});

describe('the question form', () => {
  it.each([
    ['lost', httpError(500)],
    ['refused', refused()],
    ['garbled', {}],
  ])('saves an untouched question as it came when the user types are %s', async (_, reply) => {
    const { server, rgpd } = setUp();
    server.on('userTypes', reply).on('questions', refused());
    const text = '&lt;b class=x&gt;a&nbsp;&amp;lt;';
    const dt_ini = '2025-01-01T23:30:00-11:00';
    rgpd.setSelectedParamConsent({
      id: 3,
      title: 'A',
      text,
      dt_ini,
      user_type: 'COL',
      dt_end: '31/31',
    });
    await (await openScreen(KelNgUiRgpdForm)).screen.submit();

    expect(server.requestsTo('userTypes?id=COL&search=COL%20-%20&maxResp=15')).toHaveLength(1);
    expect(server.requestsTo('questions').map(({ body }) => body)).toEqual([
      { id: '3', title: 'A', text, dtIni: '20250101', dtEnd: '31/31', userType: 'COL' },
    ]);
  });

  it('is held back without a text that is required', async () => {
    const { server, rgpd } = setUp();
    const text = { ...FIELD, label: 'Texto', required: true };
    server.on('view.json', { ...VIEW, edit: { ...VIEW.edit, text } });
    rgpd.setSelectedParamConsent({ id: 3, title: 'A', text: '' });
    expect((await openScreen(KelNgUiRgpdForm)).screen.heldBack()).toContain('Texto');
  });
});

it('a saved question is not opened again by the browser’s "back", another one is', async () => {
  const { server, rgpd } = setUp();
  const { reply, answer } = lateReply();
  server.on('userTypes', refused()).on('questions', reply);
  const [saved, next] = [
    { id: 3, title: 'A' },
    { id: 4, title: 'A' },
  ];
  rgpd.setSelectedParamConsent(saved);
  const { screen } = await openScreen(KelNgUiRgpdForm);
  void screen.submit();
  rgpd.setSelectedParamConsent(next);
  answer(ok());
  await settle();
  expect(rgpd.getSelectedParamConsent()).toBe(next);

  rgpd.setSelectedParamConsent(saved);
  await (await openScreen(KelNgUiRgpdForm)).screen.submit();
  expect(rgpd.getSelectedParamConsent()).toBeUndefined();
});

describe('RgpdService', () => {
  it.each([
    [
      'downloadByUser',
      { xlsxApi: 'http://sheets/' },
      { idQuest: '12', dtIni: '2021-03-01' },
      'http://sheets/getXlsx?modelName=rgpd-export-by-user&url=http://hr/api/rgpd/acme/app/pt/questions/consentsByQuestionOrderUser/12/2021-03-01/undefined%3FquestId%3D12%26dataInicio%3D2021-03-01%26dataFim%3D',
    ],
    [
      'downloadByQuestion',
      { api: undefined },
      {},
      'http://hr/xlsx/getXlsx?modelName=rgpd-export-by-question&url=http://hr/rgpd/acme/app/pt/questions/consentsByQuestion/undefined/undefined/undefined/undefined%3FquestId%3D%26dataInicio%3D%26dataFim%3D',
    ],
  ] as const)(
    '%s asks for its data, and fails without a workbook',
    async (run, config, values, url) => {
      const { server, rgpd } = setUp(config);
      const { status } = await rgpd[run](Object.assign(new RgpdDownloadParams(), values));
      expect([status, server.requestsTo('getXlsx')[0].url]).toEqual([0, url]);
    },
  );

  it('follows a change of server, and forgets the question handed over', async () => {
    const { server, config, rgpd } = setUp({ services: 'node' });
    server.on('http://other/rgpd/acme/app/pt/consents/validateConsent?idUser=', ok({ id: 3 }));
    rgpd.setSelectedParamConsent({ id: 3 });
    config.setConfigValue('server', 'http://other/');
    await settle();
    expect(rgpd.getSelectedParamConsent()).toBeUndefined();
    expect(await rgpd.getValidateConsent()).toEqual([{ id: 3 }]);
  });
});
