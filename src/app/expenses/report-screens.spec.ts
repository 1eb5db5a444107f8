import type { HttpRequest } from '@angular/common/http';
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { By } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { provideViews } from '@framework/view-config/view-registry';
import { textsIn } from '@testing/show-input';
import { httpError, ok, refused, settle, setUpClient } from '@testing/test-client';
import { lateReply, openScreen } from '@testing/test-views';
import { DeslocacoesForm } from './displacement/deslocacoes-form';
import { ExpenseDisplacement } from './displacement/expense-displacement';
import { ExpensesTempService } from './displacement/expenses-temp-service';
import { ExpensesService } from './expenses-service';
import { DespesaMobile } from './line/despesa-mobile';
import type { LineRecord } from './line/expense-line';
import lineView from './mobile/viewconfigs/pt/despesas-mobile.viewconfig.json';
import reportView from './mobile/viewconfigs/pt/relatorio-mobile.viewconfig.json';
import { ExpenseReport } from './report/expense-report';
import { RelatorioFormMobile } from './report/relatorio-form-mobile';
import { RelatorioMobile } from './report/relatorio-mobile';
import stayView from './viewconfigs/pt/deslocacoes-form.viewconfig.json';

const VIEWS = {
  general: {},
  FenwaExpensesRelatorioMobile: reportView,
  FenwaExpensesDespesasMobile: lineView,
  FenwaExpensesDeslocacaoForm: stayView,
};
const CONFIG = {
  version: 101400,
  nib: '35',
  iban: 'PT50',
  user_div: { id: '10' },
  user_currency: { id: '44', description: 'EUR' },
  user_last_country: { id_country: '1', id_zone: '9' },
};
const CAR = { ID: '7', PLATE: '12-AB-34', BRAND: 'Verde', TYPE: 'L' };
const TYPES = [
  { ID: '40', DESCRIPTION: 'Viatura de serviço', KM_TYPE: 'I' },
  { ID: '41', DESCRIPTION: 'Viatura', KM_TYPE: 'K' },
  { ID: '31', DESCRIPTION: 'Almoço' },
];
const MEAL: LineRecord = {
  id: '8',
  contexto: { id: 'c1', description: 'Refeições', tp_expense: 'DG' },
  id_exp_items: { id: '31', descricao: 'Almoço' },
  d_start: '2026-03-05',
  cost: '10',
  currency: { id: '1', description: 'USD' },
  exchange_rate: '0.8',
};

const param = ({ urlWithParams }: HttpRequest<unknown>, name: string) =>
  new URL(urlWithParams).searchParams.get(name);

/**
 * Most look-ups of a stored value fail, unless a test sets a reply. The form must then keep the
 * value.
 */
function setUp() {
  const views = Object.keys(VIEWS).map((viewName) => ({ viewName, path: `./pt/${viewName}.json` }));
  const providers = [provideRouter([]), provideViews(views), ExpensesService, ExpensesTempService];
  const { server } = setUpClient({ mobile: false }, providers);
  for (const [name, view] of Object.entries(VIEWS)) server.on(`${name}.json`, view);
  server.on('GET_CONFIGS_APP', ok({ configs: CONFIG }));
  server.on('get_vehicles_ac', ok({ VEHICLES: CAR }));
  for (const path of ['GET_STRUCT_GROUPS', 'get_exp_itineraries_ac', 'get_user_contexts_ac']) {
    server.on(path, (request) => (param(request, 'pv_id') ? httpError(0) : ok({})));
  }
  server.on('get_user_contexts_items_ac', (request: HttpRequest<unknown>) => {
    const id = param(request, 'pv_id');
    return ok({ ITEMS_CTXT: TYPES.filter(({ ID }) => !id || ID === id) });
  });
  TestBed.inject(KelNgViewConfigService).setAppName('general');
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  const sentTo = (path: string) => server.requestsTo(path).at(-1)?.body as FormData;
  return { server, sentTo, expenses: TestBed.inject(ExpensesService) };
}

/** Opens a form as the report screen does, on a stored line or on a new one. */
async function openForm<T>(type: Type<T>, expenses: ExpensesService, lines?: LineRecord) {
  await expenses.loadUserConfig();
  const report = new ExpenseReport({ id: '7', payment_type: 'T', lines });
  expenses.setCurrentHeaderSelected(report);
  expenses.setCurrentExpenseSelected(report.despesas[0]);
  return (await openScreen(type)).screen;
}

async function enter(screen: { form(): FormGroup }, path: string, value: unknown) {
  screen.form().get(path)?.markAsDirty();
  screen.form().get(path)?.setValue(value);
  await settle();
}

