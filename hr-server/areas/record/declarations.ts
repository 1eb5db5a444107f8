import type { Additions } from '../../additions';
import { domainsOf } from '../../data/domains';
import { failure } from '../../data/field-rules';
import type { Person } from '../../data/people';
import { perOrganisation } from '../../organisation';
import { employeeOf, storedDate } from '../../params';
import { makePdf } from '../../pdf';
import { Envelope, inLanguage, procedures, Raw, refuse, rest, type Call } from '../../route';
import { dayFromToday } from '../../seeds';
import { payrollOf } from './payroll-data';

const RIGHT = 'PAY_CAD_REPORTS_DECLARACOES';

/** The declarations produced so far. Download links contain the position in this list, from 1. */
const producedOf = perOrganisation((): { user: Person; pdf: Buffer }[] => []);

function reportsOf(call: Call) {
  const employee = employeeOf(call);
  if (!call.user.rights.includes(RIGHT)) {
    throw refuse(call, 'Não tem acesso às declarações.', 'You have no access to declarations.');
  }
  if (!payrollOf(call.org, employee).salary) return [];

  const text = (pt: string, en: string) => inLanguage(call, pt, en);
  const param = (name: string, label: string, componentType: string, more = {}) => ({
    name,
    label,
    componentType,
    dataType: 'TEXT',
    defaultValue: '',
    obr: 'N',
    query: '',
    ...more,
  });
  return [
    {
      id: '6',
      description: text('Declaração de vínculo', 'Declaration of employment'),
      params: [],
    },
    {
      id: '7',
      description: text('Declaração de rendimentos', 'Declaration of income'),
      params: [
        param('p_entidade', text('Entidade de destino', 'Addressed to'), 'INPUT', { obr: 'S' }),
        param('p_fim', text('Finalidade', 'Purpose'), 'DOMG', {
          obr: 'S',
          query: 'PAY_CAD_FINALIDADE_DECL',
        }),
        param('p_meses', text('Meses a incluir', 'Months to include'), 'INPUT', {
          dataType: 'NUMBER',
          defaultValue: 3,
        }),
        param('p_data', text('Data de referência', 'Reference date'), 'DATA', {
          defaultValue: dayFromToday(0),
        }),
        param('p_obs', text('Observações', 'Remarks'), 'TEXTAREA'),
      ],
    },
    {
      id: '8',
      description: text('Declaração para creche/escola', 'Declaration for nursery/school'),
      params: [param('p_escola', text('Estabelecimento', 'Establishment'), 'INPUT', { obr: 'S' })],
    },
  ];
}

function produce(call: Call) {
  const report = reportsOf(call).find(({ id }) => id === call.param('pv_report_id'));
  if (!report)
    return refuse(call, 'A declaração já não existe.', 'The declaration no longer exists.');
  const [names, values] = [call.list('parr_name'), call.list('parr_value')];
  const lines = report.params.map(({ name, label, componentType, obr, query }) => {
    const value = values[names.indexOf(name)] ?? '';
    if (!value && obr === 'S')
      throw refuse(call, `Falta preencher: ${label}.`, `Still to fill in: ${label}.`);
    if (value && componentType === 'DATA') storedDate(call, value);
    const entry = domainsOf(call.org)
      .get(query)
      ?.find((it) => it.value === value);
    return `${label}: ${entry?.[call.lang] ?? value}`;
  });
  const { fullName, code } = employeeOf(call);
  const pdf = makePdf(report.description, [call.org.name, `${code} - ${fullName}`, '', ...lines]);
  const count = producedOf(call.org).push({ user: call.user, pdf });
  return { link: `run?id=${count}&outputFormat=pdf` };
}

function file(call: Call) {
  const produced = producedOf(call.org)[Number(call.param('id')) - 1];
  if (produced?.user === call.user) return new Raw(produced.pdf, 'application/pdf');
  return refuse(call, 'A declaração já não existe.', 'The declaration no longer exists.');
}

export const routes = [
  ...procedures('pay_cad_json', {
    get_reports_json: (call) =>
      new Envelope(1, call.param('pv_group_name') === RIGHT ? reportsOf(call) : []),
    download_report: produce,
  }),
  rest('GET', 'docx/run', file),
];

export const additions: Additions = () => ({
  rights: { [RIGHT]: ({ login }) => login !== 'tiago' },
  uiAddresses: { docxApi: 'docx/' },
  domains: {
    PAY_CAD_FINALIDADE_DECL: [
      ['C', 'Crédito bancário', 'Bank loan'],
      ['A', 'Arrendamento', 'Renting a home'],
      ['V', 'Pedido de visto', 'Visa application'],
    ],
  },
  fieldRules: {
    FenwaColaborador_DocumentosDeclaracoes: failure(
      'Não foi possível carregar as declarações.',
      "The declarations couldn't be loaded.",
    ),
  },
});
