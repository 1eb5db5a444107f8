import { asListed, employeeOf } from '../../params';
import { procedures, type Call } from '../../route';
import { dayParam } from './days';
import { eventsOf, keyedById, noWorkDays } from './event-rows';

const rangeOf = (call: Call): [string, string] => [
  dayParam(call, 'pv_dt_ini'),
  dayParam(call, 'pv_dt_fim'),
];

function events(call: Call) {
  const groups = eventsOf(call, employeeOf(call), rangeOf(call), call.param('pv_events'));
  return Object.fromEntries(Object.entries(groups).map(([name, rows]) => [name, keyedById(rows)]));
}

export const routes = procedures('pay_tg_json', {
  get_events_list_json: events,
  get_no_work_days_json: (call) => ({
    NoWorkDays: asListed(noWorkDays(call, employeeOf(call), ...rangeOf(call))),
  }),
});
