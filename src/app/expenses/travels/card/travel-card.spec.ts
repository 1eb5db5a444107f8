import { Component, viewChild, type TemplateRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { setByUser } from '@framework/fields/control-binding';
import { httpError, ok, settle, shownMessage } from '@testing/test-client';
import { textsIn } from '@testing/show-input';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { ExpensesService } from '../../expenses-service';
import EXPENSE_VIEW from '../../mobile/viewconfigs/pt/travel-expenses-form-mobile.viewconfig.json';
import VIEW from '../../mobile/viewconfigs/pt/viagens-concluidas-mobile.viewconfig.json';
import LEG_VIEW from '../../viewconfigs/pt/displacement-form.viewconfig.json';
import RATING_VIEW from '../../viewconfigs/pt/travel-rating.viewconfig.json';
import { CompanyLookupService } from '../company-lookup-service';
import { DisplacementForm } from '../form/displacement-form';
import { TravelExpenseForm } from '../form/travel-expense-form';
import { TravelDisplacement } from '../travel-displacement';
import { TravelExpense } from '../travel-expense';
import { TravelRating } from '../travel-rating';
import type { TravelRecord } from '../travel-rows';
import { TravelTabs } from '../travel-tabs';
import { TravelService } from '../travel-service';
import { TravelList } from '../travel-list';
import { TravelCard } from './travel-card';
import { TravelRatingForm } from './travel-rating-form';

@Component({ template: '<ng-template #travel />' })
class Page {
  readonly travelTemplate = viewChild.required<TemplateRef<unknown>>('travel');
}

@Component({ imports: [TravelList], template: '<viagens-fechadas-mobile [viewConfig]="view" />' })
class ClosedTravels {
  readonly view = VIEW as never;
}

function setUp(mobile = false) {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  TestBed.configureTestingModule({
    providers: [TravelService, ExpensesService, CompanyLookupService],
  });
  const { server } = setUpScreen({}, { mobile });
  return server.on('_json.', ok({})).on('GET_CONFIGS_APP', ok({ configs: { version: 301702 } }));
}

async function openCard(travel: Partial<TravelRecord>, inputs = {}) {
  const ACTIONS = { Action: 'wf.act?a=50%', Label: 'Anular' };
  await TestBed.inject(ExpensesService).loadUserConfig();
  const { fixture } = await openScreen(TravelCard, {
    travel: { ID: '42', ACTIONS, ...travel },
    viewConfig: VIEW,
    ...inputs,
  });
  return fixture.nativeElement as HTMLElement;
}

async function menuOf(card: HTMLElement) {
  card.querySelector<HTMLElement>('header button')?.click();
  await settle();
  const entries = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')];
  return new Map(entries.map((it) => [it.querySelector('span')!.textContent.trim(), it]));
}

it('after the user returns, the next travel gets the current bank account', async () => {
  const server = setUp();
  await openScreen(TravelTabs, { viewConfig: VIEW });
  server.on('GET_CONFIGS_APP', ok({ configs: { iban: 'PT50' } }));
  vi.setSystemTime(Date.now() + 10 * 60_000);
  window.dispatchEvent(new Event('pointermove'));
  await settle();
  vi.useRealTimers();
  expect(TestBed.inject(ExpensesService).getUserConfig()?.iban).toBe('PT50');
});

describe('a travel’s card', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['O', false, false, ['Editar', 'Fechar e enviar para aprovação', 'Eliminar', 'Anular']],
    ['Z', false, true, ['Classificar', 'Histórico', 'Documentos', 'Anular']],
    ['C', false, false, ['Ver viagem', 'Histórico', 'Documentos', 'Anular']],
    ['O', true, false, ['Ver viagem']],
    ['Z', true, true, ['Classificar']],
  ])('in state %s (approver: %s, phone: %s) offers %j', async (STATUS, workFlow, phone, menu) => {
    setUp(phone);
    const card = await openCard({ STATUS }, { workFlow });
    expect([...(await menuOf(card)).keys()]).toEqual(menu);
    expect(!!card.querySelector('footer button')).toBe(!workFlow && STATUS !== 'O');
  });

  it('offers no detail where the server is too old for one', async () => {
    setUp().on('GET_CONFIGS_APP', ok({ configs: { version: 301701 } }));
    const card = await openCard({ STATUS: 'C' });
    const menu = await menuOf(card);
    expect([card.querySelector('footer button'), menu.has('Ver viagem')]).toEqual([null, false]);
  });

  it('says that its displacements could not be read, and reads them again', async () => {
    const server = setUp().on('get_travel_header', ok({ TRAVELS: { ID: '42', STATUS: 'C' } }));
    server.on('get_travel_displacements', httpError(500));
    const { fixture } = await openScreen(ClosedTravels);
    const page: HTMLElement = fixture.nativeElement;
    expect(page.textContent).toContain('Não foi possível carregar as deslocações');

    const leg = { ID: 1, ZONE_1_DESC: 'Lisboa', ZONE_2_DESC: 'Porto' };
    server.on('get_travel_displacements', ok({ DISPLACEMENTS: leg }));
    page.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    await settle();
    expect(page.textContent).toContain('Lisboa - Porto');
    expect(page.querySelector('unread-list')).toBeNull();
  });

  it('shows a stored rating, even if the server did not confirm it', async () => {
    const server = setUp().on('get_travel_header', ok({ TRAVELS: { ID: '42' } }));
    const { fixture } = await openScreen(ClosedTravels);
    server.on('set_exp_travel_rating', () => {
      server.on('get_travel_header', ok({ TRAVELS: { ID: '42', CLASSIFICATION: '2' } }));
      return httpError(504);
    });
    await TestBed.inject(TravelService).setTravelRating(new TravelRating({ ID: '42' }));
    await settle();
    expect(fixture.nativeElement.querySelectorAll('.rating-star').length).toBe(2);
  });

  it.each([
    [{ TOT_EXPENSES: ',5' }, 'Despesas0,50'],
    [{ TOT_EXPENSES: '' }, 'Despesas0,00'],
    [{ TOT_EXPENSES: 'n/d' }, 'Despesasn/d'],
    [{ REFERENCE: '' }, 'TMP42'],
  ])('shows %j as %s', async (travel, text) => {
    setUp();
    expect((await openCard(travel)).textContent).toContain(text);
  });

  it.each([
    ['stars', '2', 'starstar'],
    ['emotions', 5, 'sentiment_very_satisfied'],
    ['stars', '6', undefined],
  ])('draws in %s the rating %s', async (label, CLASSIFICATION, icons) => {
    setUp();
    const viewConfig = { view: { ...VIEW.view, classificationIcon: { label } } };
    const card = await openCard({ CLASSIFICATION }, { viewConfig });
    expect(card.querySelector('.marks')?.textContent).toBe(icons);
  });

  it('opens no travel for editing once the user is on the way to another place', async () => {
    const [lines, code] = [lateReply(), lateReply<typeof Page>()];
    setUp(true).on('get_lines_assoc_travel', lines.reply);
    const router = TestBed.inject(Router);
    router.resetConfig([
      { path: 'other', loadComponent: () => code.reply },
      { path: 'viagen', component: Page },
    ]);
    (await menuOf(await openCard({ STATUS: 'O' }))).get('Editar')!.click();
    void router.navigateByUrl('/other');
    lines.answer(ok({}));
    await settle();
    code.answer(Page);
    await settle();
    expect(router.url).toBe('/other');
  });

  it('tells of an action whose text cannot be decoded', async () => {
    setUp();
    (await menuOf(await openCard({ STATUS: 'C' }))).get('Anular')!.click();
    await settle();
    document.querySelector<HTMLElement>('submission button:last-child')!.click();
    expect(await shownMessage()).toBe('Ocorreu um erro a processar o seu pedido');
  });

  it('says so when a travel has no documents to save', async () => {
    setUp();
    (await menuOf(await openCard({ STATUS: 'Z' }))).get('Documentos')!.click();
    expect(await shownMessage()).toBe('Esta viagem não tem documentos.');
  });

  it.each([
    ['whole', ok({})],
    ['with a part unread', httpError(500)],
  ])('lets an approver consult the travel in their page’s template, %s', async (_, lines) => {
    setUp().on('get_lines_assoc_travel', lines);
    const { screen: context } = await openScreen(Page);
    const card = await openCard({ STATUS: 'C' }, { workFlow: true, context });
    const open = vi.spyOn(TestBed.inject(MatDialog), 'open');
    (await menuOf(card)).get('Ver viagem')!.click();
    await settle();
    expect(open.mock.calls[0][1]?.data).toMatchObject({
      mode: 'VIEW',
      template: context.travelTemplate(),
      card: { id: '42' },
    });
  });
});

