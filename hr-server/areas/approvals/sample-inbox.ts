import type { Additions } from '../../additions';
import { approvalsOf, type Process } from '../../approvals';
import type { Organisation } from '../../organisation';
import { dayFromToday, hoursAgo, sampleScan } from '../../seeds';
import { MODELS } from '../record/approval-models';
import { recordOf } from '../record/employee-records';
import { today } from '../time/days';
import { askFor, TIME_MODELS } from '../time/request-models';
import { workDayFrom } from '../time/schedules';

// Fills Manuel's inbox, in addition to the requests that other areas add.

/** Who asks for holidays, in how many work days they begin, for how many days, and the comment. */
const HOLIDAYS: [login: string, from: number, days: number, comments?: string][] = [
  ['rui', 52, 2, 'Já troquei os turnos com a equipa.'],
  ['emma', 55, 3, 'My family is visiting.'],
  ['tiago', 58, 1],
  ['rui', 66, 1],
  ['emma', 71, 1],
  ['tiago', 74, 2, 'Casamento de um amigo, no Porto.'],
  ['rui', 80, 3],
  ['emma', 86, 2],
  ['tiago', 91, 1],
  ['rui', 97, 1],
  ['emma', 103, 1],
  ['tiago', 108, 1],
];

function askForHolidays(org: Organisation, [login, from, days, comments]: (typeof HOLIDAYS)[0]) {
  const employee = org.person(login)!;
  const day = (count: number) => workDayFrom(org, employee, today(), count);
  const record = { employee: employee.code, start: day(from), end: day(from + days - 1) };
  return askFor(org, TIME_MODELS.holidays, record, {
    employee,
    comments,
    at: hoursAgo(200 - from),
  });
}

/** Makes Manuel stand in for the person who should decide. */
function handToManuel(org: Organisation, process: Process<object>): void {
  process.owner = process.assignees[0];
  process.assignees.push(org.person('manuel')!);
}

function seedHolidays(org: Organisation): void {
  const team = HOLIDAYS.map((request) => askForHolidays(org, request));
  team[4].queued = true;
  team[6].error = [
    'Não foi possível avisar o colaborador: a caixa de correio está cheia.',
    'The employee could not be notified: the mailbox is full.',
  ];

  const [first, second] = [60, 82].map((from) => askForHolidays(org, ['sofia', from, 2]));
  for (const process of [first, second]) handToManuel(org, process);
  second.decisionFails = true;
}

/** Tiago has married, become a father, moved house and finished his course. */
function seedRecordChanges(org: Organisation): void {
  const approvals = approvalsOf(org);
  const employee = org.person('tiago')!;
  const { addresses, household, schools } = recordOf(org, employee);
  const member = { CAD_NRE: employee.code, SEXO: 'F', AFECTA_IRS: 'N' };
  const partner = {
    ...member,
    ID: '101',
    CD_AGREGADO: '1',
    NOME_AGREGADO: 'Inês Esquema Molde',
    GRAU_PARENT: 'O',
    DT_NASC: '2000-02-11',
  };
  const school = { ID: '101', NRE: employee.code, ESTAB_ENSINO_ID: '42', DT_INI: '2023-09-18' };
  household.push(partner);
  schools.push(school);

  approvals.propose({
    model: MODELS.member,
    employee,
    change: { ...partner, GRAU_PARENT: 'C', AFECTA_IRS: 'S' },
    at: hoursAgo(96),
    documents: [sampleScan('certidao.png', 'Certidão de casamento')],
  });
  approvals.propose({
    model: MODELS.member,
    employee,
    change: {
      ...member,
      CD_AGREGADO: '2',
      NOME_AGREGADO: 'Clara Esquema Molde',
      GRAU_PARENT: 'F',
      DT_NASC: dayFromToday(-40),
      AFECTA_IRS: 'S',
    },
    at: hoursAgo(95),
  });
  approvals.propose({
    model: MODELS.school,
    employee,
    change: { ...school, INITIAL_ID: school.ID, DT_FIM: dayFromToday(-20) },
    at: hoursAgo(30),
  });
  approvals.propose({
    model: MODELS.addresses,
    employee,
    change: {
      ...addresses,
      ID_COD_POSTAL: '1',
      MORADA_1: 'Rua das Amoreiras, 9, r/c',
      TELEF_EMERG: '960000210',
      CONTACTO_EMERG: 'Inês Molde',
      RECIBO_MAIL: 'S',
      DOC_PASSWORD: 'clara26',
    },
    at: hoursAgo(8),
  });
}

export const additions: Additions = (org) => ({
  seed() {
    seedHolidays(org);
    seedRecordChanges(org);
  },
});
