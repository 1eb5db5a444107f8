import { approvalsOf, type Process } from '../../approvals';
import { asListed, employeeOf, readParams } from '../../params';
import {
  Envelope,
  inLanguage,
  procedure,
  procedures,
  type Call,
  type Handler,
  type Row,
} from '../../route';
import { MODELS } from './approval-models';
import { ESTABLISHMENTS, recordOf, type EmployeeRecord } from './employee-records';
import { declined, pendingOf, pendingRows, propose, type Texts } from './pending-changes';
import { addressesTexts, identificationTexts, memberTexts, schoolTexts } from './record-texts';

// The parameters, without their "pv_", and the keys under which their values are stored.
const IDENTIFICATION = {
  nre: 'CAD_NRE',
  nome_comp: 'NOME_COMP',
  nome_redz: 'NOME_REDZ',
  nome_abrv: 'NOME_ABRV',
  sexo: 'SEXO',
  est_civil: 'EST_CIVIL',
  cd_hab_lit: 'HAB_LIT_CD_HAB_LIT',
  cd_conc: 'CONC_CD_CONC',
  cd_distr: 'DISTR_CD_DISTR',
  cd_freg: 'FREG_CD_FREG',
  cd_pais: 'PAIS_CD_PAIS',
  titulo: 'TITULO',
  show_birthday_day: 'SHOW_BIRTHDAY_DAY',
  dt_nasc: 'DT_NASC',
  dt_est_civil: 'DT_EST_CIVIL',
};

const ADDRESSES = {
  cad_nre: 'CAD_NRE',
  morada_1: 'MORADA_1',
  morada_2: 'MORADA_2',
  sc_postal_code_id: 'ID_COD_POSTAL',
  sc_countries_id: 'ID_COUNTRY_RES',
  morada_corr_1: 'MORADA_CORR_1',
  morada_corr_2: 'MORADA_CORR_2',
  sc_countries_id_corresp: 'ID_COUNTRY_CORRESP',
  sc_postal_code_id_corresp: 'ID_COD_POSTAL_CORRESP',
  mor_rec_1: 'MOR_REC_1',
  mor_rec_2: 'MOR_REC_2',
  sc_countries_id_recibo: 'ID_COUNTRY_RECIBO',
  sc_postal_code_id_recibo: 'ID_COD_POSTAL_RECIBO',
  tel_emprg: 'TELEF_EMPREG',
  tel_res: 'TELEF_RESI',
  tel_fer: 'TELEF_FERIAS',
  tel_emerg: 'TELEF_EMERG',
  contacto_emerg: 'CONTACTO_EMERG',
  telemovel: 'TELEM_PROF',
  extensao: 'EXTENSAO_INT',
  internet: 'EMAIL_PROF',
  email_pess: 'EMAIL_PESS',
  recibo_mail: 'RECIBO_MAIL',
  doc_password: 'DOC_PASSWORD',
};

const MEMBER = {
  cad_nre: 'CAD_NRE',
  cd_agregado: 'CD_AGREGADO',
  nome_agregado: 'NOME_AGREGADO',
  nv_escolar: 'NE_CD_ESCOLAR',
  sexo: 'SEXO',
  grau_parent: 'GRAU_PARENT',
  grau_deficiencia: 'GRAU_DEFICIENCIA',
  afecta_irs: 'AFECTA_IRS',
  afecta_acums: 'AFECTA_ACUMS',
  tp_segurado: 'TP_SEGURADO',
  abono_fam: 'ABONO_FAM',
  dt_nasc: 'DT_NASC',
  dt_fim: 'DT_FIM',
  dt_ini: 'DT_INI',
  status_sesc: 'STATUS_SESC',
  tp_pag_sesc: 'TP_PAG_SESC',
};

const SCHOOL = {
  nre: 'NRE',
  initial_id: 'INITIAL_ID',
  estab_ensino_id: 'ESTAB_ENSINO_ID',
  dt_ini: 'DT_INI',
  dt_fim: 'DT_FIM',
};

const HOUSEHOLD = [MODELS.member, MODELS.memberRemoval];

const gone = (call: Call) =>
  declined(call, 'O registo já não existe.', 'The record no longer exists.');

const namedRecord = (call: Call) => recordOf(call.org, employeeOf(call));

const currentRows = (call: Call, part: keyof EmployeeRecord, texts: Texts) =>
  asListed([namedRecord(call)[part]].flat().map((row) => texts(call, row)));

function check(call: Call, change: Row, required: string[]): void {
  if (required.some((key) => !change[key])) {
    throw declined(call, 'Faltam dados obrigatórios.', 'Required data is missing.');
  }
  if (change['DT_FIM'] && change['DT_FIM'] < change['DT_INI']) {
    throw declined(
      call,
      'A data de fim é anterior à data de início.',
      'The end date is before the start date.',
    );
  }
}

function setIdentification(call: Call) {
  const change = {
    ...namedRecord(call).identification,
    ...readParams(call, IDENTIFICATION, declined),
  };
  check(call, change, ['NOME_COMP']);
  return propose(call, MODELS.identification, change, pendingOf(call, [MODELS.identification])[0]);
}