it('asks for a required rating by its question', async () => {
  setUp();
  const { classification, ...edit } = RATING_VIEW.edit;
  const viewConfig = { edit: { ...edit, classification: { ...classification, required: true } } };
  const content = new TravelRating({ ID: '42' } as TravelRecord);
  const { screen } = await openScreen(TravelRatingForm, { content, viewConfig });
  expect(screen.heldBack()).toBe('Para gravar, complete: Como correu a viagem?');
  vi.restoreAllMocks();
});

describe('a planned expense', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['expValue', true],
    ['expColaboradores', true],
    ['expObs', false],
  ])('with a required %s left empty can be confirmed: %s', async (key, valid) => {
    setUp();
    const rule = { label: 'Campo', visible: true, editable: true };
    const insert = { [key]: { ...rule, required: true, addsRequired: true } };
    const inputs = { content: new TravelExpense(), viewConfig: { insert } };
    const { screen } = await openScreen(TravelExpenseForm, inputs);
    screen.form().markAsDirty();
    expect(screen.isFormValid()).toBe(valid);
  });
});

describe('a stored planned expense', () => {
  afterEach(() => vi.restoreAllMocks());

  it('asks for colleagues where its type does, and each field is a step of the tour', async () => {
    const items = { id: 31, description: 'Almoço', add_employees: 'S' };
    setUp().on('get_travel_context_items', ok({ items }));
    const content = new TravelExpense('7', { ID: '95', ID_EXP_ITEMS: '31', TYPE: 'Almoço' });
    await openScreen(TravelExpenseForm, { content, viewConfig: EXPENSE_VIEW });
    const steps = [...document.querySelectorAll<HTMLElement>('[data-tour-step]')];
    expect(steps.map((step) => step.dataset['tourStep'])).toEqual([
      'tipoDespForm',
      'dataDespForm',
      'dataBuyDespForm',
      'expMoedaForm',
      'expCambio',
      'expNumFaturaForm',
      'expNifForm',
      'expObsForm',
      'expColaboradoresForm',
    ]);
  });

  it.each([
    ['expObs', 'Com o cliente', ['1008']],
    ['tipo', { id: '33', description: 'Táxi', add_employees: 'N' }, []],
  ])(
    'keeps the colleagues that show after a new %s, though its types are unread',
    async (key, value, kept) => {
      setUp().on('get_travel_context_items', httpError(500));
      const EMPLOYEES = [{ CAD_NRE: '1008' }];
      const type = { ID_EXP_ITEMS: '31', TYPE: 'Almoço' };
      const record = { ID: '95', ...type, D_START: '2026-03-05', EMPLOYEES };
      const content = new TravelExpense('7', record);
      const { screen } = await openScreen(TravelExpenseForm, { content, viewConfig: EXPENSE_VIEW });
      setByUser(screen.form().controls[key], value);
      await screen.submit();
      expect(content.expColaboradores.map(({ CAD_NRE }) => CAD_NRE)).toEqual(kept);
    },
  );

  it('loses its rate with its currency, but not when that is looked up, or chosen after it', async () => {
    setUp().on('get_currencies', ok({ currencies: [{ id: '44', code: 'EUR' }] }));
    const content = new TravelExpense('7', { ID: '95', CURRENCY: '44', EXCHANGE_RATE: '1' });
    const { screen } = await openScreen(TravelExpenseForm, { content, viewConfig: EXPENSE_VIEW });
    const { expMoeda, expCambio } = screen.form().controls;
    expect([expMoeda.value, expCambio.value]).toMatchObject([{ code: 'EUR' }, '1']);
    setByUser(expMoeda, { id: '2', code: 'GBP' });
    expect(expCambio.value).toBe('');
    setByUser(expMoeda, { id: '44', code: 'EUR' });
    expect(expCambio.value).toBe('1');
    setByUser(expMoeda, '');
    setByUser(expCambio, '1.17');
    setByUser(expMoeda, { id: '2', code: 'GBP' });
    expect(expCambio.value).toBe('1.17');
  });
});

