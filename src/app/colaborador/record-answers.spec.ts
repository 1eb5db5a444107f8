import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { refused, settle } from '@testing/test-client';
import { openScreen, setUpViews } from '@testing/test-views';
import { AgregadoAddDialog } from './agregados/agregado-add-dialog';
import { HouseholdMember } from './agregados/household-member';
import { colabModule } from './colaborador-module';
import { ColocacaoAddDialog } from './empresarial/colocacao-add-dialog';
import { PLACEMENT_VIEW, PlacementRecord } from './empresarial/placement-record';
import { AddressesRecord } from './enderecos/addresses-record';
import { EnderecosFormMobile } from './enderecos/enderecos-form-mobile';
import { EstabelecimentoAddDialog } from './estabelecimentos/estabelecimento-add-dialog';
import { SchoolRecord } from './estabelecimentos/school-record';
import { IdentificacaoFormMobile } from './identificacao/identificacao-form-mobile';
import { IdentificationRecord } from './identificacao/identification-record';
import { PagamentoFormMobile } from './processamento/pagamento/pagamento-form-mobile';
import { PayrollRecord } from './processamento/payroll-record';

const FORMS = {
  person: [
    IdentificacaoFormMobile,
    new IdentificationRecord({
      EST_CIVIL: 'C',
      DT_EST_CIVIL: '2010-06-12',
      PAIS_CD_PAIS: 'PT',
      DISTR_CD_DISTR: 11,
      CONC_CD_CONC: '06',
      FREG_CD_FREG: '01',
    }),
  ],
  addresses: [EnderecosFormMobile, new AddressesRecord({ ID_COUNTRY_RES: 1, ID_COD_POSTAL: 17 })],
  child: [
    AgregadoAddDialog,
    new HouseholdMember({ AFECTA_IRS: 'S', STATUS_SESC: 'A', TP_PAG_SESC: 'V' }),
  ],
  payment: [
    PagamentoFormMobile,
    new PayrollRecord({
      IBAN: 'PT50',
      BIC_SWIFT: 'BIC',
      ADC: 'S',
      DT_ADC: '2020-01-31',
      NR_ADC: 7,
    }),
  ],
  placement: [
    ColocacaoAddDialog,
    new PlacementRecord({
      ID: 1,
      CD_SUB_ESTAB: 5,
      DT_COLOC_ESTAB: '2018-03-05',
      CD_AREAF: 10,
      DT_AREA_FUNC: '2019-03-05',
    }),
  ],
} as const satisfies Record<string, [Type<object>, object & { toData(): FormData }]>;

async function open(name: keyof typeof FORMS, above: string, parts: string[]) {
  const [type, content] = FORMS[name];
  const rule = (key: string) => [key, { visible: true, editable: key === above }];
  const edit = Object.fromEntries([above, ...parts].map(rule));
  const views = { screen: { edit }, [PLACEMENT_VIEW]: { edit } };
  const { server } = setUpViews(views, [colabModule.providers ?? []]);
  server.on('_json.', refused());
  if (name === 'child') {
    const data = { mode: 'EDIT', card: content, viewConfig: { view: edit, edit, insert: {} } };
    const dialog = TestBed.inject(MatDialog).open<EditFormBase>(type as never, { data });
    await settle();
    return dialog.componentInstance;
  }
  const inputs = name === 'placement' ? { mode: 'edit' } : { viewName: 'screen' };
  return (await openScreen<EditFormBase>(type as never, { ...inputs, content })).screen;
}

