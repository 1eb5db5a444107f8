import type { Additions } from '../../additions';
import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedures, refuse, type Call } from '../../route';
import { compact, dayParam, daysBetween, hourNow, readHour, slashed, today } from './days';
import { addMarking, markingRow, markingsOf, markingsOn, nextDirection } from './markings';
import { hourFields, planOf } from './schedules';

/** Nobody clocks in for someone else, not even a manager. */
function clockingUser(call: Call) {
  if (call.param('pv_login_codigo') === call.user.code) return call.user;
  throw refuse(call, 'Só pode marcar o seu próprio ponto.', 'You can only clock in for yourself.');
}

function direction(call: Call): 'E' | 'S' {
  const type = call.param('pv_entrada_saida');
  if (type === 'E' || type === 'S') return type;
  throw refuse(call, 'Indique se é entrada ou saída.', 'Say whether it is an entry or an exit.');
}

function clock(call: Call) {
  const { id } = addMarking(call.org, clockingUser(call), {
    day: today(),
    hour: hourNow(),
    type: direction(call),
    origin: call.param('pv_origin'),
  });
  return new Envelope(1, [inLanguage(call, 'Marcação registada.', 'Clocking recorded.')], id);
}

/** The clockings of one day, or of each day of a period together with its schedule. */
function marks(call: Call) {
  const employee = employeeOf(call);
  const rowsOn = (day: string) => markingsOn(call.org, employee, day).map(markingRow);
  if (!call.param('pv_dt_ini')) return { Marks: asListed(rowsOn(dayParam(call, 'pv_date'))) };

  const days = daysBetween(dayParam(call, 'pv_dt_ini'), dayParam(call, 'pv_dt_fim'));
  const entries = days.map((day) => {
    const Sch = hourFields(planOf(call.org, employee, day).daily);
    return { [slashed(day)]: { Marks: rowsOn(day), Sch } };
  });
  return { MarksList: asListed(entries) };
}

/** One page of the days with clockings. Page 1 has the latest days. */
function lastMarks(call: Call) {
  const employee = employeeOf(call);
  const size = Number(call.param('pv_nr_dias')) || 5;
  const page = Number(call.param('pv_nr_pag')) || 1;
  const days = [...new Set(markingsOf(call.org, employee).map(({ day }) => day))].reverse();
  const entries = days
    .slice((page - 1) * size, page * size)
    .map((day) => [compact(day), markingsOn(call.org, employee, day).map(markingRow)]);
  return { Marks: Object.fromEntries(entries) };
}

/** Corrects a clocking, or adds one if the call has no id. Neither needs an approval. */
function correct(call: Call) {
  const employee = employeeOf(call);
  const id = call.param('pv_id');
  const stored = markingsOf(call.org, employee).find((marking) => marking.id === id);
  if (id && !stored) throw refuse(call, 'A marcação já não existe.', 'The clocking is gone.');

  const day = dayParam(call, 'pv_data');
  const hour = readHour(call, call.param('pv_hr') || (stored?.hour ?? ''));
  if (day + hour > today() + hourNow()) {
    throw refuse(call, 'Essa hora ainda não chegou.', 'That time has not come yet.');
  }
  const marking = { day, hour, type: direction(call) };
  if (stored) Object.assign(stored, marking);
  else addMarking(call.org, employee, marking);
  return { text: inLanguage(call, 'Gravado', 'Saved') };
}

export const routes = [
  ...procedures('pay_tg_ass_mar_node', {
    get_status_json: (call) => ({ nextMark: nextDirection(call.org, clockingUser(call)) }),
    set_mark_json: clock,
  }),
  ...procedures('pay_tg_ass_mar_json', {
    get_marks: marks,
    get_last_marks: lastMarks,
    set_marks_sub: correct,
  }),
];

export const additions: Additions = () => ({
  domains: {
    PAY_TG_ASS_MAR_ENTRADA_SAIDA: [
      ['E', 'Entrada', 'Entry'],
      ['S', 'Saída', 'Exit'],
    ],
  },
});
