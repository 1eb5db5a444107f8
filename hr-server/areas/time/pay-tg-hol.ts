import type { Additions } from '../../additions';
import type { Person } from '../../data/people';
import { asListed, employeeOf } from '../../params';
import { inLanguage, procedure, procedures, refuse, type Call } from '../../route';
import { hoursAgo } from '../../seeds';
import { dayParam, readDay, slashed, today } from './days';
import { daysOfHoliday, holidayBalance, movableDays } from './holiday-balance';
import { publicHoliday } from './public-holidays';
import { askFor, TIME_MODELS } from './request-models';
import { readPeriod, registered, requestRows } from './request-params';
import { workDayFrom, workDays } from './schedules';
import { timeOf } from './time-records';

/** Refuses days that are already booked as holiday, or for which their year has no days left. */
function requireBookable(call: Call, person: Person, days: string[], givenUp: string[] = []) {
  const { org } = call;
  const booked = timeOf(org)
    .holidays.of(person)
    .flatMap((holiday) => daysOfHoliday(org, person, holiday));
  const twice = days.find((day, index) => booked.includes(day) || days.indexOf(day) < index);
  if (twice) {
    throw refuse(
      call,
      `Já tem férias marcadas em ${twice}.`,
      `${twice} is booked as holiday already.`,
    );
  }
  for (const year of new Set(days.map((day) => day.slice(0, 4)))) {
    const count = (some: string[]) => some.filter((day) => day.startsWith(year)).length;
    const left = holidayBalance(org, person, year).remaining + count(givenUp);
    if (count(days) <= left) continue;
    throw refuse(
      call,
      `Saldo insuficiente em ${year}. Dias pedidos: ${count(days)}; por marcar: ${left}.`,
      `Not enough days left in ${year}. Asked for: ${count(days)}; left: ${left}.`,
    );
  }
}

function setHolidays(call: Call) {
  const { org, user: by } = call;
  const employee = employeeOf(call);
  const periods = requestRows(call, 'pv_data_inicio').map((row) =>
    readPeriod(call, row, 'pv_data_inicio', 'pv_data_fim'),
  );
  const days = periods.map(({ start, end }) => workDays(org, employee, start, end));
  if (days.some(({ length }) => !length)) {
    throw refuse(call, 'O período não tem dias de trabalho.', 'The period has no work days.');
  }
  requireBookable(call, employee, days.flat());
  const processes = periods.map((period) =>
    askFor(org, TIME_MODELS.holidays, { ...period, employee: employee.code }, { employee, by }),
  );
  return registered(call, processes);
}

/** Each swapped day becomes a separate holiday, whose `replaces` contains the old day. */
function swapDays(call: Call) {
  const { org, user: by } = call;
  const employee = employeeOf(call, call.param('parr_cad_nre'));
  const moves = requestRows(call, 'parr_cad_nre')
    .map((row) => ['parr_date_orig', 'parr_date_new'].map((name) => readDay(call, row.param(name))))
    .filter(([from, to]) => from !== to);
  if (!moves.length) throw refuse(call, 'Nenhum dia foi alterado.', 'No day was changed.');

  const movable = movableDays(org, employee);
  for (const [from, to] of moves) {
    if (!movable.includes(from)) {
      throw refuse(
        call,
        `${from} não é um dia de férias por substituir.`,
        `${from} is no holiday that can be swapped.`,
      );
    }
    if (!workDays(org, employee, to, to).length) {
      throw refuse(call, `${to} não é um dia de trabalho.`, `${to} is not a work day.`);
    }
  }
  requireBookable(
    call,
    employee,
    moves.map(([, to]) => to),
    moves.map(([from]) => from),
  );
  const processes = moves.map(([from, start]) => {
    const record = { employee: employee.code, start, replaces: [from] };
    return askFor(org, TIME_MODELS.holidays, record, { employee, by });
  });
  return registered(call, processes);
}

export const routes = [
  ...procedures('pay_tg_hol_json', {
    set_holidays: setHolidays,
    new_change_holidays: swapDays,
    // The call names no employee, so it's about the user. Ignore its `pv_year`: the user may also
    // choose days of the next year.
    get_holidays_chg_abs: (call) => {
      const days = movableDays(call.org, call.user).filter(
        (day) => day >= dayParam(call, 'pv_dt_ini'),
      );
      return { Holidays: asListed(days.map((day) => ({ DtStart: slashed(day), DT_START: day }))) };
    },
  }),
  procedure('pay_tg_json.get_work_days_json', (call) => {
    const [first, last] = [dayParam(call, 'pv_dt_ini'), dayParam(call, 'pv_dt_fim')];
    const rows = workDays(call.org, employeeOf(call), first, last).map((day) => {
      const name = publicHoliday(day)?.name;
      return { DAY_DATE: slashed(day), FERIADO_DESC: name ? inLanguage(call, ...name) : '' };
    });
    return { WorkDays: asListed(rows) };
  }),
];

export const additions: Additions = (org) => ({
  seed() {
    const employee = org.person('beatriz');
    if (!employee) return;
    const [start, end] = [7, 8].map((count) => workDayFrom(org, employee, today(), count));
    const record = { employee: employee.code, start, end };
    askFor(org, TIME_MODELS.holidays, record, { employee, at: hoursAgo(20) }).seeded = true;
  },
});
