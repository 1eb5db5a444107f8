import { employeeOf } from '../../params';
import { procedures, type Call } from '../../route';
import { asDecimalHours, asHours, dayParam, daysBetween, slashed, today } from './days';
import { lengthOf, markingsOf, plannedSpans, workedSpans } from './markings';

/** Planned and worked time of each day, up to today. The balance adds up from day to day. */
function summary(call: Call) {
  const employee = employeeOf(call);
  const since = markingsOf(call.org, employee)[0]?.day ?? today();
  const first = [dayParam(call, 'pv_dt_start'), since].sort()[1];
  const last = [dayParam(call, 'pv_dt_end'), today()].sort()[0];

  let balance = 0;
  const rows = daysBetween(first, last).map((day) => {
    const planned = lengthOf(plannedSpans(call.org, employee, day));
    const worked = lengthOf(workedSpans(call.org, employee, day));
    balance += worked - planned;
    return {
      MarkDate: slashed(day),
      Previst: asHours(planned),
      PrevistDec: asDecimalHours(planned),
      TimeWorked: asHours(worked),
      TimeWorkedDec: asDecimalHours(worked),
      Acumulated: asHours(balance),
      AcumulatedDec: asDecimalHours(balance),
    };
  });
  return { Resume: Object.fromEntries(rows.map((row, index) => [index + 1, row])) };
}

export const routes = procedures('pay_tg_ass_qual_json', { get_resumos_flexiveis_json: summary });
