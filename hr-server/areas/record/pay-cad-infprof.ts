import { asListed, employeeOf } from '../../params';
import { makePdf } from '../../pdf';
import { inLanguage, procedures, Raw, rest, type Call, type Row } from '../../route';
import { today } from '../time/days';
import { planOf } from '../time/schedules';
import {
  CATEGORIES,
  companyOf,
  COST_CENTRES,
  JOBS,
  STATES,
  TEAMS,
  type CompanyData,
} from './company-data';
import { JOB_DESCRIPTIONS } from './job-descriptions';
import { datesInMask, lookUp } from './record-texts';

function listed(
  call: Call,
  list: Exclude<keyof CompanyData, 'general' | 'professional'>,
  textsOf: (row: Row) => object,
) {
  const rows = companyOf(call.org, employeeOf(call))[list];
  return asListed(rows.map((row) => ({ ...datesInMask(call, row), ...textsOf(row) })));
}

function professional(call: Call) {
  const employee = employeeOf(call);
  const row = companyOf(call.org, employee).professional;
  if (!row) return '';
  const { schedule } = planOf(call.org, employee, today());
  const inShifts = schedule.type === 'T';
  const category = lookUp(call, CATEGORIES, row['CD_CAT_PROF']);
  const job = lookUp(call, JOBS, row['CD_FUNC_INT']);
  return {
    ...datesInMask(call, row),
    CAT_PROF_DS_COMP: category,
    CAT_PROF_INT_DS_COMP: `${category} II`,
    FUNC_INT_DS_COMP: job,
    FUNCAO_DS_COMP: job,
    PROFISSAO_DS_COMP: job,
    CD_IRCT: '1',
    IRCT_DS_COMP: inLanguage(call, 'Acordo de empresa', 'Company agreement'),
    DS_APLIC_IRCT: inLanguage(call, 'Por filiação', 'By membership'),
    SIT_PROF_DS_COMP: inLanguage(call, 'Trabalhador por conta de outrem', 'Employee'),
    DS_DUR_TEMP_TRABALHO: inLanguage(call, 'Tempo completo', 'Full time'),
    [inShifts ? 'TURNO_DS_TURNO' : 'DS_HORARIO_SEMANAL']: inLanguage(call, ...schedule.name),
    NR_MARCACOES: inShifts ? 2 : 4,
  };
}

function jobTexts(call: Call, code: string) {
  const { texts, skills, hasDocument } = JOB_DESCRIPTIONS[code];
  return {
    FUNC_INT_DESC_REDZ: lookUp(call, JOBS, code),
    ...Object.fromEntries(
      Object.entries(texts).map(([key, text]) => [key, inLanguage(call, ...text)]),
    ),
    SKILLS: asListed(skills.map((skill) => ({ SKILL_DESCRIPTION: inLanguage(call, ...skill) }))),
    DOCUMENT_LINK: hasDocument ? `funcoes/${code}` : '',
  };
}

function jobDocument(call: Call): Raw {
  const code = call.param('code');
  if (!JOB_DESCRIPTIONS[code]?.hasDocument) {
    call.reply.code(404);
    return new Raw('Not found');
  }
  call.reply.header('Content-Disposition', `attachment; filename="funcao-${code}.pdf"`);
  const title = inLanguage(call, 'Descrição de funções', 'Job description');
  return new Raw(makePdf(title, [lookUp(call, JOBS, code)]), 'application/pdf');
}

export const routes = [
  ...procedures('pay_cad_infprof_json', {
    get_info_profs_json: (call) => ({ INFO_PROFS: professional(call) }),
    get_info_custos_json: (call) => ({
      INFO_CUSTOS: listed(call, 'costs', (row) => ({
        CD_ENT_INT_DS_COMP: lookUp(call, COST_CENTRES, row['CD_ENT_INT']),
        ESTADO_DESC: lookUp(call, STATES, row['ESTADO']),
      })),
    }),
    get_info_func_int: (call) => ({
      INFO_FUNC_INT: listed(call, 'functions', (row) => jobTexts(call, row['CD_FUNC_INT'])),
    }),
    get_info_equipas_json: (call) => ({
      INFO_EQUIPAS: listed(call, 'teams', (row) => ({
        SIGLA_E: 'SERV',
        CD_EQUPA_TRAB_DESIG: lookUp(call, TEAMS, row['CD_EQUIPA_TRAB']),
      })),
    }),
  }),
  rest('GET', 'funcoes/:code', jobDocument),
];
