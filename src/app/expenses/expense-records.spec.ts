import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { ExpenseDisplacement, nightsBetween } from './displacement/expense-displacement';
import { ExpenseLine, type LineRecord } from './line/expense-line';
import { ExpenseReport } from './report/expense-report';
import { advanceText, periodOf } from './report/report-rules';

/** The form data's non-empty parts as "name=value", in order. */
const sent = (data: FormData) =>
  [...data]
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}=${String(value)}`)
    .join(' ');

const ofKind = (tp_expense: string, more: LineRecord): LineRecord => ({
  id: '8',
  contexto: { id: 'c', tp_expense },
  id_exp_items: { id: '31' },
  d_start: '05-03-2026',
  ...more,
});
const HEAD = 'pv_version=2 pv_cad_nre=1001 pv_expense_id=8 pv_item_id=31 pv_d_start=2026-03-05';
const MEAL = ofKind('DG', { amount: '2', cost: '7,5', value: '15,00', currency: { id: '44' } });

it('a night that begins on a day without a midnight counts', () => {
  vi.stubEnv('TZ', 'Atlantic/Azores');
  expect(nightsBetween('2027-03-28', '2027-03-29')).toBe(1);
  vi.unstubAllEnvs();
});

describe('the records of a report, under a mask that puts the day first', () => {
  beforeEach(() => dateMask.set('DD-MM-YYYY'));
  afterEach(() => dateMask.set(ISO_MASK));

  it.each<[string, LineRecord, Partial<ExpenseLine>, string]>([
    [
      'an untouched meal, with its guests',
      { ...MEAL, guests: 'Eva', colaboradores: { CAD_NRE: '2' }, d_end: '06-03-2026' },
      { valor: '7.50' },
      'pv_cost=7.50 pv_amount=15,00 pv_quantity=2 parr_add_employees=2 pv_currency=44 pv_guests=Eva',
    ],
    [
      'a corrected value, without the old total',
      MEAL,
      { valor: '9' },
      'pv_cost=9 pv_quantity=2 pv_currency=44',
    ],
    [
      'kilometres with a typed plate',
      ofKind('KM', { amount: '12,5', cost: '0,4', license_plate: 'AA-00-AA' }),
      {},
      'pv_amount=12.5 pv_license_plate=AA-00-AA',
    ],
    [
      'kilometres in a registered car',
      ofKind('KM', {
        amount: '3',
        vehicle: { id: '7', plate: 'AA-00-AA' },
        itinerary: { id: '3' },
      }),
      {},
      'pv_amount=3 pv_id_itinerary=3 pv_id_vehicle=7',
    ],
    [
      'an allowance',
      ofKind('AC', { d_end: '06-03-2026', h_start: '09:00', cost: '60', value: '120' }),
      {},
      'pv_d_end=2026-03-06 pv_h_start=09:00 pv_d_start_hour=09:00',
    ],
  ])('sends %s', (_, record, typed, parts) => {
    const line = Object.assign(new ExpenseLine(record), typed);
    expect(sent(line.toData('1001'))).toBe(`${HEAD} ${parts}`);
  });

  it('takes a choice without an id for none, whatever its report has', () => {
    const group = { id: '30', description: 'x' };
    const { pagamentoForm } = new ExpenseReport({ division: group, project: group });
    const sent = { currency: {}, division: { description: 'x' }, project: { id: '' }, vehicle: {} };
    const { moeda, divisao, projeto, matricula } = new ExpenseLine(sent, pagamentoForm);
    expect([moeda, divisao, projeto, matricula].filter(Boolean)).toEqual([]);
    expect(new ExpenseLine({}, pagamentoForm).projeto).toEqual({ id: '30', desc: 'x' });
  });

  it('sends a report by IBAN or by NIB, and a displacement in the mask', () => {
    const bank = { nib: '35', iban: 'PT50', swift: 'TEST' };
    const report = new ExpenseReport({ id: '7', d_start: '05-03-2026', h_start: '9:00', ...bank });
    report.adiantamentoForm.adiantamentos = [{ ID: '61' }, { ID: '62' }];
    const head = 'pv_version=2 pv_header_id=7 pv_d_start=2026-03-05 pv_h_start=09:00';
    const advances = 'parr_advancement=61 parr_advancement=62';
    expect([true, false].map((withIban) => sent(report.toFormData(withIban)))).toEqual([
      `${head} pv_iban=PT50 pv_bic_swift=TEST ${advances}`,
      `${head} pv_nib=35 ${advances}`,
    ]);
    expect(sent(new ExpenseDisplacement({}, report.pagamentoForm).toFormData('7'))).toBe(
      'pv_id_exp_header=7 pv_d_start=05-03-2026 pv_nr_days=0',
    );
  });

  it('compares the days of its lines as days', () => {
    const lines = [
      { d_start: '05-03-2026', d_end: '07-03-2026' },
      { d_start: '28-02-2026' },
      { d_start: '01-03-2026', d_end: '01-01-2020' },
    ];
    const { despesas } = new ExpenseReport({ lines });
    expect(periodOf(despesas)).toEqual({ start: '28-02-2026', end: '07-03-2026' });
  });

  it('shows only the amounts of an advance without a reference', () => {
    const advance = {
      ID: '1',
      DATE_ADV: '01-03-2026',
      BALANCE: '5,5',
      ADVANC_VALUE: '10',
      CODE: 'EUR',
    };
    expect(advanceText(advance).replace(/\s/g, ' ')).toBe('5,50 €(10,00 €)');
  });
});
