import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen, setUpViews } from '@testing/test-views';
import { colabModule } from '../colaborador-module';
import { EstatutoFiscalMobile } from './estatuto-fiscal/estatuto-fiscal-mobile';
import { PagamentoMobile } from './pagamento/pagamento-mobile';
import { PayrollRecord } from './payroll-record';
import { PayrollRecordService } from './payroll-record-service';
import type { PayrollTabBase } from './payroll-tab-base';
import { PayslipsService } from './recibos/payslips-service';
import { RecibosMobile } from './recibos/recibos-mobile';
import { RemunerationsService } from './remuneracoes/remunerations-service';

const ROW = {
  ID: 60,
  CAD_NRE: 1007,
  EST_CIVIL_IRS: 'S',
  EST_CIVIL_IRS_DESC: 'Não casado',
  NR_TITUL_IRS: 1,
  TX_FX_IRS: 0,
  IBAN: 'PT50',
  DT_ADC: '2019-02-11',
};

const FAILED = { error: { label: 'Sem leitura', visible: true }, noData: { label: 'Nada' } };

function start(edit: string[] = []) {
  const rules = Object.fromEntries(edit.map((key) => [key, { label: key }]));
  TestBed.configureTestingModule({ providers: colabModule.providers });
  return setUpScreen({ view: FAILED, edit: rules }).server;
}

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

describe('the payroll record', () => {
  it('goes back as it was read: with its zeros, its date, and a code that has no text', () => {
    expect([...new PayrollRecord(ROW).clone().toData()].join(' ')).toBe(
      'pv_id,60 pv_cad_nre,1007 pv_stat_defic, pv_nr_titul_irs,1 pv_est_civil_irs,S ' +
        'pv_tx_fx_irs,0 pv_iban,PT50 pv_bic_swift, pv_desc_file, pv_adc,N ' +
        'pv_dt_adc,2019-02-11 pv_nr_adc,',
    );
  });

  it('can be read for its tax side alone', async () => {
    start().on(
      'vencimentos',
      ok({ CADASTRO_VENCIMENTOS: { ...ROW, ADC: 'S' }, PRT_VENCIMENTOS: {} }),
    );
    const service = TestBed.inject(PayrollRecordService);
    expect((await service.getEstatuto(1007)).clone()).toMatchObject({
      estadoFiscal: { value: 'S', meaning: 'Não casado' },
      adcO: { value: 'S' },
    });
    expect((await service.getPrtEstatuto(1007)).cadNre).toBe('');
  });

  it.each([
    ['tax status', { EST_CIVIL_IRS: 'C', EST_CIVIL_IRS_DESC: 'Casado' }, [true, false]],
    ['account', { IBAN: 'PT51' }, [false, true]],
    ['document', { FILE_DESC: 'Prova' }, [true, true]],
    ['nothing', { ID: 903, WF_PROC_ID: 5 }, [false, false]],
  ])('marks only the tabs that a pending %s touches', async (_, change, marked) => {
    const marks = [];
    const tabs: [Type<PayrollTabBase>, string[]][] = [
      [EstatutoFiscalMobile, ['estadoFiscal', 'nrTitularesIrs', 'upload', 'fileDesc']],
      [PagamentoMobile, ['iban', 'adc', 'dt_adc', 'upload', 'fileDesc']],
    ];
    for (const [tab, keys] of tabs) {
      TestBed.resetTestingModule();
      const reply = ok({ CADASTRO_VENCIMENTOS: ROW, PRT_VENCIMENTOS: { ...ROW, ...change } });
      start(keys).on('vencimentos', reply);
      marks.push((await openScreen(tab, { viewName: 'screen' })).screen.checkOldContent());
    }
    expect(marks).toEqual(marked);
  });
});

