import { TestBed } from '@angular/core/testing';
import type { Type } from '@angular/core';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { HouseholdMember } from '../agregados/household-member';
import { colabModule } from '../colaborador-module';
import { declarationFile } from './declaracoes/declaration';
import { DocumentosDeclaracoesMobile } from './declaracoes/documentos-declaracoes-mobile';
import { DocsAgregadosCardMobile } from './docs-agregados-card-mobile';
import { DocsInstMobile } from './docs-inst-mobile';
import { HouseholdDocument, PersonalDocument } from './document-records';
import { DocumentoAgregadosMobile } from './documento-agregados-mobile';
import { DocumentosPessoaisMobile } from './documentos-pessoais-mobile';
import { DocumentsService } from './documents-service';

const KEYS = 'agregado tipoDocumento numero descricao badge noData error fab declaracoesAC';
const view = Object.fromEntries(KEYS.split(' ').map((label) => [label, { label, visible: true }]));
const CARD = { ID: 80, CAD_NRE: 1007, CD_DOC_ID: 1, DS_DOC: 'Cartão', NR_DOC_ID: 'A1' };

function start(values = {}) {
  TestBed.configureTestingModule({ providers: colabModule.providers });
  return setUpScreen({ view }, values).server;
}

/** The text of each card's header, or of the message that shows if there are no cards. */
const shown = () =>
  [...document.querySelectorAll('h2, .headings p, .wfm-status, [role=alert] p')]
    .map((it) => it.firstChild?.textContent?.trim())
    .join(' ');

const open = <T>(tab: Type<T>, inputs = {}) => openScreen(tab, { viewName: 'screen', ...inputs });

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

describe('own documents', () => {
  it.each([
    ['the same number takes its place', {}, 'Cartão A1 badge'],
    ['another number stands beside it', { NR_DOC_ID: 'B2' }, 'Cartão B2 badge Cartão A1'],
    ['a removal hides it', { REMOVIDO: 'S' }, 'noData'],
  ])('pending: %s, however late the types come', async (_, change, cards) => {
    start()
      .on('_json', ok({ DOCUMENTOS: CARD, PRT_DOCUMENTOS: { ...CARD, ...change } }))
      .on('get_tipo_documentos', () => lateReply().reply);
    await open(DocumentosPessoaisMobile);
    expect(shown()).toBe(cards);
  });

  it('are read again when the cards come back', async () => {
    const server = start().on('_json', ok({ DOCUMENTOS: CARD }));
    const { screen } = await open(DocumentosPessoaisMobile);
    screen.changeWfViewMode(false);
    await settle();
    expect(shown()).toBe('');
    server.on('get_documentos_json', ok({ DOCUMENTOS: { ...CARD, NR_DOC_ID: 'B2' } }));
    screen.changeWfViewMode(true);
    await settle();
    expect(shown()).toBe('Cartão B2');
  });
});

describe('household documents', () => {
  const ofMembers = [2, 3].map((CD_AGREGADO) => ({ ...CARD, CD_AGREGADO }));

  it.each([
    [
      'show only with their member',
      ok({ AGREGADOS: { CD_AGREGADO: '2', NOME_AGREGADO: 'Leonor' } }),
      'Leonor Cartão',
    ],
    ['say so when none has one', ok({ AGREGADOS: '' }), 'noData'],
    ['go by their type when the household is unread', httpError(500), 'Cartão A1 Cartão A1'],
  ])('%s', async (_, household, cards) => {
    const server = start()
      .on('_json', ok({ DOCUMENTOS: ofMembers }))
      .on('get_agregados', household);
    await open(DocumentoAgregadosMobile);
    expect(shown()).toBe(cards);
    expect(server.requestsTo('get_agregados')).toHaveLength(1);
  });

  it('show at once in an approval, and get their member later', async () => {
    const server = start();
    const card = new HouseholdDocument(ofMembers[0]);
    const inputs = { card, viewConfig: { view }, workFlow: true };
    const { fixture } = await openScreen(DocsAgregadosCardMobile, inputs);
    expect(shown()).toBe('Cartão A1');
    card.agregado = new HouseholdMember({ NOME_AGREGADO: 'Leonor' });
    fixture.componentRef.setInput('colaborador', 1007);
    await settle();
    expect(shown()).toBe('Leonor Cartão');
    expect(server.requestsTo('_json')).toEqual([]);
  });
});

describe('proofs', () => {
  it('come thirty at a time', async () => {
    const many = Array.from({ length: 31 }, (_, at) => ({ ID: at + 1, DESCRIPTION: 'Curso' }));
    start().on('get_inst_documents', ok({ DOCUMENTOS: many }));
    await open(DocsInstMobile, { showCadDocs: true });
    const cards = () => document.querySelectorAll('record-card').length;
    expect(cards()).toBe(30);
    document.querySelector<HTMLElement>('more-cards button')!.click();
    await waitFor(() => expect(cards()).toBe(31));
  });

  it.each([
    ['a first row without id', ok({ DOCUMENTOS: [{ DESCRIPTION: 'x' }, { ID: 9 }] }), 'noData'],
    ['a refusal', refused(), 'noData'],
    ['an error', refused('ORA-1', -1), 'error'],
    ['a row without link', ok({ DOCUMENTOS: { ID: 9, DESCRIPTION: 'Curso' } }), 'Curso'],
  ])('offer no download after %s', async (_, reply, text) => {
    start().on('pv_cad_nre=1007&pv_show_cad_documents=Y&pv_only_show_cad_documents=Y', reply);
    const { fixture } = await open(DocsInstMobile, { showCadDocs: true });
    expect(shown()).toBe(text);
    expect(fixture.nativeElement.querySelector('record-cards button')).toBeNull();
  });
});

