import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { GuidedTour } from '@core/tour/tour-step';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { provideViews } from '@framework/view-config/view-registry';
import { byId, RUI, type } from '@testing/signed-in';
import { httpError, ok, refused, settle, setUpClient } from '@testing/test-client';
import { openScreen } from '@testing/test-views';
import { Aniversario } from './aniversarios/aniversario';
import { colabModule } from './colaborador-module';
import { CentroCusto } from './empresarial/centro-custo';
import { Colocacao } from './empresarial/colocacao';
import { ColocacaoAddDialog } from './empresarial/colocacao-add-dialog';
import { GeneralInfoRecord } from './empresarial/general-info-record';
import { GeneralInfoService } from './empresarial/general-info-service';
import { GeraisView } from './empresarial/gerais-view';
import { PlacementRecord } from './empresarial/placement-record';
import { Vinculo } from './empresarial/vinculo';
import { ClassificacoesInternas } from './profissional/classificacoes';
import { Equipas } from './profissional/equipas';
import { FuncoesDescricao } from './profissional/funcoes-descricao';
import { FuncoesInternas } from './profissional/funcoes-internas';
import { ProfessionalService } from './profissional/professional-service';

const VIEWS =
  'gerais centroCustos colocacao vinculo funcoesInternas classificacoesInternas equipas aniversarios';

/** In every view the fields `keys` are visible and editable, each with its key as label. */
function start(reply: object, keys: string[] = []) {
  const names = ['general', ...VIEWS.split(' ').map((name) => `FenwaColaborador_${name}`)];
  const { server } = setUpClient({}, [
    provideRouter([]),
    provideViews(names.map((viewName) => ({ viewName, path: './pt/view.json' }))),
    ...(colabModule.providers ?? []),
    GeneralInfoService,
  ]);
  const rule = (label: string) => [label, { label, visible: true, editable: true }];
  const view = Object.fromEntries(['noData', ...keys].map(rule));
  server.on('_json.', reply).on('_JSON.', reply).on('view.json', { view, edit: view });
  TestBed.inject(KelNgViewConfigService).setAppName('general');
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  return server;
}

const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent.trim());

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  dateMask.set(ISO_MASK);
});

describe.each<Type<unknown>>([
  CentroCusto,
  Colocacao,
  Vinculo,
  FuncoesInternas,
  Equipas,
  Aniversario,
])('%o', (screen) => {
  it.each([
    [refused(), '.kel-no-data'],
    [httpError(500), '[role=alert]'],
  ])('tells "nothing there" from a failed read: %#', async (reply, shown) => {
    start(reply);
    await openScreen(screen);
    expect(texts('.kel-no-data, [role=alert]')).toHaveLength(1);
    expect(texts(shown)).toHaveLength(1);
  });
});

it.each([
  [1007, ['ontem', '', '0']],
  ['', []],
])(
  'general data show the last record’s values, given payroll number "%s"',
  async (CAD_NRE, shown) => {
    start(
      ok({
        INFO_GERAL: { CAD_NRE: 1007, DT_ADMISS: 'ontem', SUPERVISOR: 'Ana' },
        CADASTRO: { CAD_NRE: 1007 },
        INFO_PROFS: { NR_MARCACOES: 0 },
        CADASTRO_VENCIMENTOS: { CAD_NRE },
      }),
      ['dataAdmissao', 'chefiaDireta', 'horarioSemanal', 'marcacoes'],
    );
    await openScreen(GeraisView);
    expect(texts('view-field .value')).toEqual(shown);
    expect(texts('.kel-no-data')).toHaveLength(shown.length ? 0 : 1);
  },
);

it('the internal category is not the official one, and a date keeps its text beside its age', async () => {
  start(ok({ INFO_PROFS: { CAT_PROF_DS_COMP: 'Técnico', DT_CAT_PROF_INT: '2010.3.5' } }), [
    'seccao2',
    'categoriaProfissional',
    'dataCategoriaProfissional',
  ]);
  await openScreen(ClassificacoesInternas);
  expect(texts('view-field .value')).toEqual([
    '',
    expect.stringMatching(/^2010\.3\.5 \(\d+\sanos\)$/),
  ]);
});

