import type { Additions } from '../../additions';
import { approvalsOf, type Model, type Stage } from '../../approvals';
import type { Organisation } from '../../organisation';
import { dayFromToday, hoursAgo, samplePdf } from '../../seeds';
import { companyOf, contractDetailsOf } from '../record/company-data';

const stage = (name: Stage['name'], ...logins: string[]): Stage => ({
  name,
  assignees: (org) => logins.map((login) => org.person(login)!),
});

/** Requests to renew a contract. Their `change` is the new contract. */
const CONTRACT_RENEWAL: Model = {
  id: 70,
  code: 'PAY_CAD_CONTR_RENEW',
  name: ['Renovação de contrato', 'Contract renewal'],
  stages: [
    stage(['Validação dos Recursos Humanos', 'Check by Human Resources'], 'sofia'),
    stage(['Aprovação da direção', 'Board’s approval'], 'manuel', 'alice', 'sofia'),
  ],
  apply: (org, { employee, change }) => companyOf(org, employee).contracts.unshift(change),
};

function seed(org: Organisation): void {
  const [tiago, sofia, alice] = ['tiago', 'sofia', 'alice'].map((login) => org.person(login)!);
  const [start, end] = [30, 394].map(dayFromToday);
  const renewal = approvalsOf(org).propose({
    model: CONTRACT_RENEWAL,
    employee: tiago,
    change: { CD_TP_CONTRATO: 'TC', DT_INI: start, DT_FIM: end, ESTADO: 'A' },
    by: alice,
    at: hoursAgo(120),
    documents: [samplePdf('minuta-do-contrato.pdf', 'Minuta do contrato')],
  });
  const comment = 'Segunda renovação, dentro do limite legal.';
  approvalsOf(org).decide(renewal, 'APR', sofia, comment, hoursAgo(70));

  const row = {
    NOME: tiago.fullName,
    CAD_NRE: tiago.code,
    TIPO_CONTRATO_DESC: 'A termo certo',
    DT_INI: start,
    DT_FIM_CONTRATO: end,
    PERIODO_EXPERIMENTAL: '',
  };
  contractDetailsOf(org).set(renewal.change.ID, { employee: tiago.code, rows: [row] });
}

export const additions: Additions = (org) => ({
  models: [CONTRACT_RENEWAL],
  seed: () => seed(org),
});
