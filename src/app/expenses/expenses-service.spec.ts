import { TestBed } from '@angular/core/testing';
import { firstValueFrom, toArray } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { RUI, setUpSignedIn } from '@testing/signed-in';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { lateReply } from '@testing/test-views';
import { ExpensesTempService } from './displacement/expenses-temp-service';
import { ExpensesService } from './expenses-service';
import { ExpenseLine } from './line/expense-line';

function setUp() {
  const client = setUpSignedIn();
  client.server.on('get_param_items', ok({ items: '' }));
  const create = <T>(type: new () => T) => TestBed.runInInjectionContext(() => new type());
  return { ...client, expenses: create(ExpensesService), temp: create(ExpensesTempService) };
}

describe('ExpensesService', () => {
  it.each([
    [ok({ id: '7' }), { id: '7' }],
    [ok({}), undefined],
    [ok(), undefined],
    [refused(), undefined],
    [refused('ORA-01403', -1), undefined],
    [httpError(0), 'failed'],
    [ok('<html>'), 'failed'],
  ])('reads the open report from %j as %j', async (reply, report) => {
    const { server, expenses } = setUp();
    server.on('get_current_header', reply);
    expect(await expenses.getCurrentHeader().catch(() => 'failed')).toEqual(report);
  });

  it('shares one read of the configuration, and keeps only that of the selected employee', async () => {
    const { server, expenses } = setUp();
    const own = lateReply();
    server.on('GET_CONFIGS_APP?pv_cad_nre=1001', own.reply);
    server.on(
      'GET_CONFIGS_APP?pv_cad_nre=1002',
      ok({ configs: { iban: 'theirs', version: '101400' } }),
    );
    const reads = [expenses.loadUserConfig(), expenses.loadUserConfig()];
    TestBed.inject(KelColaboradorService).setColaborador(1002);
    await expenses.loadUserConfig();
    own.answer(ok({ configs: { iban: 'mine' } }));
    await Promise.all(reads);
    expect([expenses.getUserConfig()?.iban, server.requestsTo('CONFIGS').length]).toEqual([
      'theirs',
      2,
    ]);
    expect([101400, 101401].map((version) => expenses.isVersionAct(version))).toEqual([
      true,
      false,
    ]);
  });

  it.each([
    [101400, ok({ id: '7' }), { id: '7' }, 2],
    [101399, refused(), undefined, 1],
  ])(
    'requests newer data together with the version (here %i), and hides a refusal',
    async (version, reply, report, timesAsked) => {
      const { server, expenses } = setUp();
      const config = lateReply();
      server.on('GET_CONFIGS_APP', config.reply).on('get_current_header', reply);
      const read = () =>
        expenses.readSince(101400, expenses.loadUserConfig(), () => expenses.getCurrentHeader());
      const first = read();
      await settle();
      expect(server.requestsTo('get_current_header')).toHaveLength(1);

      config.answer(ok({ configs: { version } }));
      expect([await first, await read()]).toEqual([report, report]);
      expect(server.requestsTo('get_current_header')).toHaveLength(timesAsked);
      await settle();
      expect(document.body.textContent).not.toContain('Recusado');
    },
  );

  it('asks again for currencies that it could not read, and forgets them with the language', async () => {
    const { server, expenses, config } = setUp();
    await settle();
    expect(expenses.getMoedas()).toBeUndefined();
    server.on('get_currencies', ok({ currencies: { id: 44, code: 'EUR' } }));
    await expenses.currencies();
    expect(expenses.getMoedaById('44')).toBe('EUR');
    config.setConfigValue('locale', 'en');
    expect(expenses.getMoedas()).toBeUndefined();
  });

  it('hands no line to the next user', () => {
    const { expenses, auth } = setUp();
    expenses.setCurrentExpenseSelected(new ExpenseLine({ id: '8' }));
    TestBed.inject(KelColaboradorService).setColaborador(1001);
    void auth.setAuthUser(RUI);
    expect(expenses.getCurrentExpenseSelected()).toBeUndefined();
  });

  it('delivers no list after a refusal, where an empty one would empty a stored choice', async () => {
    const { server, expenses } = setUp();
    server.on('get_zones_ac', refused());
    expect(await firstValueFrom(expenses.getZonasAc('Lis', '9').pipe(toArray()))).toEqual([]);
    expect(server.requestsTo('get_zones_ac?pv_id=9&pv_search=&')).toHaveLength(1);
  });

  it('gives the approver the lines with their marks, and never none for a refusal', async () => {
    const { server, expenses } = setUp();
    server.on('get_exp_lines_json', ok({ EXPENSES: [{ REJ_LINE: 'Y' }, { REJ_LINE: 'N' }] }));
    expect(await expenses.getLinesByKey(3)).toMatchObject([
      { selected: true },
      { selected: false },
    ]);
    server.on('get_exp_', refused());
    for (const read of ['getLinesByKey', 'getHeaderByKey', 'getAdiantamentosByKey'] as const) {
      await expect(expenses[read](3)).rejects.toThrow(ReadFailure);
    }
    await expenses.rejectLines(3, 'ver', [1, 2]);
    expect(server.requestsTo('parr_exp_lines_id=1&parr_exp_lines_id=2')).toHaveLength(1);
  });

  it('posts the documents of a report', async () => {
    const { server, expenses } = setUp();
    await expenses.setDocuments({ id: '7', fileUpload: [new File([], 'a'), new File([], 'b')] });
    const body = server.requestsTo('hdr_docs')[0].body as FormData;
    expect([...body.keys()]).toEqual(['pv_header_id', 'pv_doc', 'pv_doc']);
  });
});

describe('ExpensesTempService', () => {
  it('reads the temporary lines, and names them in one value', async () => {
    const { server, temp } = setUp();
    server.on('get_tmp_exp_lines', ok({ EXPENSES: { ID: 7 } }));
    server.on('get_payment_type_ac', ok({ PAYMENT_TYPE: '' }));
    const lines = await firstValueFrom(temp.getDespesasTemp());
    await firstValueFrom(temp.getTipoPagamento('', '', [...lines, { ID: 9 }]));
    const [{ urlWithParams }] = server.requestsTo('get_payment_type_ac');
    expect(decodeURIComponent(urlWithParams)).toMatch(/&parr_tmp_lines_id=7,9$/);
    server.on('get_tmp_exp_lines', refused());
    expect(await firstValueFrom(temp.getDespesasTemp())).toEqual([]);
  });
});