async function typeInto(label: string, text: string) {
  const fields = [...document.querySelectorAll('mat-form-field')];
  const box = fields.find((field) => field.textContent.includes(label))!.querySelector('input')!;
  box.value = text;
  box.dispatchEvent(new Event('input'));
  await settle();
}

async function openReport() {
  const { fixture } = await openScreen(RelatorioMobile);
  await settle();
  const form = fixture.debugElement
    .query(By.directive(RelatorioFormMobile))
    .injector.get(RelatorioFormMobile);
  return { fixture, form };
}

async function submit(form: RelatorioFormMobile) {
  void form.submit();
  await settle();
  const buttons = [...document.querySelectorAll<HTMLElement>('app-confirmation-dialog button')];
  buttons.at(-1)?.click();
  await settle();
}

const NIGHTS = 'numNoitesDeslocacao';

const lock = (...keys: string[]) =>
  Object.fromEntries(keys.map((key) => [key, { label: key, visible: true }]));

const favourite = (tp_expense: string, id: string) => ({
  id,
  contexto: { id: tp_expense, description: tp_expense, tp_expense },
  tipo: { id, description: 'Viatura' },
  selected: true,
});

describe('the report screen', () => {
  it.each([
    ['no report', 'get_current_header', ok({}), 'Não há despesas por submeter', true],
    ['an old server', 'GET_CONFIGS_APP', ok({ configs: { version: 101399 } }), 'A versão', false],
    [
      'an unread configuration',
      'GET_CONFIGS_APP',
      httpError(500),
      'Não foi possível carregar',
      false,
    ],
    [
      'an empty reply',
      'GET_CONFIGS_APP',
      { status: 1, message: [] },
      'Não foi possível carregar',
      false,
    ],
    ['an unread report', 'get_current_header', httpError(500), 'Não foi possível carregar', false],
  ])('tells %s, and offers "add" only for the first', async (_, path, reply, text, adds) => {
    setUp().server.on(path, reply);
    const { fixture } = await openScreen(RelatorioMobile);
    expect(fixture.nativeElement.textContent).toContain(text);
    expect(TestBed.inject(KelFabService).isFabVisible()).toBe(adds);
    const hasPicker = TestBed.inject(KelColaboradorService).isColabAutocompleteVisble();
    expect(hasPicker).toBe(path === 'get_current_header');
  });

  it('has the steps of the payment type, and sends nothing that the type has switched off', async () => {
    const { server, sentTo } = setUp();
    server.on('get_current_header', ok({ id: '7', payment_type: 'A', lines: MEAL }));
    const { fixture, form } = await openReport();
    const steps = () => textsIn(fixture.nativeElement, 'mat-step-header .title');
    expect(steps()).toEqual(['Despesas', 'Pagamento']);

    await enter(form, 'pagamentoForm.tipoPagamento', { ID: '1', DESCRIPTION: 'Banco', TYPE: 'T' });
    await enter(form, 'pagamentoForm.nib', '99');
    form.onEdit(true);
    await enter(form, 'pagamentoForm.tipoPagamento', {
      ID: '3',
      DESCRIPTION: 'Cartão',
      TYPE: 'CC',
    });
    expect(steps()).toEqual(['Despesas', 'Pagamento', 'Adiantamentos', 'Deslocações']);
    await enter(form, 'pagamentoForm.cartaoCredito', { ID: '8', CARD_NR: '1234' });
    await enter(form, 'adiantamentoForm.adiantamentos', [{ ID: '61' }]);
    form.onEdit(true);
    await enter(form, 'pagamentoForm.tipoPagamento', {
      ID: '2',
      DESCRIPTION: 'Empresa',
      TYPE: 'A',
    });
    expect(form.isFormValid()).toBe(true);

    await submit(form);
    const parts = ['pv_payment_type', 'pv_nib', 'pv_pay_exp_card_id', 'parr_advancement'];
    expect(parts.map((name) => sentTo('set_header').get(name))).toEqual(['A', '35', '', null]);
  });

  const hidden = { visible: false };

  it('sends no hidden BIC beside the IBAN of another bank', async () => {
    const { server, sentTo } = setUp();
    server
      .on('GET_CONFIGS_APP', ok({ configs: { ...CONFIG, bic_swift: 'TESTPTPL' } }))
      .on('get_current_header', ok({ id: '7', payment_type: 'T', lines: MEAL }))
      .on('set_header', refused())
      .on('RelatorioMobile.json', {
        ...reportView,
        view: { ...reportView.view, iban: {} },
        insert: { ...reportView.insert, swift: hidden },
      });
    const { form } = await openReport();
    for (const [iban, bic] of Object.entries({ ES91: '', PT50: 'TESTPTPL' })) {
      await enter(form, 'pagamentoForm.iban', iban);
      await submit(form);
      expect(sentTo('set_header').get('pv_bic_swift')).toBe(bic);
    }
  });

  it('pays with the only card if the card field is hidden', async () => {
    const { server, sentTo } = setUp();
    const insert = { ...reportView.insert, cartaoCredito: hidden };
    server
      .on('get_current_header', ok({ id: '7', payment_type: 'CC', lines: MEAL }))
      .on('get_expenses_cards', ok({ Cards: { ID: '8', CARD_NR: '1234' } }))
      .on('RelatorioMobile.json', { ...reportView, insert });
    const { form } = await openReport();
    await submit(form);
    expect(sentTo('set_header').get('pv_pay_exp_card_id')).toBe('8');
  });

  it('is not sent without expenses', async () => {
    const days = { d_start: '2026-03-05', d_end: '2026-03-06' };
    setUp().server.on('get_current_header', ok({ id: '7', payment_type: 'T', ...days }));
    const { fixture, form } = await openReport();
    const reason = 'Para gravar, complete: Despesas';
    expect([form.heldBack(), ...textsIn(fixture.nativeElement, 'held-back')]).toEqual([
      reason,
      reason,
    ]);
  });

  it('has no step whose fields are all hidden', async () => {
    const { server } = setUp();
    const insert = { ...reportView.insert, adiantamentos: hidden };
    server
      .on('get_current_header', ok({ id: '7', payment_type: 'T' }))
      .on('RelatorioMobile.json', { ...reportView, insert });
    const { fixture } = await openReport();
    const steps = textsIn(fixture.nativeElement, 'mat-step-header .title');
    expect(steps).toEqual(['Despesas', 'Pagamento', 'Deslocações']);
  });

  it.each([
    ['as shipped', {}, {}, ['NIB'], { pv_nib: '35', pv_iban: null }],
    ['with a hidden NIB', {}, { nib: hidden }, [], { pv_nib: '35', pv_iban: null }],
    [
      'where the organisation names the IBAN',
      { iban: hidden },
      {},
      ['IBAN', 'BIC'],
      { pv_nib: null, pv_iban: 'PT50' },
    ],
    [
      'where it names the IBAN to hide it',
      { iban: hidden },
      { iban: hidden },
      [],
      { pv_nib: null, pv_iban: 'PT50' },
    ],
  ])('shows no account but the one that it pays to, %s', async (_, view, insert, labels, parts) => {
    const { server, sentTo } = setUp();
    server
      .on('get_current_header', ok({ id: '7', payment_type: 'T', lines: MEAL }))
      .on('RelatorioMobile.json', {
        ...reportView,
        view: { ...reportView.view, ...view },
        insert: { ...reportView.insert, ...insert },
      });
    const { form } = await openReport();
    form.stepperIndex.set(1);
    await settle();
    const shown = textsIn(document, 'mat-label').filter((label) => /NIB|IBAN|BIC/.test(label));
    await submit(form);
    const sent = Object.keys(parts).map((name) => [name, sentTo('set_header').get(name)]);
    expect([shown, Object.fromEntries(sent)]).toEqual([labels, parts]);
  });
});