function setAddresses(call: Call) {
  const change = { ...namedRecord(call).addresses, ...readParams(call, ADDRESSES, declined) };
  return propose(call, MODELS.addresses, change, pendingOf(call, [MODELS.addresses])[0]);
}

function namedMember(call: Call) {
  const isNamed = (row: Row) => row['CD_AGREGADO'] === call.param('pv_cd_agregado');
  return {
    current: namedRecord(call).household.find(isNamed),
    open: pendingOf(call, HOUSEHOLD).find(({ change }) => isNamed(change)),
  };
}

/** Unlike the other saves, this one sends its text and id in the envelope itself. */
function setMember(call: Call) {
  const { current, open } = namedMember(call);
  const change = readParams(call, MEMBER, declined);
  check(call, change, ['NOME_AGREGADO', 'GRAU_PARENT']);
  if (change['CD_AGREGADO'] && !current && !open) throw gone(call);
  const known = [
    ...namedRecord(call).household,
    ...pendingOf(call, HOUSEHOLD).map((p) => p.change),
  ];
  change['CD_AGREGADO'] ||= String(Math.max(0, ...known.map((row) => +row['CD_AGREGADO'])) + 1);
  const { id, text } = propose(call, MODELS.member, change, open);
  return new Envelope(1, [text], id);
}

function removeMember(call: Call) {
  const { current, open } = namedMember(call);
  if (!current) return withdraw(call, open);
  if (current['STATUS_SESC'] === 'A') {
    return declined(
      call,
      'Este agregado tem um subsídio escolar ativo. Termine o subsídio antes de o remover.',
      'This member has an active school allowance. End the allowance before removing them.',
    );
  }
  return propose(call, MODELS.memberRemoval, current, open);
}

function namedSchool(call: Call) {
  const initialId = call.param('pv_initial_id');
  return {
    current: namedRecord(call).schools.find((row) => row['ID'] === initialId),
    open: pendingOf(call, [MODELS.school]).find(({ change }) =>
      initialId ? change['INITIAL_ID'] === initialId : change['ID'] === call.param('pv_id'),
    ),
  };
}

function setSchool(call: Call) {
  const { current, open } = namedSchool(call);
  const change = readParams(call, SCHOOL, declined);
  check(call, change, ['ESTAB_ENSINO_ID']);
  const isKnown = change['INITIAL_ID'] ? current : open || !call.param('pv_id');
  if (!isKnown || !ESTABLISHMENTS[change['ESTAB_ENSINO_ID']]) return gone(call);
  return propose(call, MODELS.school, change, open);
}

/** The removal of a school needs no approval. */
function removeSchool(call: Call) {
  const { current, open } = namedSchool(call);
  const withdrawal = withdraw(call, open);
  if (!current) return withdrawal;
  const { schools } = namedRecord(call);
  schools.splice(schools.indexOf(current), 1);
  return {
    status: 1,
    text: inLanguage(call, 'Estabelecimento removido.', 'Establishment removed.'),
  };
}

function withdraw(call: Call, open: Process | undefined) {
  if (!open) return gone(call);
  approvalsOf(call.org).end(open, 'CAN', call.user);
  return { status: 1, text: inLanguage(call, 'Pedido cancelado.', 'Request withdrawn.') };
}

const handlers: Record<string, Handler> = {
  get_cadastro_json: (call) => ({
    CADASTRO: currentRows(call, 'identification', identificationTexts),
  }),
  get_prt_cadastro_json: (call) => ({
    PRT_CADASTRO: pendingRows(call, [MODELS.identification], identificationTexts)[0] ?? {},
  }),
  set_prt_cadastros_json: setIdentification,

  get_enderecos_json: (call) => ({ ENDERECOS: currentRows(call, 'addresses', addressesTexts) }),
  get_prt_enderecos_json: (call) => ({
    PRT_ENDERECOS: asListed(pendingRows(call, [MODELS.addresses], addressesTexts)),
  }),
  set_prt_enderecos_json: setAddresses,

  get_agregados_json: (call) => ({ AGREGADOS: currentRows(call, 'household', memberTexts) }),
  get_prt_agregados_json: (call) => ({
    PRT_AGREGADOS: asListed(pendingRows(call, HOUSEHOLD, memberTexts)),
  }),
  set_prt_agregados_json: setMember,
  del_prt_agregado_json: removeMember,

  get_estab_ensino_json: (call) => ({ ESTAB_ENSINO: currentRows(call, 'schools', schoolTexts) }),
  get_prt_estab_ensino_json: (call) => ({
    PRT_ESTAB_ENSINO: asListed(pendingRows(call, [MODELS.school], schoolTexts)),
  }),
  set_prt_cad_estab_ens_col_json: setSchool,
};

export const routes = [
  ...procedures('pay_cad_ident_json', handlers),
  procedure('pay_cad_param_main.del_estab_ensino', removeSchool),
];
