import { employeeOf } from '../../params';
import { procedure, type Call } from '../../route';
import { addDays, asDecimalHours, asHours, dayParam, MINUTES_A_DAY } from './days';
import { spanOf, workedSpans, type Span } from './markings';
import { planOf } from './schedules';
import { timeOf, type TimeRecord } from './time-records';

// Splits a day into worked time, absences and overtime: compares clockings, records and schedule.

const real = (spans: Span[]) => spans.filter(([from, to]) => from < to);

const within = (spans: Span[], frames: Span[]) =>
  real(
    frames.flatMap(([a, b]) =>
      spans.map(([from, to]): Span => [Math.max(from, a), Math.min(to, b)]),
    ),
  );

const outside = (spans: Span[], frames: Span[]) =>
  frames.reduce(
    (left, [start, end]) =>
      within(left, [
        [-Infinity, start],
        [end, Infinity],
      ]),
    spans,
  );

function periods(call: Call) {
  const [{ org }, person, day] = [call, employeeOf(call), dayParam(call, 'pv_date')];
  const { isWorkDay, daily } = planOf(org, person, day);
  const planned = isWorkDay ? daily.periods.map((period) => spanOf(...period)) : [];
  const spansOf = (records: TimeRecord[]) =>
    records.flatMap(({ hourStart, hourEnd }) =>
      hourStart ? [spanOf(hourStart, hourEnd)] : planned,
    );
  const worked = workedSpans(org, person, day);
  const away = spansOf(timeOf(org).absences.approved(person, day, day));
  const extra = spansOf(timeOf(org).extraWork.approved(person, day, day));
  const [morning, afternoon] = [planned.slice(0, 1), planned.slice(1)];
  const meal = afternoon.map(([start]): Span => [morning[0][1], start]);

  const moment = (minute: number) =>
    `${addDays(day, Math.floor(minute / MINUTES_A_DAY))}T${asHours(minute % MINUTES_A_DAY)}:00`;
  const sections = Object.entries({
    Absent1: within(away, morning),
    Absent2: within(away, afternoon),
    // Up to 15 minutes before or after the planned hours don't count as overtime.
    Overtime1: outside(worked, [...planned, ...meal, ...extra]).filter(([a, b]) => b - a > 15),
    TimeWorked1Detail: within(outside(worked, away), morning),
    TimeWorked2Detail: within(outside(worked, away), afternoon),
    TimeWorkedMealDetail: worked.length ? meal : [],
    TimeWorkedExtrawork1Detail: extra,
  }).filter(([, spans]) => spans.length);
  const rowOf = ([from, to]: Span) => ({
    DtStart: moment(from),
    DtEnd: moment(to),
    Duration: asHours(to - from),
    DurationDec: asDecimalHours(to - from),
  });
  return { DayResume: Object.fromEntries(sections.map(([key, spans]) => [key, spans.map(rowOf)])) };
}

export const routes = [procedure('pay_tg_ass_qual_json.get_resume_by_periods', periods)];
