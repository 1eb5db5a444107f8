import type { Additions } from '../../additions';
import { approvalsOf, mayReadProcess, type Model } from '../../approvals';
import { photoUrl } from '../../data/people';
import { asListed } from '../../params';
import { inLanguage, procedure, refuse, type Call, type Text } from '../../route';
import { hoursAgo } from '../../seeds';
import { asHours, minutesBetween, slashed, today } from '../time/days';
import { workDayFrom } from '../time/schedules';
import { timeOf } from '../time/time-records';

interface Session {
  name: Text;
  summary: Text;
  day: string;
  hourStart: string;
  hourEnd: string;
}

/** The training action that an employee wants to attend. */
interface Candidacy {
  action: string;
  course: Text;
  area: Text;
  /** The trainers' logins. */
  trainers: string[];
  sessions: Session[];
}

const SCHOOL = 'Academia Exemplo';

const CANDIDACY_MODEL: Model<Candidacy> = {
  id: 85,
  code: 'REZ_ACTION_CANDIDATE',
  name: ['Candidaturas a formação', 'Training applications'],
  apply(org, { employee, change: { course, sessions } }) {
    for (const { name, day: start, hourStart, hourEnd } of sessions) {
      timeOf(org).sessions.add({
        employee: employee.code,
        start,
        hourStart,
        hourEnd,
        name,
        course,
      });
    }
  },
};

const minutesOf = ({ hourStart, hourEnd }: Session) => minutesBetween(hourStart, hourEnd);

function readable(call: Call, isIt: (candidacy: Candidacy & { ID: string }) => boolean): Candidacy {
  const found = approvalsOf(call.org)
    .of(CANDIDACY_MODEL)
    .find((process) => isIt(process.change) && mayReadProcess(call, process));
  if (found) return found.change;
  throw refuse(call, 'A ação de formação não existe.', 'There is no such training action.');
}

function summary(call: Call) {
  const { action, area, course, trainers, sessions } = readable(
    call,
    ({ ID }) => ID === call.param('pv_id_act_cand'),
  );
  const row = {
    ID: Number(action),
    START_DATE: slashed(sessions[0].day),
    END_DATE: slashed(sessions[sessions.length - 1].day),
    AREA_NAME: inLanguage(call, ...area),
    PLAN_NAME: inLanguage(call, ...course),
    ENT_FORMADORA: SCHOOL,
    COMPANY_NAME: 'Organização Exemplo',
    METHOD_NAME: inLanguage(call, 'Presencial', 'Classroom'),
    HORAS: asHours(sessions.reduce((sum, session) => sum + minutesOf(session), 0)),
    FORMERS: asListed(
      trainers
        .flatMap((login) => call.org.person(login) ?? [])
        .map((one) => ({ photoUrl: photoUrl(one), UserName: one.name, UserKey: one.code })),
    ),
  };
  return { ACTION_RESUME: [row] };
}

function sessionsOf(call: Call) {
  const { trainers, sessions } = readable(
    call,
    ({ action }) => action === call.param('pv_action_id'),
  );
  const rows = sessions.map((session, index) => ({
    NAME: inLanguage(call, ...session.name),
    DESCRIPTION: slashed(session.day),
    ID_FORMER_ENT: SCHOOL,
    OCCURRENCES: 1,
    ID_FORMER: call.org.person(trainers[index % trainers.length])?.name,
    ID_ACTION_SCHEDULE: inLanguage(call, 'Laboral', 'Working hours'),
    START_HOUR: session.hourStart,
    END_HOUR: session.hourEnd,
    DURATION: asHours(minutesOf(session)),
    SUMMARY: inLanguage(call, ...session.summary),
  }));
  return { SESSOES: asListed(rows) };
}

export const routes = [
  procedure('rez_for_plan_json.get_rez_resum_action', summary),
  procedure('rez_for_inst_json.get_rez_for_inst_session', sessionsOf),
];

export const additions: Additions = (org) => ({
  models: [CANDIDACY_MODEL],
  seed() {
    const employee = org.person('emma')!;
    const morning = (count: number) => ({
      day: workDayFrom(org, employee, today(), count),
      hourStart: '09:00',
      hourEnd: '13:00',
    });
    const change: Candidacy = {
      action: '40',
      course: ['Primeiros socorros', 'First aid'],
      area: ['Segurança e saúde', 'Health and safety'],
      trainers: ['sofia', 'alice', 'rui'],
      sessions: [
        {
          ...morning(12),
          name: ['Suporte básico de vida', 'Basic life support'],
          summary: ['Avaliar a vítima e pedir ajuda.', 'Assess the casualty and call for help.'],
        },
        {
          ...morning(13),
          name: ['Feridas e queimaduras', 'Wounds and burns'],
          summary: ['Prática em pares.', 'Practice in pairs.'],
        },
      ],
    };
    const proposal = { model: CANDIDACY_MODEL, employee, change, at: hoursAgo(75) };
    approvalsOf(org).propose(proposal);
  },
});