describe('the report form, built anew after a refusal or an expense', () => {
  const onDay = (day: number) => ({ id: String(day), d_start: `2026-03-0${day}` });

  it('covers every line, unless the user has set another period', async () => {
    const { server, sentTo } = setUp();
    const report = { id: '7', d_start: '2026-03-05', d_end: '2026-03-05' };
    server.on('get_current_header', ok({ ...report, lines: [2, 5, 9].map(onDay) }));
    server.on('set_header', refused());
    const sentPeriod = async (form: RelatorioFormMobile) => {
      await submit(form);
      return ['pv_d_start', 'pv_d_end'].map((name) => sentTo('set_header').get(name));
    };
    const { fixture, form } = await openReport();
    expect(await sentPeriod(form)).toEqual(['2026-03-02', '2026-03-09']);
    await enter(form, 'pagamentoForm.dataFim', '2026-03-06');
    form.onEdit(true);
    fixture.destroy();

    const again = await openReport();
    expect(await sentPeriod(again.form)).toEqual(['2026-03-02', '2026-03-06']);
    again.fixture.destroy();
    server.on(
      'get_current_header',
      ok({ ...report, lines: [2, 5, 9, 8].map(onDay).concat({ id: '1', d_start: '2026-03-11' }) }),
    );
    expect(await sentPeriod((await openReport()).form)).toEqual(['2026-03-02', '2026-03-11']);
  });

  it('charges no project that the user has taken out', async () => {
    const { server, sentTo } = setUp();
    const project = { id: '30', description: 'Feira' };
    server.on('get_current_header', ok({ id: '7', payment_type: 'T', project, lines: MEAL }));
    server.on('GET_STRUCT_GROUPS_IN_TYPE', ok({ groups: project }));
    server.on('set_header', refused());
    const { fixture, form } = await openReport();
    await enter(form, 'pagamentoForm.projeto', '');
    await submit(form);
    fixture.destroy();
    const again = await openReport();
    again.form.stepperIndex.set(1);
    await settle();
    await submit(again.form);
    expect(sentTo('set_header').get('pv_project')).toBe('');
  });

  it('opens each finished step by its header', async () => {
    const { server, expenses } = setUp();
    server.on('get_current_header', ok({ id: '7', payment_type: 'T', lines: MEAL }));
    await expenses.loadUserConfig();
    expenses.setStepIndex(3);
    expenses.setStepIndex(0);
    const { fixture, form } = await openReport();
    const headers = fixture.nativeElement.querySelectorAll('mat-step-header');
    headers[2].click();
    await settle();
    expect(form.stepperIndex()).toBe(2);
  });

  it('stands as it was after a lost session', async () => {
    const { server } = setUp();
    server
      .on('get_current_header', ok({ id: '7', payment_type: 'A', lines: MEAL }))
      .on('set_header', { status: 0, id: 401, message: ['Missing authentication'] });
    const { form } = await openReport();
    await submit(form);
    expect([server.requestsTo('set_header').length, form.loaded()]).toEqual([1, true]);
  });
});