describe('a payroll list', () => {
  it.each([
    ['one row', ok({ REMUNERACOES_EMPREGADO: { VALOR: 0 } }), ['0']],
    ['an empty text', ok({ REMUNERACOES_EMPREGADO: '' }), []],
    ['no key', ok({}), 'rejected'],
    ['a refusal', refused(), 'rejected'],
  ])('is read from %s', async (_, reply, amounts) => {
    start().on('pv_status=A', reply);
    const read = TestBed.inject(RemunerationsService).getRemuneracoes(1007);
    expect(
      await read.then(
        ({ lista }) => lista.map((it) => it.valor),
        () => 'rejected',
      ),
    ).toEqual(amounts);
  });
});

describe('payslips', () => {
  const item = (Description: string, Month?: number) => ({ Link: 'r', Month, Description });
  const PAYSLIPS = ok({ 2022: item('Dez', 12), 2023: [item('Set', 9), item('Out', 10)] });
  const DECLARATIONS = ok({ 2021: item('IRS 21'), 2022: item('IRS 22') });

  async function open(payslips: object, declarations: object) {
    const server = start().on('get_receipts_list', payslips).on('declaracoes_irs', declarations);
    TestBed.inject(KelColaboradorService).clear();
    const { fixture, screen } = await openScreen(RecibosMobile, { viewName: 'screen' });
    const shown = fixture.nativeElement.querySelectorAll(
      '[role=alert], h2.kel-no-data, button .text',
    );
    return { server, screen, text: [...shown].map((it) => it.textContent).join() };
  }

  it('are merged with the declarations by year, and are the user’s while nobody is selected', async () => {
    const { server, screen, text } = await open(PAYSLIPS, DECLARATIONS);
    const years = screen
      .content()
      ?.lista.map(({ ano, recibos, declaracoes }) => [
        ano,
        recibos.lista.length,
        declaracoes.lista.length,
      ]);
    expect(years).toEqual([
      ['2021', 0, 1],
      ['2022', 1, 1],
      ['2023', 2, 0],
    ]);
    expect(text).toBe('Out,Set');
    expect(server.requestsTo('pv_cad_nre=1007')).toHaveLength(2);
  });

  it('can be downloaded by their owner alone, however a list writes the number', async () => {
    const { screen } = await open(PAYSLIPS, DECLARATIONS);
    const canDownload = (employee: string) => {
      TestBed.inject(KelColaboradorService).setColaborador(employee);
      return screen.showDownload();
    };
    expect(['01007', '1008'].map(canDownload)).toEqual([true, false]);
  });

  it('on a page of their own are only those of the employee who was picked last', async () => {
    const views = { FenwaColaborador_recibos: { view: FAILED } };
    const { server } = setUpViews(views, [PayslipsService]);
    const colleague = lateReply();
    server.on('declaracoes_irs', DECLARATIONS).on('get_receipts_list', PAYSLIPS);
    server.on('get_receipts_list?pv_cad_nre=1008', () => colleague.reply);
    TestBed.inject(Router).resetConfig([{ path: 'page', component: RecibosMobile }]);
    const harness = await RouterTestingHarness.create();
    const screen = await harness.navigateByUrl('page', RecibosMobile);
    await settle();
    screen.anoSelect.set(screen.content()?.lista[0]);
    for (const employee of ['1008', '1007']) {
      TestBed.inject(KelColaboradorService).setColaborador(employee);
      await settle();
    }
    colleague.answer(httpError(403));
    await settle();
    const shown = harness.routeNativeElement?.querySelectorAll('[role=alert], button .text');
    expect([...(shown ?? [])].map((it) => it.textContent).join()).toBe('Out,Set');
  });

  it.each([
    ['a refusal is an empty list', refused(), DECLARATIONS, /^IRS 22$/],
    [
      'one list shows below the failure of the other',
      httpError(0),
      DECLARATIONS,
      /Sem leitura,IRS 22$/,
    ],
    ['nonsense is a failure', PAYSLIPS, ok({ 2022: 'ORA' }), /Sem leitura,Out,Set$/],
    ['a failure is never "nothing"', refused('ORA-1', -1), ok({}), /Sem leitura[^,]*$/],
    ['nothing is said so', ok(''), ok({}), /^Nada$/],
  ])('%s', async (_, payslips, declarations, shown) => {
    expect((await open(payslips, declarations)).text).toMatch(shown);
  });
});
