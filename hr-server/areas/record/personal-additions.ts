import type { Additions, DomainRow, FieldOverrides } from '../../additions';
import { approvalsOf } from '../../approvals';
import { failure, mayEdit } from '../../data/field-rules';
import type { Organisation } from '../../organisation';
import { hoursAgo, sampleScan } from '../../seeds';
import { MODELS } from './approval-models';
import { recordOf } from './employee-records';

const MARITAL_STATUS: DomainRow[] = [
  ['S', 'Solteiro', 'Single'],
  ['C', 'Casado', 'Married'],
  ['U', 'União de facto', 'Civil partnership'],
  ['D', 'Divorciado', 'Divorced'],
  ['V', 'Viúvo', 'Widowed'],
];

const DOMAINS: Record<string, DomainRow[]> = {
  SEXO: [
    ['F', 'Feminino', 'Female'],
    ['M', 'Masculino', 'Male'],
  ],
  PARENTESCO: [
    ['C', 'Cônjuge', 'Spouse'],
    ['F', 'Filho', 'Child'],
    ['E', 'Enteado', 'Stepchild'],
    ['A', 'Ascendente', 'Parent or grandparent'],
    ['O', 'Outro', 'Other'],
  ],
  GRAU_DEFIC: [
    ['N', 'Sem deficiência', 'None'],
    ['1', 'Inferior a 60%', 'Below 60%'],
    ['2', 'Igual ou superior a 60%', '60% or more'],
  ],
  PAY_CAD_AGREGADOS_STATUS_SESC: [
    ['A', 'Ativo', 'Active'],
    ['S', 'Suspenso', 'Suspended'],
    ['I', 'Inativo', 'Inactive'],
  ],
  PAY_CAD_AGR_TP_PAG_SUB_ESC: [
    ['M', 'Mensal', 'Monthly'],
    ['T', 'Trimestral', 'Quarterly'],
    ['A', 'Anual', 'Yearly'],
  ],
};

const acme = (): FieldOverrides => ({
  FenwaColaborador_identificacao: {
    ...mayEdit(),
    ...failure(
      'Não foi possível carregar a identificação.',
      "The identification couldn't be loaded.",
    ),
    titulo: { label: { pt: 'Título Académico', en: 'Academic title' } },
  },
  FenwaColaborador_enderecos: mayEdit(),
  FenwaColaborador_agregados: {
    ...failure('Não foi possível carregar os agregados.', "The family members couldn't be loaded."),
    // Shows the button that removes an attached document. The shipped view hides it when a household
    // member is edited.
    remove: { visible: true },
  },
  FenwaColaborador_EstabelecimentosEnsino: failure(
    'Não foi possível carregar os estabelecimentos de ensino.',
    "The educational establishments couldn't be loaded.",
  ),
});

const beta = (): FieldOverrides => ({
  FenwaColaborador_identificacao: {
    ...mayEdit(),
    titulo: { label: { pt: 'Grau', en: 'Degree' }, required: false },
    nomeAbreviado: { visible: false, editable: false },
    showBirthday: { atomo: 'VORMI_SUPER_USER' },
  },
  FenwaColaborador_enderecos: mayEdit(),
});

/**
 * Three requests wait for the manager, and an old one of Beatriz's is approved. The demo's page
 * about files (`src/app/sample/files/`) refers to those with a fixed id.
 */
function seed(org: Organisation): void {
  const approvals = approvalsOf(org);
  const [beatriz, rui, emma] = ['beatriz', 'rui', 'emma'].map((login) => org.person(login)!);

  const moving = {
    model: MODELS.addresses,
    employee: rui,
    change: { ...recordOf(org, rui).addresses, MORADA_1: 'Rua do Moinho, 45, 1.º Dto.' },
  };
  const process = approvals.propose({ ...moving, id: 501, at: hoursAgo(75) });
  const documents = [sampleScan('fatura-agua.png', 'Comprovativo de morada')];
  const comments = 'Junto o comprovativo que faltava.';
  approvals.propose({ ...moving, at: hoursAgo(50), comments, documents }, process);

  approvals.propose({
    model: MODELS.identification,
    id: 502,
    employee: emma,
    change: { ...recordOf(org, emma).identification, HAB_LIT_CD_HAB_LIT: '7' },
    at: hoursAgo(27),
    documents: [sampleScan('diploma.png', 'Diploma')],
  });
  approvals.propose({
    model: MODELS.school,
    employee: rui,
    change: { NRE: rui.code, INITIAL_ID: '', ESTAB_ENSINO_ID: '42', DT_INI: '2025-09-15' },
    at: hoursAgo(3),
  });

  const done = approvals.propose({
    model: MODELS.identification,
    id: 504,
    employee: beatriz,
    change: recordOf(org, beatriz).identification,
    at: hoursAgo(2000),
    documents: [sampleScan('certidao.png', 'Certidão de casamento')],
  });
  approvals.end(done, 'APR', done.assignees[0], 'Conferido com a certidão.', hoursAgo(1980));
}

export const additions: Additions = (org) => ({
  domains: {
    ...DOMAINS,
    // The domain with the marital statuses has a different name in each organisation.
    [org.code === 'acme' ? 'ESTADO_CIVIL_GHUX' : 'ESTADO_CIVIL_GRH']: MARITAL_STATUS,
  },
  fieldRules: org.code === 'acme' ? acme() : beta(),
  models: Object.values(MODELS),
  seed: () => seed(org),
});
