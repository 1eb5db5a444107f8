import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { LookUp, Row } from '../../route';
import { dayFromToday } from '../../seeds';
import { recordOf } from './employee-records';

export const DOCUMENT_TYPES: LookUp = {
  1: ['Cartão de Cidadão', 'Citizen card'],
  2: ['Carta de condução', 'Driving licence'],
  3: ['Passaporte', 'Passport'],
  4: ['Cartão Europeu de Seguro de Doença', 'European Health Insurance Card'],
};

export const FILE_TYPES: LookUp = {
  R: ['Regulamento', 'Rules'],
  C: ['Circular', 'Circular'],
  F: ['Formação', 'Training'],
  H: ['Habilitações', 'Qualifications'],
  T: ['Contrato', 'Contract'],
};

export interface Documents {
  /** The employee's own documents, and those of household members, which have a `CD_AGREGADO`. */
  identity: Row[];
  proofs: Row[];
}

const filed = (
  id: string,
  type: string,
  yearsAgo: number,
  description: string,
  name: string,
): Row => ({
  ID: id,
  DOC_ID: `${type}${id}`,
  TP_DOC: type,
  YEAR: String(new Date().getFullYear() - yearsAgo),
  DESCRIPTION: description,
  DOC_NAME: `${name}.pdf`,
});

export const institutionalDocuments = (): Row[] => [
  filed('1', 'R', 1, 'Regulamento interno', 'regulamento-interno'),
  filed('2', 'R', 2, 'Código de conduta', 'codigo-de-conduta'),
  filed('3', 'C', 0, 'Feriados e tolerâncias de ponto', 'feriados'),
  filed('4', 'C', 0, 'Seguro de saúde: coberturas', 'seguro-de-saude'),
];

/** A document that was issued `daysAgo` days ago and is valid for five years. */
export function identityDocument(
  employee: Person,
  type: string,
  number: string,
  daysAgo: number,
): Row {
  return {
    NRE: employee.code,
    CAD_NRE: employee.code,
    CD_DOC_ID: type,
    NR_DOC_ID: number,
    DT_EMISS: dayFromToday(-daysAgo),
    DT_VALID: dayFromToday(1826 - daysAgo),
    ENT_EMISS: 'Lisboa',
    SEQ: '1',
  };
}

function sampleDocuments(org: Organisation, employee: Person): Documents {
  const { id, code, login } = employee;
  if (login === 'tiago') return { identity: [], proofs: [] };
  const { household } = recordOf(org, employee);
  const identity = [
    identityDocument(employee, login === 'emma' ? '3' : '1', `0000${code} 4ZX1`, 700),
    identityDocument(employee, '2', `L-00${code} 3`, 1100),
    ...household.map(({ CD_AGREGADO }) => ({
      ...identityDocument(employee, '1', `000${CD_AGREGADO}${code} 8ZY2`, 290 * +CD_AGREGADO),
      CD_AGREGADO,
    })),
  ];
  const proofs = [
    filed(`${id}01`, 'T', 7, 'Contrato de trabalho', 'contrato'),
    filed(`${id}02`, 'H', 7, 'Certificado de habilitações', 'habilitacoes'),
    filed(`${id}03`, 'F', 1, 'Curso de primeiros socorros', 'primeiros-socorros'),
  ];
  return {
    identity: identity.map((row, index) => ({ ID: `${id}8${index}`, ...row })),
    proofs: login === 'beatriz' ? proofs : proofs.slice(0, 1),
  };
}

const storeOf = perOrganisation(() => new Map<Person, Documents>());

export function documentsOf(org: Organisation, employee: Person): Documents {
  const documents = storeOf(org).get(employee) ?? sampleDocuments(org, employee);
  storeOf(org).set(employee, documents);
  return documents;
}
