import type { Additions } from '../../additions';
import { failure } from '../../data/field-rules';
import type { Person } from '../../data/people';
import { asListed, employeeOf } from '../../params';
import { makePdf } from '../../pdf';
import { inLanguage, procedures, Raw, refuse, rest, type Call } from '../../route';
import { euros, payrollOf } from './payroll-data';

interface Paper {
  /** Unique among one employee's papers. */
  key: string;
  year: number;
  month?: number;
  description: string;
  /** How many monthly salaries it covers. */
  salaries: number;
}

const YEARS = 3;

/** Three calendar years of payslips, up to last month, and income declarations of past years. */
function papersOf(call: Call, employee: Person): Paper[] {
  if (!payrollOf(call.org, employee).salary) return [];
  const now = new Date();
  const last = new Date(now.getFullYear(), now.getMonth() - 1);
  const papers: Paper[] = [];
  for (let year = last.getFullYear() - YEARS + 1; year <= last.getFullYear(); year++) {
    const add = (month: number | undefined, pt: string, en: string, kind = 'v') => {
      const key = `${year}-${kind}${month ?? ''}`;
      papers.push({
        key,
        year,
        month,
        description: inLanguage(call, pt, en),
        salaries: month ? 1 : 14,
      });
    };
    const months = year < last.getFullYear() ? 12 : last.getMonth() + 1;
    for (let month = 1; month <= months; month++) {
      const name = new Date(year, month - 1).toLocaleDateString(call.lang, { month: 'long' });
      add(month, `Vencimento de ${name}`, `Salary for ${name}`);
      if (month === 6) add(month, 'Subsídio de férias', 'Holiday allowance', 's');
      if (month === 11) add(month, 'Subsídio de Natal', 'Christmas allowance', 's');
    }
    if (year < now.getFullYear())
      add(undefined, `Rendimentos de ${year}`, `Income in ${year}`, 'irs');
  }
  return papers;
}

function byYear(call: Call, isWanted: (paper: Paper) => boolean) {
  const employee = employeeOf(call);
  const papers = papersOf(call, employee).filter(isWanted);
  const rowsOf = (year: number) =>
    papers
      .filter((paper) => paper.year === year)
      .map(({ key, month, description }) => ({
        Link: `recibos/${employee.code}/${key}`,
        Month: month && String(month),
        Description: description,
      }));
  return Object.fromEntries(papers.map(({ year }) => [year, asListed(rowsOf(year))]));
}

/** A manager may list a colleague's documents, but only the colleague can download them. */
function file(call: Call) {
  const { org, user, param } = call;
  const paper =
    param('employee') === user.code && papersOf(call, user).find(({ key }) => key === param('key'));
  if (!paper)
    return refuse(call, 'Não tem acesso a este documento.', 'You have no access to this document.');
  const { salary, record } = payrollOf(org, user);
  const gross = salary * paper.salaries;
  const line = (pt: string, en: string, share: number) =>
    `${inLanguage(call, pt, en)}: ${euros(gross * share)} €`;
  const pdf = makePdf(`${paper.description} (${paper.year})`, [
    org.name,
    `${user.code} - ${user.fullName}`,
    '',
    line('Total ilíquido', 'Gross pay', 1),
    line('Segurança Social', 'Social security', 0.11),
    line('Retenção de IRS', 'Income tax withheld', 0.15),
    line('Total líquido', 'Net pay', 0.74),
    '',
    `IBAN: ${record['IBAN']}`,
  ]);
  return new Raw(pdf, 'application/pdf');
}

export const routes = [
  ...procedures('pay_pro_consult_json', {
    get_receipts_list: (call) => byYear(call, ({ month }) => !!month),
    get_declaracoes_irs_json: (call) => byYear(call, ({ month }) => !month),
  }),
  rest('GET', 'recibos/:employee/:key', file),
];

export const additions: Additions = () => ({
  fieldRules: {
    FenwaColaborador_recibos: failure(
      'Não foi possível carregar todos os recibos e declarações.',
      'Not all payslips and declarations could be loaded.',
    ),
  },
});