describe('a proposed document', () => {
  it.each([
    ['an own one without NRE', new PersonalDocument(CARD), ['', '', '1007']],
    ['an own one with NRE', new PersonalDocument({ ...CARD, NRE: 7 }), ['', '1007', '7']],
    ['a member’s', new HouseholdDocument({ ...CARD, CD_AGREGADO: 2 }), ['2', '1007', '']],
  ])('names its owner: %s', async (_, document, owner) => {
    const server = start().on('set_prt_documentos', refused());
    const copy = Object.assign(document.clone(), { upload: [new File([], 'a.png')] });
    expect((await TestBed.inject(DocumentsService).update(copy)).status).toBe(0);
    const body = server.requestsTo('set_prt_documentos')[0].body as FormData;
    const parts = ['pv_id', 'PV_CD_DOC_ID', 'pv_cd_agregado', 'pv_cad_nre', 'pv_nre'];
    expect(parts.map((name) => body.get(name))).toEqual(['', '1', ...owner]);
    expect(body.get('parr_file')).toHaveProperty('name', 'a.png');
  });

  it('is found by its id alone, and can be a removal', async () => {
    const server = start()
      .on('get_prt_docs', ok({ PRT_DOCUMENTOS: CARD }))
      .on('del_prt', ok({ id: '902' }));
    const service = TestBed.inject(DocumentsService);
    const { lista } = await service.getDocumentosAgregadosPrtByKey(80);
    expect(await service.del(lista[0])).toEqual({ id: '902' });
    expect(server.requestsTo('IDENT_JSON').map((it) => it.urlWithParams.split('?')[1])).toEqual([
      'pv_id=80',
      'pv_cd_doc_id=1&pv_cd_agregado=&pv_cad_nre=1007',
    ]);
  });
});

describe('declarations', () => {
  const ONLY = ok({ id: 7, description: 'Vínculo', params: '' });

  it.each([
    ['run?id=9&outputFormat=pdf', 'Creche-escola.pdf'],
    ['run?id=9', 'Creche-escola'],
  ])('behind %s are saved as %s', (link, name) => {
    expect(declarationFile('Creche/escola', link).filename).toBe(name);
  });

  it.each([
    ['run', { docxApi: 'http://docs/' }, 'http://docs/run'],
    ['run', {}, 'http://hr/run'],
    ['https://far/run', { docxApi: 'http://docs/' }, 'https://far/run'],
  ])(
    'a single one is chosen, produced once for two presses, and fetched from %s',
    async (link, config, address) => {
      const server = start(config).on('get_reports', ONLY).on('download_report', ok({ link }));
      await open(DocumentosDeclaracoesMobile);
      const fab = TestBed.inject(KelFabService);
      expect(fab.isFabVisible()).toBe(true);
      await Promise.all([fab.click(), fab.click()]);
      expect(server.requestsTo('download_report')).toHaveLength(1);
      expect(server.requestsTo('/run').map(({ url }) => url)).toEqual([address]);
    },
  );

  it('ask for a plain input in its type, and send it as it was entered', async () => {
    const params = [
      { name: 'a', dataType: 'TIME', defaultValue: '09:30' },
      { name: 'b', dataType: 'NUMBER', defaultValue: 0, obr: 'S' },
      { name: 'c', dataType: 'VARCHAR2' },
    ].map((param) => ({ ...param, componentType: 'INPUT' }));
    const server = start()
      .on('get_reports', ok({ id: 7, description: 'Vínculo', params }))
      .on('download_report', refused());
    const { screen } = await open(DocumentosDeclaracoesMobile);
    const boxes = document.querySelectorAll<HTMLInputElement>('parameter-panel input');
    expect([...boxes].map(({ type, inputMode }) => inputMode || type)).toEqual([
      'time',
      'decimal',
      'text',
    ]);
    await screen.download();
    const sent = server.requestsTo('download_report')[0].body as FormData;
    expect(sent.getAll('parr_value')).toEqual(['09:30', '0', '']);
  });

  it('keep the typed values while the user searches the list', async () => {
    const params = [{ name: 'a', componentType: 'INPUT' }];
    start().on('get_reports', ok({ id: 7, description: 'Vínculo', params }));
    const { screen } = await open(DocumentosDeclaracoesMobile);
    const declaration = screen.picked.value;
    screen.chosen()?.form.setValue({ a: 'Banco' });
    screen.picked.setValue('Vín');
    expect(screen.isACValid()).toBe(false);
    screen.picked.setValue(declaration);
    expect(screen.chosen()?.form.value).toEqual({ a: 'Banco' });
  });

  it.each([ok({ link: '' }), ok()])('show a message if they come without a link', async (reply) => {
    start().on('get_reports', ONLY).on('download_report', reply);
    const { screen } = await open(DocumentosDeclaracoesMobile);
    await screen.download();
    expect(await shownMessage()).toContain('possível descarregar a declaração');
  });

  it('that could not be read end in the error text', async () => {
    start().on('get_reports', httpError(500));
    await open(DocumentosDeclaracoesMobile);
    expect(shown()).toBe('error');
  });
});