describe('the line form', () => {
  it('keeps a stored rate, and sends that of the currency chosen last where it is locked', async () => {
    const { server, sentTo, expenses } = setUp();
    const cambio = { ...lineView.edit.cambio, editable: false };
    server.on('DespesasMobile.json', { ...lineView, edit: { ...lineView.edit, cambio } });
    const pounds = lateReply();
    server.on('pv_currency_org=2', pounds.reply);
    server.on('pv_currency_org=4', ok({ exchange_rate: '1.05' }));
    const form = await openForm(DespesaMobile, expenses, MEAL);
    const rate = () => form.form().controls['cambio'].value as string;
    expect([rate(), server.requestsTo('get_exchange_rate').length]).toEqual(['0.8', 0]);

    await enter(form, 'moeda', { id: '2', code: 'GBP' });
    expect(rate()).toBe('');
    await enter(form, 'moeda', { id: '4', code: 'CHF' });
    pounds.answer(ok({ exchange_rate: '1.17' }));
    await settle();
    expect(textsIn(document, 'view-field').join()).toContain('1,05');
    await form.submit();
    expect(sentTo('set_expenses_mobile').get('pv_exchange_rate')).toBe('1.05');
  });

  it('waits with its save for the rate of a new currency, or for a typed one', async () => {
    const { server, sentTo, expenses } = setUp();
    const form = await openForm(DespesaMobile, expenses, MEAL);
    const state = () => [form.isFormValid(), ...textsIn(document, 'record-save-state')];
    const pounds = lateReply();
    server.on('pv_currency_org=2', pounds.reply);
    await enter(form, 'moeda', { id: '2', code: 'GBP' });
    await form.submit();
    expect(state()).toEqual([false, 'A carregar: Câmbio']);
    pounds.answer(httpError(500));
    await settle();
    expect(state()).toEqual([false, 'Não foi possível carregar: Câmbio']);
    expect(server.requestsTo('set_expenses_mobile')).toEqual([]);
    server.on('pv_currency_org=2', ok({ exchange_rate: '1.17' }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    expect(form.form().value.cambio).toBe('1.17');
    for (const text of ['', 'abc']) {
      await enter(form, 'cambio', text);
      expect(state()).toEqual([false, 'Para gravar, complete: Câmbio']);
    }
    await enter(form, 'cambio', '1,18');
    await form.submit();
    expect(sentTo('set_expenses_mobile').get('pv_exchange_rate')).toBe('1.18');
  });

  it.each([
    ['a stored rate as it came', '0,80', [], '', '0,80'],
    ['a typed one as the stored one was written', '0,80', [], '0,9', '0,9'],
    ['a typed one with a point, where the stored one tells no sign', '1', [], '0,9', '0.9'],
    ['a proposed one as it came', '0.8', ['2'], '', '1,170'],
    ['a typed one as the proposed one was written', '0.8', ['2'], '1,2', '1,2'],
    ['a stored one as it came, after another currency', '0.8', ['2', '1'], '', '0.8'],
  ])('sends %s', async (_, exchange_rate, currencies, typed, sent) => {
    const { server, sentTo, expenses } = setUp();
    server.on('get_exchange_rate', ok({ exchange_rate: '1,170' }));
    const form = await openForm(DespesaMobile, expenses, { ...MEAL, exchange_rate });
    for (const id of currencies) await enter(form, 'moeda', { id, code: 'GBP' });
    await enter(form, 'motivo', 'Feira');
    if (typed) await typeInto('Câmbio', typed);
    await form.submit();
    expect(sentTo('set_expenses_mobile').get('pv_exchange_rate')).toBe(sent);
  });

  it('needs no exchange rate if the server has none and the field is hidden', async () => {
    const { server, sentTo, expenses } = setUp();
    const cambio = { ...lineView.edit.cambio, visible: false };
    server.on('DespesasMobile.json', { ...lineView, edit: { ...lineView.edit, cambio } });
    server.on('get_exchange_rate', refused('Sem câmbio'));
    const form = await openForm(DespesaMobile, expenses, MEAL);
    await enter(form, 'moeda', { id: '2', code: 'GBP' });
    expect(form.isFormValid()).toBe(true);
    await form.submit();
    expect(sentTo('set_expenses_mobile').get('pv_exchange_rate')).toBe('');
  });

  it('sends a plate that was typed and not added, but no part of one', async () => {
    const { sentTo, expenses } = setUp();
    const toll = { ID: '38', DESCRIPTION: 'Portagens', VLD_LICENSE_PLATE: 'S' };
    const form = await openForm(DespesaMobile, expenses, MEAL);
    await enter(form, 'tipo', toll);
    await enter(form, 'matricula', '12-AB-3');
    expect([form.isFormValid(), ...textsIn(document, 'record-save-state')]).toEqual([
      false,
      'Para gravar, complete: Matrícula',
    ]);
    await enter(form, 'matricula', '12-AB-35 ');
    await form.submit();
    expect(sentTo('set_expenses_mobile').get('pv_license_plate')).toBe('12-AB-35');
  });

  const RIDE = (amount: string, type: string): LineRecord => ({
    id: '8',
    contexto: { id: 'KM', description: 'Km', tp_expense: 'KM' },
    id_exp_items: { id: type, descricao: 'Viatura' },
    itinerary: { id: '3', description: 'Porto' },
    amount,
    cost: '0.4',
  });
  const PORTO = { ID: '3', VALUE: 'Porto', KMS: '313' };
  type Step = [path: string, value: unknown];

  it.each<[string, LineRecord | undefined, Step[], Record<string, string | null>]>([
    [
      'the rate of the currency that it came back to',
      undefined,
      [
        ['DG', '31'],
        ['valor', '10'],
        ['moeda', { id: '2', code: 'GBP' }],
        ['DG', '32'],
        ['moeda', { id: '44', code: 'EUR' }],
      ],
      { pv_currency: '44', pv_exchange_rate: '' },
    ],
    [
      'the rate of the currency that it has after none',
      undefined,
      [
        ['DG', '31'],
        ['valor', '10'],
        ['moeda', { id: '2', code: 'GBP' }],
        ['moeda', ''],
        ['moeda', { id: '3', code: 'USD' }],
      ],
      { pv_currency: '3', pv_exchange_rate: '0.92' },
    ],
    [
      'the kilometres of the itinerary that it came back to',
      undefined,
      [
        ['KM', '40'],
        ['itinerario', PORTO],
        ['tipo', TYPES[1]],
        ['quantidadeKm', '900'],
        ['tipo', TYPES[0]],
      ],
      { pv_amount: '313', pv_id_itinerary: '3' },
    ],
    [
      'its own kilometres while its itinerary is the same',
      RIDE('300', '40'),
      [
        ['itinerario', PORTO],
        ['motivo', 'Feira'],
      ],
      { pv_amount: '300' },
    ],
    [
      'no kilometres as lunches',
      RIDE('120', '41'),
      [
        ['DG', '31'],
        ['valor', '10'],
      ],
      { pv_quantity: '', pv_amount: null, pv_id_itinerary: null, pv_cost: '10' },
    ],
  ])('sends %s', async (_, stored, steps, parts) => {
    const { server, sentTo, expenses } = setUp();
    server
      .on('get_exchange_rate', ok({ exchange_rate: '1.17' }))
      .on('pv_currency_org=3', ok({ exchange_rate: '0.92' }));
    const form = await openForm(DespesaMobile, expenses, stored);
    for (const [path, value] of steps) {
      if (path in form.form().controls) await enter(form, path, value);
      else form.onFavSelected(favourite(path, String(value)));
      await settle();
    }
    await form.submit();
    const sent = sentTo('set_expenses_mobile');
    expect(Object.fromEntries(Object.keys(parts).map((key) => [key, sent.get(key)]))).toEqual(
      parts,
    );
  });

  it.each<[string, string[], LineRecord, Step[], Record<string, string | null>]>([
    [
      'type, with its context',
      ['tipo', 'colaboradores'],
      { ...MEAL, colaboradores: [{ CAD_NRE: '1008' }] },
      [
        ['contexto', { CTXT_ID: 'c2', TP_EXPENSE: 'DG' }],
        ['contexto', { CTXT_ID: 'c1', TP_EXPENSE: 'DG' }],
      ],
      { pv_item_id: '31', parr_add_employees: '1008' },
    ],
    [
      'plate, with its type',
      ['matricula'],
      { ...RIDE('120', '41'), license_plate: '77-ZX-01' },
      [
        ['tipo', TYPES[0]],
        ['tipo', TYPES[1]],
        ['itinerarioLivre', 'Porto'],
      ],
      { pv_license_plate: '77-ZX-01' },
    ],
    [
      'end, with its start',
      ['dataFim'],
      {
        ...{ id: '8', d_start: '2026-03-05', d_end: '2026-03-07' },
        ...{ contexto: { id: 'c5', tp_expense: 'AC' }, id_exp_items: { id: '31' } },
      },
      [['dataInicio', '2026-03-10']],
      { pv_d_start: '2026-03-10', pv_d_end: '2026-03-12' },
    ],
  ])('keeps its locked %s', async (_, keys, stored, steps, parts) => {
    const { server, sentTo, expenses } = setUp();
    const edit = { ...lineView.edit, ...lock(...keys) };
    server.on('DespesasMobile.json', { ...lineView, edit });
    const form = await openForm(DespesaMobile, expenses, stored);
    for (const [path, value] of steps) await enter(form, path, value);
    await form.submit();
    const sent = sentTo('set_expenses_mobile');
    expect(Object.fromEntries(Object.keys(parts).map((key) => [key, sent?.get(key)]))).toEqual(
      parts,
    );
  });

  it('is not saved before it knows what the type of a favourite asks', async () => {
    const { server, expenses } = setUp();
    const types = lateReply();
    server.on('get_user_contexts_items_ac', types.reply);
    const form = await openForm(DespesaMobile, expenses);
    form.onFavSelected(favourite('KM', '41'));
    await settle();
    const state = () => [form.isFormValid(), ...textsIn(document, 'record-save-state')];
    expect(state()).toEqual([false, 'A carregar: Tipo']);
    types.answer(httpError(500));
    await settle();
    expect(state()).toEqual([false, 'Não foi possível carregar: Tipo']);
    server.on('get_user_contexts_items_ac', ok({ ITEMS_CTXT: TYPES[1] }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    expect(state()).toEqual([false, 'Para gravar, complete: Quilómetros, Percurso']);
  });

  it('sends no values of fields that the new kind of expense hides', async () => {
    const { sentTo, expenses } = setUp();
    const form = await openForm(DespesaMobile, expenses);
    form.onFavSelected(favourite('DG', '31'));
    await settle();
    await enter(form, 'moeda', { id: '2', code: 'GBP' });
    await enter(form, 'valor', '500');
    form.onFavSelected(favourite('SD', '60'));
    await settle();
    await form.submit();
    const parts = ['pv_item_id', 'pv_cost', 'pv_currency', 'pv_exchange_rate'];
    expect(parts.map((name) => sentTo('set_expenses_mobile').get(name))).toEqual([
      '60',
      null,
      '44',
      '',
    ]);
  });

  it('lengthens no allowance by itself', async () => {
    const { expenses } = setUp();
    await expenses.loadUserConfig();
    const days = { d_start: '2026-02-02', d_end: '2026-02-20' };
    expenses.setCurrentHeaderSelected(new ExpenseReport({ id: '7', payment_type: 'T', ...days }));
    const { screen } = await openScreen(DespesaMobile);
    screen.onFavSelected(favourite('AC', '31'));
    await enter(screen, 'dataInicio', '2026-03-05');
    expect(screen.heldBack()).toContain('Data de fim');
  });

  it('is not saved with a typed cost centre that no look-up has confirmed', async () => {
    const form = await openForm(DespesaMobile, setUp().expenses, MEAL);
    await enter(form, 'centroCusto', 'Formação');
    expect(form.isFormValid()).toBe(false);
    await enter(form, 'centroCusto', '');
    await enter(form, 'motivo', 'Cliente');
    expect(form.isFormValid()).toBe(true);
  });

  it('takes the only car after a new type, but never over a typed or cleared plate', async () => {
    const { expenses } = setUp();
    const form = await openForm(DespesaMobile, expenses, {
      id: '8',
      contexto: { id: 'c4', description: 'Km', tp_expense: 'KM' },
      id_exp_items: { id: '41', descricao: 'Viatura' },
      license_plate: '77-ZX-01',
    });
    const plate = () => form.form().controls['matricula'].value as unknown;
    expect(plate()).toMatchObject({ ID: 'NEW', PLATE: '77-ZX-01' });
    for (const text of ['', '12-AB-3']) {
      await enter(form, 'matricula', text);
      expect([plate(), form.showAddMatricula()]).toEqual([text, false]);
    }
    await enter(form, 'matricula', '12-AB-35');
    expect(form.showAddMatricula()).toBe(true);
    form.updMatricula();
    await settle();
    expect([plate(), form.showAddMatricula()]).toMatchObject([{ PLATE: '12-AB-35' }, false]);
    await enter(form, 'tipo', TYPES[0]);
    expect(plate()).toEqual(CAR);
  });

  it('formats the values of locked fields', async () => {
    const { server, expenses } = setUp();
    const locked = ['data', 'valor', 'motivoValorExcedido'].map((key) => [key, { visible: true }]);
    const edit = { ...lineView.edit, ...Object.fromEntries(locked) };
    server
      .on('GET_CONFIGS_APP', ok({ configs: { ...CONFIG, show_reason_exceeded: 'Y' } }))
      .on('DespesasMobile.json', { ...lineView, edit });
    await openForm(DespesaMobile, expenses, { ...MEAL, cost: '10,5', reasonExceeded: 'CLI' });
    expect(textsIn(document, 'view-field .value')).toEqual(['2026-03-05', '10,5', 'CLI']);
  });

  it('fills in each hidden field that has only one option', async () => {
    const { server, sentTo, expenses } = setUp();
    const hidden = ['tipoPagamento', 'contexto', 'tipo', 'itinerario'].map((key) => [
      key,
      { visible: false },
    ]);
    const insert = { ...lineView.insert, ...Object.fromEntries(hidden) };
    server
      .on('DespesasMobile.json', { ...lineView, insert })
      .on('get_payment_type_ac', httpError(500))
      .on('get_user_contexts_ac', ok({ CTXT: { CTXT_ID: 'c4', TP_EXPENSE: 'KM' } }))
      .on('get_user_contexts_items_ac', ok({ ITEMS_CTXT: TYPES[0] }))
      .on('get_exp_itineraries_ac', ok({ ITINERARIES: { ID: '3', KMS: '313' } }));
    await expenses.loadUserConfig();
    const { screen } = await openScreen(DespesaMobile);
    server.on('get_payment_type_ac', ok({ PAYMENT_TYPE: { ID: '1', TYPE: 'T' } }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    await enter(screen, 'motivo', 'Cliente');
    expect(screen.isFormValid()).toBe(true);
    await screen.submit();
    const parts = ['pv_tipo_pagamento', 'pv_item_id', 'pv_id_itinerary', 'pv_amount'];
    expect(parts.map((name) => sentTo('set_expenses_mobile').get(name))).toEqual([
      'T',
      '40',
      '3',
      '313',
    ]);
  });

  it('asks for favourites of no report before there is one', async () => {
    const { server, expenses } = setUp();
    await expenses.loadUserConfig();
    const { screen } = await openScreen(DespesaMobile);
    await enter(screen, 'tipoPagamento', { ID: '1', TYPE: 'T' });
    const asked = server.requestsTo('get_user_contexts?');
    expect(asked.map((request) => param(request, 'pv_header_id'))).toEqual(['']);
  });

  it('takes the tax number of a foreign company', async () => {
    const { expenses } = setUp();
    const form = await openForm(DespesaMobile, expenses, MEAL);
    await typeInto('NIF', 'B 12345678');
    expect([form.form().value.nif, form.isFormValid()]).toEqual(['B12345678', true]);
  });

  it('checks the fields of the kind chosen last, and can be filled by favourite and scan', async () => {
    const { sentTo, expenses } = setUp();
    const form = await openForm(DespesaMobile, expenses);
    const tap = async (kind: string, id: string) => {
      form.onFavSelected(favourite(kind, id));
      await settle();
      await settle();
    };
    await tap('KM', '41');
    expect(textsIn(document, 'mat-label')).toContain('Quilómetros');
    await tap('SD', '');
    expect(form.isFormValid()).toBe(true);
    await tap('DG', '31');
    expect(form.isFormValid()).toBe(false);

    form.imagenScan('A:500000000*F:20260305*O:12.50');
    await settle();
    expect(form.isFormValid()).toBe(true);
    await form.submit();
    const parts = ['pv_item_id', 'pv_d_start', 'pv_cost', 'pv_nif', 'pv_currency'];
    expect(parts.map((name) => sentTo('set_expenses_mobile').get(name))).toEqual([
      '31',
      '2026-03-05',
      '12.50',
      '500000000',
      '44',
    ]);
  });
});

describe('the displacement form', () => {
  it('can be saved as it opens when it opens complete, and lengthens no period by itself', async () => {
    const { expenses } = setUp();
    const report = new ExpenseReport({ d_start: '2026-03-05', d_end: '2026-03-06' });
    expenses.setCurrentDeslocacao(new ExpenseDisplacement({}, report.pagamentoForm));
    const form = await openForm(DeslocacoesForm, expenses);
    expect(form.isFormValid()).toBe(true);
    for (const [key, day] of [
      ['dataInicioDeslocacao', '2026-03-10'],
      ['dataFimDeslocacao', ''],
    ]) {
      await enter(form, key, day);
      expect(form.isFormValid()).toBe(false);
    }
  });

  it.each([
    [{}, '9'],
    [{ ID_COUNTRY: '2' }, undefined],
    [{ ID_COUNTRY: '2', ID_ZONE: '14' }, '14'],
  ])('opens %j with the zone %j', async (record, zone) => {
    const { server, expenses } = setUp();
    server.on('get_sc_countries_ac', (request: HttpRequest<unknown>) =>
      ok({ PAISES: { ID: Number(param(request, 'pv_id')), NAME: 'País', ALPHA_2: 'XX' } }),
    );
    expenses.setCurrentDeslocacao(new ExpenseDisplacement(record));
    const form = await openForm(DeslocacoesForm, expenses);
    expect(form.form().value.zonaDeslocacao.id).toBe(zone);
  });

  it('changes locked fields with the country and the days, and back again', async () => {
    const { server, sentTo, expenses } = setUp();
    const edit = { ...stayView.edit, ...lock('zonaDeslocacao', 'dataFimDeslocacao', NIGHTS) };
    server
      .on('DeslocacaoForm.json', { ...stayView, edit })
      .on('get_zones', ok({ ZONES: '' }))
      .on('set_expenses_countries', refused());
    const days = { D_START: '2026-03-05', D_END: '2026-03-07', NR_DAYS: '3' };
    expenses.setCurrentDeslocacao(
      new ExpenseDisplacement({ ID: '5', ID_COUNTRY: '1', ID_ZONE: '9', ...days }),
    );
    const form = await openForm(DeslocacoesForm, expenses);
    const sent: unknown[] = [];
    for (const [path, value] of [
      ['paisDeslocacao', { ID: '2', NAME: 'Espanha' }],
      ['paisDeslocacao', { ID: '1', NAME: 'Portugal' }],
      ['dataInicioDeslocacao', '2026-03-10'],
      ['dataInicioDeslocacao', '2026-03-05'],
    ] as const) {
      await enter(form, path, value);
      await form.submit();
      const parts = ['pv_id_zone', 'pv_d_end', 'pv_nr_days'];
      sent.push(parts.map((name) => sentTo('set_expenses_countries').get(name)).join(' '));
    }
    expect(sent).toEqual([' 2026-03-07 3', '9 2026-03-07 3', '9 2026-03-12 2', '9 2026-03-07 3']);
  });

  it('counts the nights of a new stay if the field is locked', async () => {
    const { server, sentTo, expenses } = setUp();
    const insert = { ...stayView.insert, ...lock(NIGHTS) };
    server.on('DeslocacaoForm.json', { ...stayView, insert });
    const { pagamentoForm } = new ExpenseReport({ d_start: '2026-03-05', d_end: '2026-03-07' });
    expenses.setCurrentDeslocacao(new ExpenseDisplacement({}, pagamentoForm));
    const form = await openForm(DeslocacoesForm, expenses);
    await form.submit();
    expect(sentTo('set_expenses_countries').get('pv_nr_days')).toBe('2');
  });

  it('fills the row of a parent form, follows the period, and leaves the floating button alone', async () => {
    setUp();
    const period = TestBed.inject(ExpensesTempService);
    period.setDataIni('2026-03-05');
    const keys = Object.keys(stayView.insert).filter((key) => key.endsWith('Deslocacao'));
    const controller = new FormGroup(
      Object.fromEntries(keys.map((key) => [key, new FormControl()])),
    );
    const content = new ExpenseDisplacement({ D_END: '2026-03-06' });
    await openScreen(DeslocacoesForm, { context: {}, controller, content, idx: 1 });
    const dates = () =>
      ['dataInicioDeslocacao', 'dataFimDeslocacao'].map(
        (id) => document.querySelector<HTMLInputElement>(`input#${id}1`)?.value,
      );
    expect(dates()).toEqual(['2026-03-05', '2026-03-06']);
    period.setDataFim('2026-03-07');
    await settle();
    expect(dates()).toEqual(['2026-03-05', '2026-03-07']);
    expect(controller.value['numNoitesDeslocacao']).toBe('0');
    expect(TestBed.inject(KelFabService).isFree()).toBe(true);
  });
});
