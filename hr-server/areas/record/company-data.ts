import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { LookUp, Row } from '../../route';

/** An employee's job data: mostly dates, and codes from the lists below. */
export interface CompanyData {
  general?: Row;
  professional?: Row;
  placements: Row[];
  costs: Row[];
  contracts: Row[];
  functions: Row[];
  teams: Row[];
}

export const COMPANIES: LookUp = {
  SERV: ['Amostra Serviços Ambientais, S.A.'],
  LOG: ['Amostra Logística, Lda.'],
};

export const DEPARTMENTS: LookUp = {
  DG: ['Direção-Geral', 'General Management'],
  DO: ['Direção de Operações', 'Operations Department'],
};

export const SITES: LookUp = { 1: ['Lisboa', 'Lisbon'], 2: ['Setúbal'] };

/** The code of an employee's establishment: "2" has the sub-establishments "B…", "1" the others. */
export const siteOf = (general?: Row) => (general?.['CD_SUB_ESTAB'].startsWith('B') ? '2' : '1');

export const SUB_ESTABLISHMENTS: LookUp = {
  A1: ['Sede', 'Head office'],
  A2: ['Sede, edifício norte', 'Head office, north building'],
  A3: ['Laboratório central', 'Central laboratory'],
  B1: ['Armazém do rio', 'Riverside warehouse'],
};

export const AREAS: LookUp = {
  10: ['Finanças', 'Finance'],
  20: ['Ambiente e qualidade', 'Environment and quality'],
  30: ['Operações', 'Operations'],
  40: ['Recursos humanos', 'Human resources'],
  50: ['Administração', 'Management'],
};

export const COST_CENTRES: LookUp = {
  1100: ['Serviços centrais', 'Central services'],
  2100: ['Monitorização ambiental', 'Environmental monitoring'],
  2200: ['Projetos e inovação', 'Projects and innovation'],
  3100: ['Armazém e frota', 'Warehouse and fleet'],
};

export const CONTRACT_TYPES: LookUp = {
  ST: ['Sem termo', 'Permanent'],
  TC: ['A termo certo', 'Fixed term'],
};

export const STATES: LookUp = { A: ['Ativo', 'Active'], I: ['Terminado', 'Ended'] };

export const JOBS: LookUp = {
  1: ['Diretora-geral', 'Managing director'],
  2: ['Coordenador de operações', 'Operations coordinator'],
  3: ['Assistente de direção', 'Executive assistant'],
  4: ['Técnica de ambiente', 'Environmental officer'],
  5: ['Operador de logística', 'Logistics operator'],
  6: ['Analista de laboratório', 'Laboratory analyst'],
};

export const CATEGORIES: LookUp = {
  D: ['Diretor de serviços', 'Head of department'],
  S: ['Técnico superior', 'Senior technician'],
  T: ['Técnico', 'Technician'],
};

export const TEAMS: LookUp = {
  E1: ['Equipa de operações', 'Operations team'],
  E2: ['Equipa de primeiros socorros', 'First-aid team'],
  E3: ['Equipa de direção', 'Management team'],
};

interface Career {
  since: string;
  job: string;
  category: string;
  area: string;
  costCentre: string;
}

/** By login. People who aren't listed have none of this data. */
const CAREERS: Record<string, Career> = {
  alice: { since: '1998-02-02', job: '1', category: 'D', area: '50', costCentre: '1100' },
  manuel: { since: '2004-09-13', job: '2', category: 'D', area: '30', costCentre: '1100' },
  sofia: { since: '2019-04-01', job: '3', category: 'T', area: '50', costCentre: '1100' },
  beatriz: { since: '2012-03-05', job: '4', category: 'S', area: '20', costCentre: '2100' },
  rui: { since: '2015-10-26', job: '5', category: 'T', area: '30', costCentre: '3100' },
  emma: { since: '2023-01-09', job: '6', category: 'T', area: '20', costCentre: '2100' },
};

export const admissionOf = (login: string) => CAREERS[login]?.since ?? '';

const during = (from: string, to = '') => ({ DT_INI: from, DT_FIM: to, ESTADO: to ? 'I' : 'A' });

function sampleData({ id, code, login }: Person): CompanyData {
  const career = CAREERS[login];
  if (!career) return { placements: [], costs: [], contracts: [], functions: [], teams: [] };
  const { since, job, category, area, costCentre } = career;
  const moved = login === 'beatriz' ? '2018-03-05' : since;
  const isManagement = area === '50';
  const department = isManagement ? 'DG' : 'DO';
  const data: CompanyData = {
    general: {
      ID: String(300 + id),
      CAD_NRE: code,
      DT_ADMISS: since,
      DT_ADMSS_ANT: since,
      CD_SUB_ESTAB: login === 'rui' ? 'B1' : 'A1',
      DT_COLOC_ESTAB: moved,
      CD_AREAF: area,
      DT_AREA_FUNC: moved,
      CD_GRUPO: category,
      DT_GRUPO: moved,
      CD_NIVEL: String(2 + (id % 3)),
      DT_NIVEL: login === 'beatriz' ? '2022-01-01' : since,
      DT_FUNCAO_INT: moved,
    },
    professional: {
      CAD_NRE: code,
      CD_CAT_PROF: category,
      DT_CAT_PROF: moved,
      DT_CAT_PROF_INT: moved,
      CD_FUNC_INT: job,
      DT_FUNCAO: moved,
      DT_EFICACIA: '2021-01-01',
    },
    placements: [{ ID: `${id}1`, SIGLA_E: 'SERV', CD_ESTRUTURA: department, ...during(since) }],
    costs: [{ CD_ENT_INT: costCentre, PERCENTAGEM: '100', ...during(since) }],
    contracts: [{ CD_TP_CONTRATO: 'ST', ...during(since) }],
    functions: [{ CD_FUNC_INT: job, ...during(moved) }],
    teams: [{ ID: `${id}1`, CD_EQUIPA_TRAB: isManagement ? 'E3' : 'E1', ...during(moved) }],
  };
  if (login === 'rui') {
    data.placements.push({
      ID: `${id}2`,
      SIGLA_E: 'LOG',
      CD_ESTRUTURA: 'DO',
      ...during('2022-06-01'),
    });
  }
  if (login === 'beatriz') {
    data.costs = [
      { CD_ENT_INT: '2100', PERCENTAGEM: '70', ...during(moved) },
      { CD_ENT_INT: '2200', PERCENTAGEM: '30', ...during(moved) },
      { CD_ENT_INT: '1100', PERCENTAGEM: '100', ...during(since, '2018-03-04') },
    ];
    data.contracts = [
      { CD_TP_CONTRATO: 'ST', ...during('2014-03-05') },
      { CD_TP_CONTRATO: 'TC', ...during(since, '2014-03-04') },
    ];
    data.functions.push({ CD_FUNC_INT: '6', ...during(since, '2018-03-04') });
    data.teams.push({ ID: `${id}2`, CD_EQUIPA_TRAB: 'E2', ...during('2020-09-14', '2023-09-13') });
  }
  return data;
}

const dataOf = perOrganisation(() => new Map<Person, CompanyData>());

export function companyOf(org: Organisation, employee: Person): CompanyData {
  const data = dataOf(org).get(employee) ?? sampleData(employee);
  dataOf(org).set(employee, data);
  return data;
}

/**
 * The contracts that a renewal request shows, and the employee's number. The key is the `ID` in the
 * request's `change`.
 */
export const contractDetailsOf = perOrganisation(
  () => new Map<string, { employee: string; rows: Row[] }>(),
);