describe('the placement change', () => {
  const GENERAL = { ID: 300, CAD_NRE: 1007, CD_AREAF: 10, DS_AREAF: 'Finanças' };

  it('shows after it was stored, even if no reply came', async () => {
    const after = (general: object) =>
      ok({ INFO_GERAL: { ...GENERAL, ...general }, INFO_EMPRESAS: { ID: 1 } });
    const server = start(after({}), ['areaFuncional']).on('chg_sub_estab', httpError(504));
    await openScreen(Colocacao);
    expect(texts('view-field .value')).toEqual(['Finanças']);

    server.on('_json.get', after({ DS_AREAF: 'Compras' }));
    await TestBed.inject(GeneralInfoService).updateInfoGeral(placementOf({}));
    await settle();
    expect(texts('view-field .value')).toEqual(['Compras']);
  });

  const placementOf = (general: object) =>
    new GeneralInfoRecord({ ...GENERAL, ...general }).complete(new PlacementRecord({ ID: 1 }));

  it.each([
    ['05-03-2018', '05-03-2018'],
    ['25-03-2018', '25-03-2018'],
    ['2018-03-05', '05-03-2018'],
    ['em 2018', 'em 2018'],
    ['', ''],
  ])('sends the untouched date "%s" as "%s"', (stored, sent) => {
    dateMask.set('DD-MM-YYYY');
    const data = placementOf({ DT_COLOC_ESTAB: stored }).toData();
    expect([data.get('pv_id'), data.get('pv_dt_sub_estab')]).toEqual(['300', sent]);
  });

  it.each([
    ['lists nothing', ok({ AREAS_FUNCIONAIS: '' })],
    [
      'lists one similar area',
      ok({ AREAS_FUNCIONAIS: { CD_AREAF: 11, CD_AREAF_DS_COMP: 'Finanças II' } }),
    ],
    ['is refused', refused()],
  ])('keeps the stored area when the search %s', async (_, reply) => {
    const server = start(reply, ['areaFuncional']).on('chg_sub_estab', ok('Feito'));
    const { screen } = await openScreen(ColocacaoAddDialog, {
      mode: 'edit',
      content: placementOf({}),
    });
    await settle();
    expect(server.requestsTo('pv_search=Finan')).toHaveLength(1);
    await screen.submit();
    expect((server.requestsTo('chg_sub_estab')[0].body as FormData).get('pv_cd_areaf')).toBe('10');
  });

  it('is prevented by a typed area that was not found, but not by an invalid stored date', async () => {
    start(refused(), ['areaFuncional', 'dataColocacao']);
    const content = placementOf({ DT_COLOC_ESTAB: 'em 2018', CD_AREAF: '', DS_AREAF: '' });
    const { screen } = await openScreen(ColocacaoAddDialog, { mode: 'edit', content });
    await settle();
    expect(screen.form().valid).toBe(true);
    await type('colocacaoAreaFuncAc', 'Fin');
    byId('colocacaoAreaFuncAc').blur();
    await settle();
    expect(screen.form().valid).toBe(false);
  });
});

it('reads the contracts of a renewal by its key', async () => {
  const server = start(ok({ CONTRATOS: { NR: 1 } }));
  expect(await TestBed.inject(GeneralInfoService).getContratoDetalhe(5)).toEqual([{ NR: 1 }]);
  expect(server.requestsTo('get_contratos_wfm?pv_id=5')).toHaveLength(1);
});

it('a guided tour gets a sample function to consult, which the next user does not', async () => {
  start(ok({ INFO_FUNC_INT: '' }), ['competenciasForm', 'competencias', 'back', 'menuDownload']);
  const service = TestBed.inject(ProfessionalService);
  TestBed.inject(GuidedTour).inProgress.set(true);
  service.setFuncaoInterna((await service.getFuncoesInternas())[0]);
  await openScreen(FuncoesDescricao);
  expect(texts('h2, .formatted')).toEqual(['Exemplo', 'Competência', 'Competência 2']);
  expect(texts('.bar button')).toHaveLength(1);

  void TestBed.inject(AuthService).setAuthUser(RUI);
  expect(service.getFuncaoInterna()).toBeUndefined();
});
