import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { LookUp, Row } from '../../route';
import { admissionOf } from './company-data';

export interface EmployeeRecord {
  identification: Row;
  addresses: Row;
  household: Row[];
  schools: Row[];
}

export const QUALIFICATIONS: LookUp = {
  1: ['Ensino básico', 'Basic education'],
  3: ['Ensino secundário', 'Secondary education'],
  4: ['Curso técnico superior profissional', 'Higher technical course'],
  5: ['Licenciatura', 'Bachelor’s degree'],
  6: ['Licenciatura em Gestão', 'Bachelor’s in Management'],
  7: ['Mestrado', 'Master’s degree'],
  8: ['Mestrado em Engenharia do Ambiente', 'Master’s in Environmental Engineering'],
  9: ['Doutoramento', 'Doctorate'],
};

export const SCHOOL_LEVELS: LookUp = {
  1: ['Pré-escolar', 'Pre-school'],
  2: ['Básico', 'Basic'],
  3: ['Secundário', 'Secondary'],
  4: ['Superior', 'Higher'],
};

export const INSURED_TYPES: LookUp = {
  A: ['Titular', 'Holder'],
  B: ['Cônjuge', 'Spouse'],
  C: ['Descendente', 'Descendant'],
};

export const ESTABLISHMENTS: LookUp = {
  40: ['Escola Secundária do Vale Sereno'],
  41: ['Escola Profissional da Ribeira Nova'],
  42: ['Instituto Politécnico da Serra Alta'],
  43: ['Universidade do Litoral Norte'],
  44: ['Universidade das Terras do Sul'],
};

const relative = (name: string, kinship: string, sex: string, born: string, more: Row = {}) => ({
  NOME_AGREGADO: name,
  GRAU_PARENT: kinship,
  SEXO: sex,
  DT_NASC: born,
  AFECTA_IRS: 'N',
  ...more,
});

const school = (id: string, from: string, to = '') => ({
  ESTAB_ENSINO_ID: id,
  DT_INI: from,
  DT_FIM: to,
});

const bornIn = (district: string, municipality: string, parish: string) => ({
  DISTR_CD_DISTR: district,
  CONC_CD_CONC: municipality,
  FREG_CD_FREG: parish,
});

const LISBON = bornIn('11', '06', '01');

