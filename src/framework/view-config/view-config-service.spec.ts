import { TestBed } from '@angular/core/testing';
import type { ConfigValues } from '@core/config/config-values';
import { httpError, ok, settle, setUpClient, TEST_ENV } from '@testing/test-client';
import { FormSpec } from './form-spec';
import { KelNgUtilsModule } from './utils-module';
import { KelNgViewConfigService } from './view-config-service';

const OVERRIDES_ON = { uiConfigs: true, instSigla: 'acme' };
const general = (label: string) => ({
  view: { cancelBtn: { label, common: true }, backLabel: { label: 'Voltar' } },
});

function open(values: ConfigValues = {}, file: object = { view: { nome: { label: 'Nome' } } }) {
  const { server, config } = setUpClient(values, [
    KelNgUtilsModule.forRoot([
      { viewName: 'Tarvelo', path: './app/pt/geral.json' },
      { viewName: 'Ficha', path: './app/pt/ficha.json' },
    ]),
  ]);
  server
    .on('pt/geral', general('Cancelar'))
    .on('en/geral', general('Cancel'))
    .on('ficha.json', file);
  const views = TestBed.inject(KelNgViewConfigService);
  views.setAppName('Tarvelo');
  const load = async (...args: Parameters<typeof views.loadInterface>) =>
    (await views.loadInterface(...args))!;
  return { server, config, views, load };
}

function late() {
  let answer!: (body: unknown) => void;
  const reply = new Promise((resolve) => (answer = resolve));
  return { reply: () => reply, answer };
}

