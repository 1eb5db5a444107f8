import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { ANA, RUI, setUpSignedIn } from '@testing/signed-in';
import { httpError, ok, refused, shownMessage } from '@testing/test-client';
import { lateReply } from '@testing/test-views';
import { AdvanceService } from '../advances/advance-service';
import { Advancement } from '../advances/advancement';
import { ExpensesService } from '../expenses-service';
import { CompanyLookupService } from './company-lookup-service';
import { TravelDisplacement } from './travel-displacement';
import { TravelExpense } from './travel-expense';
import { TravelService } from './travel-service';

const TRAVEL = { ID: '501', HEADER_ID: '7', PROJECT_ID: '30', REASON: 'Feira', DOC_LENGTH: '1' };
const LEG = { ID: '91', ZONE_2: '12', TYPE: 'I', D_START: '05-03-2026', H_START: '09:00' };
const LINE = { ID: '95', ID_EXP_ITEMS: '31', D_START: '06-03-2026', REJ_LINE: 'Sim' };
const ADVANCE = { ID: '61', ID_EXP_ITEMS: '5', VALUE: '150,5', CURRENCY: '44' };

function setUp() {
  TestBed.configureTestingModule({
    providers: [TravelService, AdvanceService, ExpensesService, CompanyLookupService],
  });
  const { server, auth } = setUpSignedIn(ANA);
  server
    .on('http://hr/', ok({ text: 'Feito' }))
    .on('get_travel_displacements', ok({ DISPLACEMENTS: LEG }))
    .on('get_lines_assoc_travel', ok({ LINES: [{ ...LINE, EXCHANGE_RATE: '1,17' }] }))
    .on(
      'get_exp_expenses_emps?pv_exp_line_id=95',
      ok({ EXP_EMPS: [{ CAD_NRE: '2' }, { CAD_NRE: '3' }] }),
    )
    .on('get_advanc_assoc_travel', ok({ ADVANCEMENTS: [ADVANCE] }))
    .on('get_travel_attachments', ok({ ATTACHMENTS: { DOC_LINK: 'docs/7', NAME: 'bilhete.txt' } }))
    .on('docs/7', new Blob(['ida']));
  /** The last request as a text: its address, then the parts of its form data. */
  const sent = () => {
    const { urlWithParams, body } = server.requests.at(-1)!;
    const parts = body instanceof FormData ? [...body] : [];
    const pairs = parts.map(([name, it]) => `${name}=${it instanceof File ? it.name : it}`);
    return [urlWithParams.replace('http://hr/', ''), ...pairs].join(' ');
  };
  return { server, auth, sent, travels: TestBed.inject(TravelService) };
}

