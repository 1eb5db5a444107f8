import { asListed, employeeOf } from '../../params';
import { inLanguage, procedure, procedures, type Call } from '../../route';
import { dayParam } from './days';
import { eventsOf, keyedById, noWorkDays, rejectedFor } from './event-rows';
import { timeOf } from './time-records';
import { hourBank, yearFigures } from './year-figures';

const rangeOf = (call: Call): [string, string] => [
  dayParam(call, 'pv_dt_ini'),
  dayParam(call, 'pv_dt_fim'),
];

function events(call: Call) {
  const groups = eventsOf(call, employeeOf(call), rangeOf(call), call.param('pv_events'));
  return Object.fromEntries(Object.entries(groups).map(([name, rows]) => [name, keyedById(rows)]));
}

function rejectedAbsences(call: Call) {
  const absence = timeOf(call.org).absences.byId(call.param('pv_id'));
  const rejected = absence && employeeOf(call, absence.employee) ? rejectedFor(call, absence) : [];
  const rows = rejected.map(({ start, end, hourStart, hourEnd, code, description, process }) => ({
    WFM_STATUS_DESC: inLanguage(call, 'Rejeitado', 'Rejected'),
    DATE_TIME_START: `${start} ${hourStart}`.trim(),
    DATE_TIME_END: `${end} ${hourEnd}`.trim(),
    ABSENT_CODE: code,
    ABSENT_DESC: inLanguage(call, ...description),
    WFM_INS_MDL_ID: String(process?.id ?? ''),
  }));
  return { rejected_absents: asListed(rows) };
}

export const routes = [
  ...procedures('pay_tg_json', {
    get_events_list_json: events,
    get_no_work_days_json: (call) => ({
      NoWorkDays: asListed(noWorkDays(call, employeeOf(call), ...rangeOf(call))),
    }),
    get_calendar_resume_json: (call) =>
      yearFigures(call.org, employeeOf(call), call.param('pv_year')),
  }),
  procedure('pay_tg_ot_bhrs_json.get_saldo_bhrs', (call) => ({
    ResumeBhrs: hourBank(call.org, employeeOf(call), dayParam(call, 'pv_data')),
  })),
  procedure('pay_tg_abs_json.get_rejected_absents', rejectedAbsences),
];