describe('KelNgViewConfigService', () => {
  afterEach(() => vi.restoreAllMocks());

  it('gives nothing for an unknown view, and says so', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    expect(await open().load('Outra')).toBeUndefined();
    expect(warn).toHaveBeenCalledWith(
      expect.stringMatching(/Outra but it does not exist.*view-files/),
    );
  });

  it.each([
    [{ locale: 'PT' }, /\/app\/pt\/ficha\.json$/],
    [{ locale: 'en', mobile: false }, /\/app\/en\/ficha\.json\?cache_burst=\d{4}-\d\d-\d\dT\d\d$/],
  ])('reads the file for %o', async (values, address) => {
    const { server, load } = open(values);
    await load('Ficha');
    expect(server.requestsTo('ficha')[0].url).toMatch(address);
  });

  it('tells once that a key is missing, and from which view', async () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const view = await open().load('Ficha');
    for (const key of ['nmoe', 'nmoe', 'nome']) new FormSpec({ ...view }).getLabel(key);
    expect(log.mock.calls).toEqual([[expect.stringMatching(/nmoe in mode view.*Ficha/)]]);
  });

  it('lays the common entries over its own, unless asked not to', async () => {
    const { load } = open({}, { view: { cancelBtn: { label: 'Meu' } } });
    const view = await load('Ficha');
    expect(view).toEqual({
      view: { cancelBtn: general('Cancelar').view.cancelBtn },
      edit: {},
      insert: {},
    });
    expect(await load('Ficha', [], [], true)).toBe(view);
    expect(view.view['cancelBtn'].label).toBe('Meu');
  });

  it('leaves a screen the words that it marks as its own', async () => {
    const { load } = open({}, { view: { cancelBtn: { label: 'Sair', common: false } } });
    expect((await load('Ficha')).view['cancelBtn'].label).toBe('Sair');
  });

  it('carries an override of a common entry to every screen, from one read of the file', async () => {
    const { server, load } = open(OVERRIDES_ON);
    server.on('get_specs', ok({ view: {} }));
    server.on('pv_geral=Y', ok({ view: { cancelBtn: { label: 'Desistir' } } }));
    await load('Tarvelo');
    expect((await load('Ficha')).view['cancelBtn'].label).toBe('Desistir');
    expect(server.requestsTo('geral.json')).toHaveLength(1);
  });

  it.each([
    [
      'oracle',
      'http://hr/fw_ui_json.get_specs_json?pv_lang=PT&pv_inst_sigla=ACME&pv_form_group=Ficha' +
        '&parr_names=pv_cad_nre&parr_values=1001&pv_app_name=Tarvelo&pv_geral=N',
    ],
    ['node', 'http://hr/fw/acme/app/pt/uiSpecs/Ficha?general=N'],
  ] as const)(
    'asks a server of kind %s for rules without waiting for the files',
    async (services, url) => {
      const { server, load } = open({ ...OVERRIDES_ON, services });
      server.on('', late().reply);
      void load('Ficha', ['pv_cad_nre'], ['1001']);
      await settle();
      expect(server.requests).toHaveLength(3);
      expect(server.requestsTo('http://hr/')[0].url).toBe(url);
    },
  );

  it('changes and adds entries as the server says, but only when its view map has a key', async () => {
    const nome = { label: 'Nome', visible: true };
    const { server, load } = open(OVERRIDES_ON, { view: { nome }, edit: { nome: { ...nome } } });
    const edit = { nome: { required: true, label: null }, novo: { label: 'Novo' } };

    server.on('get_specs', ok({ view: { novo: { label: 'N' } }, edit, insert: { nome: {} } }));
    const view = await load('Ficha', [], [], true);
    expect(view).toEqual({
      view: { nome, novo: { label: 'N' } },
      edit: { nome: { ...nome, required: true, addsRequired: true }, novo: { label: 'Novo' } },
      insert: {},
    });

    server.on('get_specs', ok({ view: {}, edit }));
    expect((await load('Ficha', [], [], true)).edit).toEqual({ nome });
  });

  it('hides and locks what the user has no right to, and never shows it meanwhile', async () => {
    const field = (atomo: string, visible = true) => ({ atomo, visible, editable: true });
    const edit = { a: field('A'), b: field('B'), c: field('12'), d: field('D', false) };
    const { server, views, load } = open({ uiConfigs: true }, { edit });
    const rights = late();
    server.on('funcionalidades', rights.reply);

    const loading = load('Ficha');
    await settle();
    expect(views.getViewConfigsMap().get('Ficha')?.viewResponse).toEqual({});
    rights.answer(ok({ A: 1, B: '1' }));

    const view = await loading;
    expect(view.edit).toMatchObject({
      a: edit.a,
      b: { visible: false, editable: false },
      c: edit.c,
    });
    expect(server.requestsTo('http://hr/').map(({ body }) => body)).toEqual([
      { funcionalidades: ['A', 'B'] },
    ]);
  });

  it('locks an invisible field, and a guarded one without asking for its code', async () => {
    const a = { atomo: 'A', editable: true };
    const b = { visible: false, editable: true };
    const { server, load } = open({ uiConfigs: true }, { edit: { a, b } });
    const { edit } = await load('Ficha');
    expect([edit['a'].editable, edit['b'].editable]).toEqual([false, false]);
    expect(server.requestsTo('http://hr/')).toEqual([]);
  });

  it('shows everything and asks no server in development mode', async () => {
    const env = { ...TEST_ENV, production: false };
    const { server, load } = open({ ...OVERRIDES_ON, env }, { view: { a: { atomo: 'A' } } });
    expect((await load('Ficha')).view['a'].visible).toBe(true);
    expect(server.requestsTo('http://hr/')).toEqual([]);
  });

  it.each([
    ['ficha.json', httpError(503)],
    ['geral.json', httpError(503)],
    ['get_specs', httpError(503)],
    ['get_specs', { error: 'Bad gateway' }],
  ])(
    'gives nothing while %s is answered with %o, and later what there was before',
    async (part, failure) => {
      vi.spyOn(console, 'error').mockImplementation(() => {});
      const { server, views, load } = open(OVERRIDES_ON);
      const answers: Record<string, object> = {
        'ficha.json': { view: { nome: {} } },
        'geral.json': general('Cancelar'),
        get_specs: ok({ view: { nome: { label: 'Nosso' } } }),
      };
      server.on('get_specs', answers['get_specs']).on(part, failure);
      expect(await load('Ficha')).toBeUndefined();
      server.on(part, answers[part]);
      const whole = structuredClone(await load('Ficha'));
      expect(Object.keys(whole.view).sort()).toEqual(['cancelBtn', 'nome']);

      server.on(part, failure);
      // The general file is read only once, so it can fail only after a reset.
      if (part === 'geral.json') views.reset();
      expect(await load('Ficha')).toEqual(whole);
    },
  );

  it('keeps an answer from before a reset out of the cache', async () => {
    const { server, config, views, load } = open();
    const portuguese = late();
    server.on('pt/geral', portuguese.reply);
    const before = load('Ficha');

    config.setConfigValue('locale', 'en');
    views.reset();
    const after = await load('Ficha');
    portuguese.answer(general('Cancelar'));

    expect(await before).not.toBe(after);
    expect((await load('Ficha')).view['cancelBtn'].label).toBe('Cancel');
  });

  it("gives an overtaken load the later one's result", async () => {
    const { server, load } = open(OVERRIDES_ON);
    const slow = late();
    server.on('values=1', slow.reply).on('values=2', ok({ view: { nome: { label: 'Dois' } } }));
    const first = load('Ficha', ['pv_cad_nre'], [1]);
    await load('Ficha', ['pv_cad_nre'], [2]);
    slow.answer(ok({ view: { nome: { label: 'Um' }, cancelBtn: { label: 'Um' } } }));
    expect((await first).view).toMatchObject({
      nome: { label: 'Dois' },
      cancelBtn: { label: 'Cancelar' },
    });
  });
});
