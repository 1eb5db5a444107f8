import { mayActFor, type Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { asListed, employeeOf } from '../../params';
import { procedures, type Call } from '../../route';
import { asHours, readDay } from './days';
import { planOf } from './schedules';
import { timeOf, type ExtraWork, type Rest } from './time-records';
import { minutesOfRecord, sumOf } from './year-figures';

// Compensatory rest. Extra work earns half its length by law, and on a day off a quarter more.

function earned(org: Organisation, person: Person, work: ExtraWork) {
  const minutes = minutesOfRecord(org, person, work);
  const { isWorkDay } = planOf(org, person, work.start);
  return { DL: Math.round(minutes / 2), IRCT: isWorkDay ? 0 : Math.round(minutes / 4) };
}

const earners = (org: Organisation, person: Person) =>
  timeOf(org)
    .extraWork.approved(person)
    .filter(({ type }) => type === 'T');

const taken = (org: Organisation, person: Person, rests: Rest[]) =>
  sumOf(rests, (rest) => minutesOfRecord(org, person, rest));

function resume(call: Call) {
  const [{ org }, person] = [call, employeeOf(call)];
  const credits = earners(org, person).map((work) => earned(org, person, work));
  const credit = sumOf(credits, ({ DL, IRCT }) => DL + IRCT);
  const debit = taken(org, person, timeOf(org).rest.of(person));
  const [TotDebit, TotCredit, TotBalance] = [debit, credit, credit - debit].map(asHours);
  return { Resume: { TotDebit, TotCredit, TotBalance } };
}

function unused(call: Call) {
  const [{ org }, person] = [call, employeeOf(call)];
  const rests = timeOf(org).rest.of(person);
  const rows = earners(org, person).flatMap((work) => {
    const { DL, IRCT } = earned(org, person, work);
    const own = rests.filter(({ earnedBy }) => earnedBy === work.id);
    const left = DL - taken(org, person, own);
    if (left + IRCT <= 0) return [];
    const balances = { BALANCE_REST_DL: asHours(left), BALANCE_REST_IRCT: asHours(IRCT) };
    return [{ CONTEXT_DAY: work.start, ...balances }];
  });
  return { RestUnused: asListed(rows) };
}

function byExtraWork(call: Call) {
  const work = timeOf(call.org).extraWork.byId(call.param('pv_exw_id'));
  if (work?.type !== 'T' || !mayActFor(call, work.employee)) return {};
  const { DL, IRCT } = earned(call.org, employeeOf(call, work.employee), work);
  const credits = { CreditRestDL: asHours(DL), CreditRestIRCT: asHours(IRCT) };
  return { Rest: { CodRegra: IRCT ? 'TS2' : 'TS1', ...credits } };
}

function byRestUsed(call: Call) {
  const [{ org }, person] = [call, employeeOf(call)];
  const [first, last] = ['pv_dt_ini', 'pv_dt_fim'].map((name) =>
    readDay(call, call.param(name).slice(0, 8)),
  );
  const { rest, extraWork } = timeOf(org);
  const rows = rest.of(person, first, last).map((one) => ({
    DiaContexto: extraWork.byId(one.earnedBy ?? '')?.start ?? '',
    CreditRestDL: asHours(minutesOfRecord(org, person, one)),
  }));
  return { Rest: asListed(rows) };
}

export const routes = procedures('pay_tg_re_json', {
  get_rest_resume: resume,
  get_rest_unused: unused,
  get_rest_by_extrawork: byExtraWork,
  get_rest_by_rested_used: byRestUsed,
});
