import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { Row } from '../../route';

export interface Payroll {
  record: Row;
  /** Euros per month, or 0 for somebody without payroll data. */
  salary: number;
  remunerations: Row[];
  attributes: Row[];
  withholdings: Row[];
}

const SALARIES: Record<string, number> = {
  alice: 4350,
  manuel: 3280,
  sofia: 1690,
  beatriz: 2140,
  rui: 1475,
  emma: 1820,
};

const MARRIED = { TP_IRS_DESC: 'Tabela III', EST_CIVIL_IRS: 'C', NR_TITUL_IRS: '2' };

/** By login: the data in which a person differs from the common defaults. */
const OWN: Record<string, Row> = {
  alice: { NR_DIUTURN: '5', NR_PREM_ANT: '2' },
  manuel: { ...MARRIED, NR_DIUTURN: '4', NR_PREM_ANT: '1' },
  beatriz: {
    ...MARRIED,
    TT_DEPEND: '2',
    ADC: 'S',
    DT_ADC: '2019-02-11',
    NR_ADC: '20190211007',
    NR_DIUTURN: '2',
    NR_PREM_ANT: '1',
  },
};

export const euros = (amount: number) => amount.toFixed(2).replace('.', ',');

/** The remainder of an account number divided by 97. Letters count as numbers, from A = 10. */
function remainder(account: string): number {
  const digits = [...account].map((sign) => parseInt(sign, 36)).join('');
  return Number(BigInt(digits) % 97n);
}

export const isIban = (text: string) =>
  /^[A-Z]{2}\d\d[A-Z\d]{11,30}$/.test(text) && remainder(text.slice(4) + text.slice(0, 4)) === 1;

/** A valid IBAN at a bank that doesn't exist. */
export function sampleIban(account: string): string {
  const national = `99990001${account.padStart(11, '0')}`;
  return `PT50${national}${String(98 - remainder(`${national}00`)).padStart(2, '0')}`;
}

function samplePayroll({ id, code, login }: Person): Payroll {
  const salary = SALARIES[login] ?? 0;
  if (!salary) return { record: {}, salary, remunerations: [], attributes: [], withholdings: [] };

  const thisYear = `${new Date().getFullYear()}-01-01`;
  const numbered = (rows: Row[]) =>
    rows.map((row, index) => ({ ID: `${id}${index + 1}`, NRE: code, ...row }));
  const pay = (kind: string, name: string, amount: number, unit: string, more: Row = {}) => ({
    CD_ENQUADRA: kind,
    CD_ENQUADRA_DS_ENQUADRA: name,
    CD_LINHA: '1',
    CD_LINHA_DS_LINHA: 'Geral',
    VALOR: euros(amount),
    SIGLA: unit,
    DT_CRIACAO: '2018-03-05',
    DT_INI_VLR: thisYear,
    STATUS: 'A',
    ...more,
  });
  const attribute = (name: string, value: string, line: string, more: Row = {}) => ({
    NOME_ATRIBUTO: name,
    VALOR: value,
    DS_LINHA: line,
    DT_CRIACAO: '2022-01-01',
    CD_SITUACAO: 'A',
    DS_SITUACAO: 'Ativo',
    HAS_PROC: 'S',
    HAS_PROC_DESC: 'Mensal',
    ...more,
  });
  const entity = (short: string, name: string, regime: string, number: string) => ({
    CD_ED: short,
    DS_COMP: name,
    DS_CLASSE_ED: regime,
    NR_INSCR: number,
    DT_INI: '2018-03-05',
  });

  return {
    salary,
    record: {
      ID: String(60 + id),
      CAD_NRE: code,
      TP_IRS_DESC: 'Tabela I',
      EST_CIVIL_IRS: 'S',
      NR_TITUL_IRS: '1',
      STAT_DEFIC: 'N',
      TT_DEPEND: '0',
      TT_DEFIC: '0',
      FORMA_PAGAM: 'T',
      IBAN: sampleIban(`4521${code}`),
      BIC_SWIFT: 'TESTPTPL',
      ADC: 'N',
      CD_GRP_CONTAB_DS_COMP: 'Pessoal do quadro',
      CD_REGRA: '1',
      CD_REGRA_DS_REGRA: 'Regime geral',
      NR_DIUTURN: '0',
      NR_PREM_ANT: '0',
      ...OWN[login],
    },
    remunerations: numbered([
      pay('V', 'Vencimento base', salary, 'EUR', {
        CD_MOTIVO: '2',
        CD_MOTIVO_DS_ABRV: 'Revisão anual',
      }),
      pay('R', 'Subsídio de refeição', 9.6, 'EUR/dia'),
      ...(salary > 2000 ? [pay('I', 'Isenção de horário', 12.5, '%')] : []),
    ]),
    attributes: numbered([
      attribute('Passe de transportes', '40,00', 'Área metropolitana'),
      ...(OWN[login]?.['TT_DEPEND']
        ? [attribute('Apoio à infância', '75,00', 'Por filho', { OBS: 'Até ao fim do 1.º ciclo.' })]
        : []),
    ]),
    withholdings: numbered([
      entity('SS', 'Segurança Social', 'Regime geral', `1190000${code}`),
      entity('IRS', 'Autoridade Tributária', 'Trabalho dependente', `29000${code}`),
    ]),
  };
}

const payrollsOf = perOrganisation(() => new Map<Person, Payroll>());

export function payrollOf(org: Organisation, employee: Person): Payroll {
  const payroll = payrollsOf(org).get(employee) ?? samplePayroll(employee);
  payrollsOf(org).set(employee, payroll);
  return payroll;
}