describe('a new planned expense', () => {
  afterEach(() => vi.restoreAllMocks());

  it('fills in the type, company and exchange rate if these fields are hidden', async () => {
    const server = setUp()
      .on('get_travel_context_items', ok({ items: { id: '31', description: 'Almoço' } }))
      .on('get_tesq_empresas_ac', ok({ EMPRESAS: { ID: 'AC', DESCRIPTION: 'Acme' } }))
      .on('get_exchange_rate', httpError(500));
    const { tipo, expSiglaeInvoice, expCambio, ...insert } = EXPENSE_VIEW.insert;
    const hidden = { tipo, expSiglaeInvoice, expCambio };
    for (const [key, rule] of Object.entries(hidden)) {
      Object.assign(insert, { [key]: { ...rule, visible: false } });
    }
    const inputs = { content: new TravelExpense(), viewConfig: { insert } };
    const { screen } = await openScreen(TravelExpenseForm, inputs);
    setByUser(screen.form().controls['data'], '2026-03-05');
    setByUser(screen.form().controls['expMoeda'], { id: '2', code: 'GBP' });
    await settle();
    expect(screen.heldBack()).toBe('Não foi possível carregar: Câmbio');
    server.on('get_exchange_rate', ok({ exchange_rate: '1,17' }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    await screen.submit();
    expect(screen.content().toRowParts()).toMatchObject({
      parr_exp_line_id_exp_items: '31',
      parr_exp_line_sigla_e_invoice: 'AC',
      parr_exp_line_exchange_rate: '1,17',
    });
  });

  it('offers the colleagues whom its latest type allows', async () => {
    const server = setUp();
    const inputs = { content: new TravelExpense(), viewConfig: EXPENSE_VIEW };
    const { screen } = await openScreen(TravelExpenseForm, inputs);
    for (const id of ['31', '32']) {
      setByUser(screen.form().controls['tipo'], { id, add_employees: 'S' });
      await settle();
      expect(server.requestsTo(`pv_item_id=${id}`)).toHaveLength(1);
    }
  });
});

describe('a leg of a travel', () => {
  afterEach(() => vi.restoreAllMocks());

  it('keeps its length if its end is locked, and shows the new end', async () => {
    setUp();
    const { dataBegin, dataEnd } = LEG_VIEW.edit;
    const viewConfig = { edit: { dataBegin, dataEnd: { ...dataEnd, editable: false } } };
    const days = { D_START: '2026-03-05', D_END: '2026-03-07' };
    const content = new TravelDisplacement({ ID: '91', ...days });
    const { screen } = await openScreen(DisplacementForm, { content, viewConfig });
    setByUser(screen.form().controls['dataBegin'], '2026-03-10');
    await settle();
    expect(textsIn(document, 'view-field .value')).toEqual(['2026-03-12']);
  });
});

describe('the row forms inside a parent form', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    [DisplacementForm, 'horaBegin', {}],
    [TravelExpenseForm, 'expNif', new TravelExpense()],
  ])('use the group that they are given', async (form, key, content) => {
    setUp();
    const insert = { [key]: { label: 'Campo', visible: true, editable: true } };
    const controller = new FormGroup({ [key]: new FormControl('') });
    const inputs = { context: {}, controller, content, viewConfig: { insert } };
    const { fixture } = await openScreen<unknown>(form, inputs);
    const input = (fixture.nativeElement as HTMLElement).querySelector('input')!;
    input.value = '10:30';
    input.dispatchEvent(new Event('input'));
    expect(controller.value).toEqual({ [key]: '10:30' });
  });
});