it.each<[keyof typeof FORMS, string, object | string, Record<string, string>]>([
  ['person', 'estadoCivil', { value: 'V' }, { dataEstadoCivil: 'pv_dt_est_civil' }],
  [
    'person',
    'pais',
    { ALPHA_2: 'ES', ID: 2 },
    { distrito: 'pv_cd_distr', concelho: 'pv_cd_conc', freguesia: 'pv_cd_freg' },
  ],
  ['person', 'distrito', { CD_DISTR: '13' }, { concelho: 'pv_cd_conc', freguesia: 'pv_cd_freg' }],
  ['addresses', 'paisResid', { ID: '2' }, { codigoPostResid: 'pv_sc_postal_code_id' }],
  [
    'child',
    'afectaIrs',
    { value: 'N' },
    { statusSesc: 'pv_status_sesc', tpPagSesc: 'pv_tp_pag_sesc' },
  ],
  ['child', 'statusSesc', { value: 'I' }, { tpPagSesc: 'pv_tp_pag_sesc' }],
  ['payment', 'iban', 'ES91', { bic: 'pv_bic_swift' }],
  ['payment', 'adc', { value: 'N' }, { dt_adc: 'pv_dt_adc', nr_adc: 'pv_nr_adc' }],
  ['placement', 'subEstabelecimento', { ID: 6 }, { dataColocacao: 'pv_dt_sub_estab' }],
  ['placement', 'areaFuncional', { CD_AREAF: 11 }, { dataAreaFuncional: 'pv_dt_areaf' }],
])(
  '%s: a locked field is sent with the stored "%s", and is empty with another',
  async (name, above, other, parts) => {
    const screen = await open(name, above, Object.keys(parts));
    const control = screen.form().get(above)!;
    const stored: unknown = control.value;
    const goesOut = (value: unknown) => {
      control.setValue(value);
      screen.getFormValues();
      const data = FORMS[name][1].toData();
      return Object.values(parts).map((part) => data.get(part) ?? '');
    };
    const own = goesOut(stored);
    expect(own).not.toContain('');
    expect(goesOut(other).join('')).toBe('');
    expect(goesOut(stored)).toEqual(own);
  },
);

it.each([
  [AgregadoAddDialog, new HouseholdMember({})],
  [EstabelecimentoAddDialog, new SchoolRecord({})],
])('%o adds the record that it is given', async (type, card) => {
  setUpViews({}, [colabModule.providers ?? []]).server.on('_json.', refused());
  const data = { mode: 'ADD', card, viewConfig: { view: {}, edit: {}, insert: {} } };
  const dialog = TestBed.inject(MatDialog).open<EditFormBase>(type as never, { data });
  await settle();
  expect(dialog.componentInstance.content()).toBe(card);
});

it.each([
  ['estadoCivil', 'dataEstadoCivil', { EST_CIVIL: 'V' }],
  ['pais', 'distrito', { PAIS_CD_PAIS: 'ES' }],
] as const)(
  'setting a pending "%s" back to the current one restores the locked %s too',
  async (above, part, pending) => {
    const edit = { [above]: { visible: true, editable: true }, [part]: { visible: true } };
    setUpViews({ screen: { edit } }, [colabModule.providers ?? []]).server.on('_json.', refused());
    const row = { EST_CIVIL: 'C', DT_EST_CIVIL: '2010-06-12', PAIS_CD_PAIS: 'PT' };
    const oldContent = new IdentificationRecord({ ...row, DISTR_CD_DISTR: '11' });
    const content = new IdentificationRecord(pending);
    const inputs = { viewName: 'screen', content, oldContent };
    const { screen } = await openScreen(IdentificacaoFormMobile, inputs);
    screen.form().get(above)!.setValue(oldContent[above]);
    expect(oldContent[part]).toBeTruthy();
    expect(screen.form().get(part)!.value).toEqual(oldContent[part]);
  },
);

it.each([
  ['', false],
  ['N', true],
])(
  'takes "%s" for an answer to whether a birthday may be published: %s',
  async (answer, isAnswered) => {
    const edit = { showBirthday: { visible: true, editable: true, required: true } };
    setUpViews({ screen: { edit } }, [colabModule.providers ?? []]);
    const content = new IdentificationRecord({ SHOW_BIRTHDAY_DAY: answer });
    const { screen } = await openScreen(IdentificacaoFormMobile, { viewName: 'screen', content });
    expect(screen.form().valid).toBe(isAnswered);
  },
);