describe('the travel and advance procedures', () => {
  afterEach(() => {
    dateMask.set(ISO_MASK);
    vi.restoreAllMocks();
  });

  it('sends a travel back whole, with its days in a mask that puts the day first', async () => {
    const { travels, sent, server } = setUp();
    dateMask.set('DD-MM-YYYY');
    const form = await travels.getAllTravelInfo({ ...TRAVEL }, false);
    expect(server.requestsTo('docs/7')[0].method).toBe('POST');
    form.expenses[0].dataBuy = new Date(2026, 2, 1);
    travels.setCloseExpTravelTrue(true);
    await travels.setTravel(form, '1001');

    expect(
      sent()
        .replaceAll(/parr_displ_|parr_exp_line_/g, '.')
        .split(' '),
    ).toEqual(
      `pay_exp_travel_json.set_travel_header
      pv_id=501 pv_header_id=7 pv_project=30 pv_cost_center= pv_reason=Feira pv_obs=
      pv_doc=bilhete.txt
      .id=91 .d_start=05-03-2026 .h_start=09:00 .d_end= .h_end= .zone_1= .zone_2=12 .type=I .obs=
      .id=95 .id_exp_items=31 .d_start=06-03-2026 .date_buy=01-03-2026 .quantity=1 .obs= .value=
      .rej_line=Y .nr_doc= .nif= .currency= .exchange_rate=1,17 .sigla_e_invoice= .sigla_e_imput=
      .employees=2 .employees=3 .employees_cnt=2 .doc_cnt=0
      pv_adv_id=61 pv_adv_currency=44 pv_adv_value=150.5 pv_adv_iban= pv_adv_bic_swift=
      pv_adv_id_exp_items=5 pv_cad_nre=1001 pv_close_exp_travel=Y`.split(/\s+/),
    );
  });

  it('opens a travel with the data of the list that is still being read again', async () => {
    const { travels, server } = setUp();
    const { reply, answer } = lateReply<object>();
    server.on('get_travel_header', reply);
    void travels.getTravels();
    const reading = travels.getAllTravelInfo({ ...TRAVEL }, true);
    answer(ok({ TRAVELS: [{ ...TRAVEL, REASON: 'Congresso' }] }));
    expect((await reading).travel.reason).toBe('Congresso');
  });

  it.each<[string, object, object?]>([
    ['get_travel_displacements', httpError(0)],
    ['get_travel_displacements', refused(), { D_START: '05-03-2026' }],
    ['get_lines_assoc_travel', refused('Erro', -1)],
    ['get_lines_assoc_travel', refused(), { TOT_EXPENSES: ',5' }],
    ['get_exp_expenses_emps', httpError(0)],
    ['get_advanc_assoc_travel', httpError(500)],
    ['get_advanc_assoc_travel', refused(), { ADV_VALUE: '150,5' }],
    ['get_advanc_assoc_travel', ok(), { ADV_VALUE: '150,5' }],
    ['get_travel_attachments', refused()],
    ['docs/7', httpError(404)],
  ])(
    'gives no form when %s fails, since a save would delete that part',
    async (part, reply, row) => {
      vi.spyOn(console, 'error').mockImplementation(() => {});
      const { travels, server } = setUp();
      server.on(part, reply);
      const reading = travels.getAllTravelInfo({ ...TRAVEL, ...row }, true);
      await expect(reading).rejects.toThrow(ReadFailure);
      expect(await shownMessage()).not.toBe('');
      expect(travels.getSelectedTravelForm()).toBeUndefined();
    },
  );

  it('takes a refusal of legs, lines or advance for none', async () => {
    const { travels, server } = setUp();
    server.on('pv_travel_header_id', refused());
    const { displacements, expenses, advancement } = await travels.getAllTravelInfo(
      { ID: '5' },
      true,
    );
    expect([...displacements, ...expenses].map((row) => row.isBlank())).toEqual([true, true]);
    expect(advancement.id).toBe('');
    for (const read of ['getDeslocacoesViagen', 'getDespesasViagen'] as const) {
      expect(await firstValueFrom<unknown>(travels[read]('5'))).toEqual([]);
    }
  });

  it.each([refused(), refused('ORA-06550', -1), httpError(404)])(
    'knows no colleagues where the server answers %j, and says nothing',
    async (reply) => {
      const { travels, server } = setUp();
      server.on('get_exp_expenses_emps', reply);
      const { expenses } = await travels.getAllTravelInfo({ ...TRAVEL }, true);
      expect(expenses).toMatchObject([{ id: '95', expColaboradores: [] }]);
      expect(await shownMessage()).toBe('');
    },
  );

  it('keeps the travel that was opened last, and none for the next user', async () => {
    const { travels, server, auth } = setUp();
    const late = lateReply();
    server.on('displacements?pv_travel_header_id=1', () => late.reply);
    const first = travels.getAllTravelInfo({ ID: '1' }, true);
    await travels.getAllTravelInfo({ ID: '2' }, true);
    late.answer(ok({}));
    await first;
    expect(travels.getSelectedTravelForm()?.id).toBe('2');
    await auth.setAuthUser(RUI);
    expect(travels.getSelectedTravelForm()).toBeUndefined();
  });

  it.each([
    ['wf.act', 'wf.act'],
    ['wf.act?a=1&a=2&b=x=y%26z?', 'wf.act?a=1&a=2&b=x%3Dy%26z%3F'],
  ])('runs the action %s', async (text, request) => {
    const { travels, sent } = setUp();
    await travels.doAction(text);
    expect(sent().replace(/\?$/, '')).toBe(request);
  });

  it('rejects an action that cannot be decoded, or whose reply is empty', async () => {
    const { travels, server } = setUp();
    server.on('wf.act', ok());
    await expect(travels.doAction('wf.act?a=50%')).rejects.toThrow(URIError);
    await expect(travels.doAction('wf.act')).rejects.toThrow(ReadFailure);
  });

  type Call = (travels: TravelService, advances: AdvanceService) => Promise<unknown>;
  const selection = { length: 1, toIdsData: () => new FormData() };
  const company = (value: unknown) => () =>
    firstValueFrom(TestBed.inject(CompanyLookupService).getEmpresas(value));

  it.each<[RegExp, Call]>([
    [/get_travel_header\?pv_travel_header_id=9$/, (it) => it.getTravelsByKey(9)],
    [/conclude_exp_travel_header\?pv_id=9$/, (it) => it.setTravelConcluded('9')],
    [
      /set_travel_displacements pv_id=91 .* pv_zone_2=12 pv_cad_nre= pv_travel_header_id=501$/,
      (it) => it.setDisplacement(new TravelDisplacement(LEG)),
    ],
    [
      /set_travel_expenses_line pv_id=95 pv_id_exp_header=7 .* pv_id_travel_header=501$/,
      (it) => it.setExpense(new TravelExpense('7', LINE)),
    ],
    [
      /travel_attachments parr_doc=a.pdf pv_cad_nre= pv_travel_header_id=501$/,
      (it) => firstValueFrom(it.setAttachments([new File([], 'a.pdf')]), { defaultValue: 0 }),
    ],
    [/change_planning_status pv_status=2$/, (it) => it.changePlanningStatus(selection, 2)],
    [/advanc_json\?pv_cad_nre=&pv_status=&pv_wfm_status=$/, (_, it) => it.getAdvancements()],
    [/get_exp_adv_lines\?pv_adv_id=61&pv_ctxt=KM$/, (_, it) => it.getExpenses('KM')],
    [/get_adv_resume\?pv_adv_id=61$/, (_, it) => it.getResume()],
    [
      /pv_value=150.5 pv_currency=44 pv_obs= pv_nib= pv_id_country= .* pv_cad_nre=$/,
      (_, it) => it.setAdvancement(new Advancement(ADVANCE)),
    ],
    [/pv_sigla_e=&pv_search=ac&/, company('ac')],
    [/pv_sigla_e=AC&pv_search=&/, company({ ID: 'AC', DESCRIPTION: 'Acme' })],
    [/pv_sigla_e=&pv_search=Acme&/, company({ DESCRIPTION: 'Acme' })],
  ])('asks for %s', async (request, call) => {
    const { travels, sent } = setUp();
    const advances = TestBed.inject(AdvanceService);
    travels.setSelectedTravel(TRAVEL);
    advances.setSelectedAdvancement(ADVANCE);
    await call(travels, advances);
    expect(sent()).toMatch(request);
  });

  it('changes no planning without a selection', async () => {
    const { travels, server } = setUp();
    await expect(travels.changePlanningStatus({ ...selection, length: 0 }, 2)).rejects.toThrow();
    expect(server.requestsTo('change_planning')).toEqual([]);
  });

  it('gives the reason why an advance was not withdrawn', async () => {
    setUp().server.on('cancel_advance', refused('Já foi pago.'));
    const result = await TestBed.inject(AdvanceService).setCancelAdvan('61');
    expect(result).toEqual({ status: -1, text: 'Já foi pago.' });
    expect(await shownMessage()).toBe('Já foi pago.');
  });
});