/** By login: the data in which a person differs from the common defaults. */
const OWN: Record<string, Partial<EmployeeRecord>> = {
  alice: {
    identification: { TITULO: 'Dra.', EST_CIVIL: 'D', DT_NASC: '1971-11-02', ...LISBON },
    addresses: { MORADA_1: 'Avenida das Tílias, 120, 5.º Dto.' },
    schools: [school('44', '1989-10-02', '1994-07-15')],
  },
  manuel: {
    identification: { TITULO: 'Eng.', SEXO: 'M', EST_CIVIL: 'C', DT_NASC: '1976-06-21', ...LISBON },
    addresses: { MORADA_1: 'Travessa do Relógio, 8' },
    household: [relative('Helena Esboço Figurante', 'C', 'F', '1978-01-30')],
    schools: [school('42', '1994-09-19', '1999-07-09')],
  },
  sofia: {
    identification: { TITULO: 'Dra.', DT_NASC: '1993-09-09', HAB_LIT_CD_HAB_LIT: '6', ...LISBON },
    addresses: { MORADA_1: 'Rua dos Plátanos, 31', MORADA_2: '1.º Esq.' },
  },
  beatriz: {
    identification: {
      EST_CIVIL: 'C',
      DT_EST_CIVIL: '2014-06-07',
      DT_NASC: '1988-03-14',
      HAB_LIT_CD_HAB_LIT: '8',
      ...bornIn('16', '07', '52'),
    },
    addresses: {
      MORADA_1: 'Rua das Camélias, 14',
      MORADA_2: '2.º Esq.',
      MORADA_CORR_1: 'Apartado 27',
      ID_COD_POSTAL_CORRESP: '5',
      ID_COUNTRY_CORRESP: '1',
      TELEF_FERIAS: '960000107',
      TELEF_EMERG: '960000207',
      CONTACTO_EMERG: 'Duarte Modelo',
      EMAIL_PESS: 'beatriz@correio.example',
      RECIBO_MAIL: 'S',
      DOC_PASSWORD: 'abc1',
    },
    household: [
      relative('Duarte Amostra Modelo', 'C', 'M', '1986-10-25'),
      relative('Leonor Exemplo Modelo', 'F', 'F', '2016-05-12', {
        DT_INI: '2016-05-12',
        AFECTA_IRS: 'S',
        NE_CD_ESCOLAR: '2',
        TP_SEGURADO: 'C',
        STATUS_SESC: 'A',
        TP_PAG_SESC: 'M',
      }),
      relative('Tomás Exemplo Modelo', 'F', 'M', '2021-01-18', {
        DT_INI: '2021-01-18',
        AFECTA_IRS: 'S',
      }),
    ],
    schools: [school('40', '2003-09-15', '2006-06-30'), school('43', '2006-09-18', '2011-07-22')],
  },
  rui: {
    identification: { TITULO: 'Sr.', SEXO: 'M', DT_NASC: '1990-12-01', ...LISBON },
    addresses: { MORADA_1: 'Largo da Fonte Velha, 3' },
    schools: [school('41', '2005-09-12', '2008-06-27')],
  },
  emma: {
    identification: { TITULO: 'Ms', DT_NASC: '1995-04-27', PAIS_CD_PAIS: 'GB' },
    addresses: { MORADA_1: 'Calçada do Miradouro, 52, 3.º' },
    schools: [school('44', '2024-09-16')],
  },
  tiago: {
    identification: { TITULO: 'Sr.', SEXO: 'M', DT_NASC: '1999-08-16', ...LISBON },
    addresses: { MORADA_1: 'Rua do Cais Novo, 77' },
  },
};

function sampleRecord({ id, code, login, name, fullName }: Person): EmployeeRecord {
  const { identification, addresses, household = [], schools = [] } = OWN[login] ?? {};
  return {
    identification: {
      ID: String(50 + id),
      CAD_NRE: code,
      NOME_COMP: fullName,
      NOME_REDZ: name,
      NOME_ABRV: name.replace(/(?<=^.)\S+/, '.'),
      EST_CIVIL: 'S',
      SEXO: 'F',
      HAB_LIT_CD_HAB_LIT: '5',
      PAIS_CD_PAIS: 'PT',
      SHOW_BIRTHDAY_DAY: 'S',
      SIT_CD_SITUACAO: 'A',
      DT_SITUACAO: admissionOf(login),
      NR_CARTAO_PNT: `00${code}`,
      ...identification,
    },
    addresses: {
      ID: String(70 + id),
      CAD_NRE: code,
      ID_COD_POSTAL: '5',
      ID_COUNTRY_RES: '1',
      TELEF_EMPREG: '210000000',
      EXTENSAO_INT: String(300 + id),
      TELEM_PROF: `91000${code}`,
      EMAIL_PROF: `${login}@empresa.example`,
      RECIBO_MAIL: 'N',
      ...addresses,
    },
    household: household.map((row, index) => ({
      ID: `${id}${index + 1}`,
      CAD_NRE: code,
      CD_AGREGADO: String(index + 1),
      ...row,
    })),
    schools: schools.map((row, index) => ({ ID: `${id}${index + 1}`, NRE: code, ...row })),
  };
}

const recordsOf = perOrganisation(() => new Map<Person, EmployeeRecord>());

export function recordOf(org: Organisation, employee: Person): EmployeeRecord {
  const record = recordsOf(org).get(employee) ?? sampleRecord(employee);
  recordsOf(org).set(employee, record);
  return record;
}
