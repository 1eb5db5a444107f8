import type { Additions } from '../../additions';
import { approvalsOf, type Model } from '../../approvals';
import { failure, mayEdit } from '../../data/field-rules';
import type { Organisation } from '../../organisation';
import { asListed, employeeOf, readParams } from '../../params';
import { procedure, procedures, type Call, type Row } from '../../route';
import { hoursAgo, sampleScan } from '../../seeds';
import { isIban, payrollOf, sampleIban } from './payroll-data';
import { declined, pendingOf, pendingRows, propose } from './pending-changes';
import { datesInMask, lookUp, meanings } from './record-texts';

export const PAYROLL_MODEL: Model = {
  id: 16,
  code: 'PRT_APROV_ELEMENTOS_RET',
  name: ['Estatuto fiscal e pagamento', 'Tax status and payment'],
  apply(org, { employee, change }) {
    const { record } = payrollOf(org, employee);
    Object.assign(record, change, { ID: record['ID'] ?? change.ID });
  },
};

// The parameters, without their "pv_", and the keys under which their values are stored.
const PROPOSED = {
  cad_nre: 'CAD_NRE',
  stat_defic: 'STAT_DEFIC',
  nr_titul_irs: 'NR_TITUL_IRS',
  est_civil_irs: 'EST_CIVIL_IRS',
  tx_fx_irs: 'TX_FX_IRS',
  iban: 'IBAN',
  bic_swift: 'BIC_SWIFT',
  adc: 'ADC',
  dt_adc: 'DT_ADC',
  nr_adc: 'NR_ADC',
};

const named = (call: Call) => payrollOf(call.org, employeeOf(call));
const listed = (call: Call, rows: Row[]) => asListed(rows.map((row) => datesInMask(call, row)));

const payrollTexts = (call: Call, row: Row) => ({
  ...row,
  ...meanings(call, row, {
    EST_CIVIL_IRS: 'PAY_CAD_ESTADO_CIVIL_IRS',
    NR_TITUL_IRS: 'PAY_CAD_NR_TITULARES',
    STAT_DEFIC: 'SIM_NAO',
    ADC: 'SIM_NAO',
  }),
  FORMA_PAGAM_DESC: lookUp(call, { T: ['Transferência', 'Bank transfer'] }, row['FORMA_PAGAM']),
});

function setPayroll(call: Call) {
  const change = { ...named(call).record, ...readParams(call, PROPOSED, declined) };
  change['IBAN'] = change['IBAN'].replaceAll(' ', '').toUpperCase();
  if (change['IBAN'] && !isIban(change['IBAN'])) {
    return declined(
      call,
      'O IBAN não é válido. Confira os algarismos.',
      'The IBAN is not valid. Check its digits.',
    );
  }
  return propose(call, PAYROLL_MODEL, change, pendingOf(call, [PAYROLL_MODEL])[0]);
}

export const routes = [
  ...procedures('pay_cad_elemret_json', {
    get_cadastro_vencimentos_json: (call) => ({
      CADASTRO_VENCIMENTOS: payrollTexts(call, named(call).record),
    }),
    get_prt_vencimentos_json: (call) => ({
      PRT_VENCIMENTOS: pendingRows(call, [PAYROLL_MODEL], payrollTexts)[0] ?? {},
    }),
    set_prt_cad_venc_json: setPayroll,
    get_remuneracoes_emp_json: (call) => ({
      REMUNERACOES_EMPREGADO: listed(call, named(call).remunerations),
    }),
    get_ents_desc_emp_json: (call) => ({
      ENTIDADES_DESCONTO: listed(call, named(call).withholdings),
    }),
  }),
  procedure('pay_cad_param_json.get_visible_atrib_dinam', (call) => ({
    ATR_DINAMICOS: listed(call, named(call).attributes),
  })),
];

function seed(org: Organisation): void {
  const rui = org.person('rui')!;
  approvalsOf(org).propose({
    model: PAYROLL_MODEL,
    employee: rui,
    change: { ...payrollOf(org, rui).record, IBAN: sampleIban('77301008') },
    at: hoursAgo(20),
    documents: [sampleScan('comprovativo-iban.png', 'Comprovativo de IBAN')],
  });
}

export const additions: Additions = (org) => ({
  domains: {
    PAY_CAD_ESTADO_CIVIL_IRS: [
      ['S', 'Não casado', 'Not married'],
      ['C', 'Casado', 'Married'],
      ['U', 'Unido de facto', 'In a civil partnership'],
    ],
    PAY_CAD_NR_TITULARES: [
      ['1', 'Um', 'One'],
      ['2', 'Dois', 'Two'],
    ],
  },
  fieldRules: {
    FenwaColaborador_estatutoFiscal: {
      ...mayEdit(),
      ...failure(
        'Não foi possível carregar o estatuto fiscal.',
        "The tax status couldn't be loaded.",
      ),
    },
    FenwaColaborador_pagamento: {
      ...mayEdit(),
      ...failure(
        'Não foi possível carregar os dados de pagamento.',
        "The payment details couldn't be loaded.",
      ),
    },
    FenwaColaborador_remuneracoes: failure(
      'Não foi possível carregar as remunerações.',
      "The remuneration couldn't be loaded.",
    ),
    FenwaColaborador_atributosDinamicos: failure(
      'Não foi possível carregar os atributos dinâmicos.',
      "The dynamic attributes couldn't be loaded.",
    ),
    FenwaColaborador_entidadesRetencoes: failure(
      'Não foi possível carregar as entidades e retenções.',
      "The entities and retentions couldn't be loaded.",
    ),
  },
  models: [PAYROLL_MODEL],
  seed: () => seed(org),
});
