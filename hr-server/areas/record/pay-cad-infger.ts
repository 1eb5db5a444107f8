import { asListed, employeeOf, readParams } from '../../params';
import { Envelope, inLanguage, procedures, refuse, type Call } from '../../route';
import type { LookUp, Row } from '../../route';
import {
  AREAS,
  CATEGORIES,
  COMPANIES,
  companyOf,
  CONTRACT_TYPES,
  contractDetailsOf,
  DEPARTMENTS,
  siteOf,
  SITES,
  STATES,
  SUB_ESTABLISHMENTS,
} from './company-data';
import { datesInMask, lookUp } from './record-texts';

const dataOf = (call: Call) => companyOf(call.org, employeeOf(call));

function generalTexts(call: Call, row: Row): Row {
  return {
    ...datesInMask(call, row),
    CD_SITUACAO: 'A',
    CD_SITUACAO_DS_COMP: lookUp(call, STATES, 'A'),
    CD_MOTIVO_ENTRADA_DS_MOTIVO: inLanguage(call, 'Novo posto de trabalho', 'New position'),
    CD_ESTAB: siteOf(row),
    CD_ESTAB_DS_COMP: lookUp(call, SITES, siteOf(row)),
    CD_SUB_ESTAB_DS_COMP: lookUp(call, SUB_ESTABLISHMENTS, row['CD_SUB_ESTAB']),
    DS_AREAF: lookUp(call, AREAS, row['CD_AREAF']),
    CD_GRUPO_DS_GRUPO: lookUp(call, CATEGORIES, row['CD_GRUPO']),
    CD_NIVEL_DS_NIVEL: `${inLanguage(call, 'Nível', 'Level')} ${row['CD_NIVEL']}`,
  };
}

function changePlacement(call: Call): Envelope {
  const { general } = dataOf(call);
  if (general?.['ID'] !== call.param('pv_id')) {
    return refuse(call, 'A colocação não existe.', 'There is no such placement.');
  }
  const change = readParams(call, {
    cd_sub_estab: 'CD_SUB_ESTAB',
    dt_sub_estab: 'DT_COLOC_ESTAB',
    cd_areaf: 'CD_AREAF',
    dt_areaf: 'DT_AREA_FUNC',
  });
  const isUnknown = (list: LookUp, code: string) => code && !Object.hasOwn(list, code);
  if (
    isUnknown(SUB_ESTABLISHMENTS, change['CD_SUB_ESTAB']) ||
    isUnknown(AREAS, change['CD_AREAF'])
  ) {
    return refuse(call, 'O local ou a área não existe.', 'There is no such place or area.');
  }
  Object.assign(general, change);
  return new Envelope(
    1,
    [inLanguage(call, 'Colocação alterada.', 'Placement changed.')],
    general['ID'],
  );
}

function search(call: Call, list: LookUp, codeKey: string, textKey: string) {
  const wanted = call.param('pv_search').toLowerCase();
  const rows = Object.keys(list).map((code) => ({
    [codeKey]: code,
    [textKey]: lookUp(call, list, code),
  }));
  return asListed(
    rows.filter((row) => `${row[codeKey]} ${row[textKey]}`.toLowerCase().includes(wanted)),
  );
}

export const routes = [
  ...procedures('pay_cad_infger_json', {
    get_info_geral_emp_json(call) {
      const { general } = dataOf(call);
      return { INFO_GERAL: general ? generalTexts(call, general) : '' };
    },
    get_info_empresas_json: (call) => ({
      INFO_EMPRESAS: asListed(
        dataOf(call).placements.map((row) => ({
          ...row,
          CAD_NRE: call.param('pv_cad_nre'),
          DS_EMPR_ABRV: lookUp(call, COMPANIES, row['SIGLA_E']).split(',')[0],
          SIGLA_E_DS_SOCIAL: lookUp(call, COMPANIES, row['SIGLA_E']),
          ESTRUTURA_DS_COMP: lookUp(call, DEPARTMENTS, row['CD_ESTRUTURA']),
        })),
      ),
    }),
    get_user_inf_contratos_json: (call) => ({
      INFO_CONTRACTOS: asListed(
        dataOf(call).contracts.map((row) => ({
          ...row,
          TP_CONTRATO_DS_COMP: lookUp(call, CONTRACT_TYPES, row['CD_TP_CONTRATO']),
          ESTADO_DESC: lookUp(call, STATES, row['ESTADO']),
          CONTINUO: 'N',
          CONTINUO_DESC: inLanguage(call, 'Não', 'No'),
        })),
      ),
    }),
    get_contratos_wfm(call) {
      const detail = contractDetailsOf(call.org).get(call.param('pv_id'));
      if (detail) employeeOf(call, detail.employee);
      return { CONTRATOS: asListed(detail?.rows ?? []) };
    },
    chg_sub_estab_cd_areaf: changePlacement,
  }),
  ...procedures('erp_tesq_company_json', {
    get_tesq_sub_estabs_ac: (call) => ({
      SUB_ESTABELECIMENTOS: search(call, SUB_ESTABLISHMENTS, 'ID', 'VALUE'),
    }),
    get_areas_funcionais_json: (call) => ({
      AREAS_FUNCIONAIS: search(call, AREAS, 'CD_AREAF', 'CD_AREAF_DS_COMP'),
    }),
  }),
];
