import type { Additions } from '../../additions';
import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedures, refuse, rest, type Call, type Text } from '../../route';
import { dayParam, readDay } from './days';
import { askFor, TIME_MODELS } from './request-models';
import {
  requireFound,
  matches,
  readPeriod,
  registered,
  requestRows,
  requireFree,
} from './request-params';
import { planOf } from './schedules';
import { timeOf } from './time-records';

export const EXTRA_WORK_REASONS: { id: string; name: Text; article?: string }[] = [
  { id: '7', name: ['Inventário', 'Stocktaking'], article: '227.º, n.º 1' },
  { id: '8', name: ['Avaria', 'Breakdown'] },
  { id: '9', name: ['Fecho do mês', 'Month-end closing'] },
  { id: '10', name: ['Força maior', 'Force majeure'], article: '227.º, n.º 2' },
];

export const ACCOUNTS: { id: string; name: Text }[] = [
  { id: '5', name: ['Obras', 'Building works'] },
  { id: '6', name: ['Manutenção', 'Maintenance'] },
  { id: '12', name: ['Apoio ao cliente', 'Customer support'] },
];

/** Whether extra work is a call-out: on a day off, or beginning at night. */
function isCall(call: Call): boolean {
  const employee = employeeOf(call, call.param('cadNre'));
  const hour = call.param('hrIni');
  const { isWorkDay } = planOf(call.org, employee, dayParam(call, 'dtIni'));
  return !isWorkDay || hour >= '22:00' || hour < '06:00';
}

function setExtraWork(call: Call) {
  const { org, user: by } = call;
  const employee = employeeOf(call);
  const records = requestRows(call, 'pv_dt_ini').map((row) => {
    const period = readPeriod(call, row, 'pv_dt_ini', 'pv_dt_end', 'pv_hr_ini', 'pv_hr_end');
    if (!period.hourStart) {
      throw refuse(call, 'Indique as horas do trabalho.', 'Give the hours of the work.');
    }
    const found = EXTRA_WORK_REASONS.find(({ id }) => id === row.param('pv_motivo'));
    const reason = requireFound(call, found, 'um motivo', 'a reason');
    const day = (name: string) => row.param(name) && readDay(call, row.param(name));
    return {
      ...period,
      employee: employee.code,
      type: row.param('pv_tipo') === 'B' ? ('B' as const) : ('T' as const),
      notes: row.param('pv_obs'),
      reason: reason.id,
      account: row.param('pv_conta_imputacao'),
      article: row.param('pv_artigo'),
      callPremium: row.param('pv_premio_chamada') === 'S',
      displacement: row.param('pv_displacement'),
      planType: row.param('pv_tipo_plan'),
      grounds: row.param('pv_fundamentacao'),
      groundsDay: day('pv_dt_fundamentacao'),
      ruling: row.param('pv_despacho'),
      rulingDay: day('pv_dt_despacho'),
    };
  });
  requireFree(call, records, timeOf(org).extraWork.of(employee));
  const processes = records.map((record) =>
    askFor(org, TIME_MODELS.extraWork, record, { employee, by }),
  );
  return registered(call, processes);
}

export const routes = [
  ...procedures('pay_tg_ot_param_json', {
    get_motivos_json: (call) =>
      new Envelope(
        1,
        EXTRA_WORK_REASONS.map(({ id, name, article }) => ({
          value: id,
          meaning: inLanguage(call, ...name),
          cdArtigo: article,
        })),
      ),
    // The hour bank form proposes the call-out premium for Rui, since he works in shifts.
    get_prem_chamada: (call) => ({ PremChamada: employeeOf(call).login === 'rui' ? 'S' : 'N' }),
  }),
  ...procedures('pay_tg_ot_json', {
    set_extrawork_json: setExtraWork,
    get_contas_input: (call) => {
      const [id, search] = [call.param('pv_id'), call.param('pv_search')];
      const rows = ACCOUNTS.map(({ id, name }) => ({
        ID: id,
        VALUE: `${id} - ${inLanguage(call, ...name)}`,
      })).filter(({ ID, VALUE }) => (id ? ID === id : matches(search, VALUE)));
      return { ContasInput: asListed(rows) };
    },
  }),
  rest('GET', 'gestaoTempo/:client/:source/:lang/extraWork/getType', (call) => ({
    extraworkType: isCall(call) ? 'C' : 'N',
  })),
];

export const additions: Additions = () => ({
  domains: {
    PAY_TG_OT_XW_TIPO: [
      ['T', 'Trabalho suplementar', 'Overtime'],
      ['B', 'Banco de horas', 'Hour bank'],
    ],
    PAY_TG_OT_XW_TIPO_PLAN: [
      ['P', 'Planeado', 'Planned'],
      ['E', 'Emergência', 'Emergency'],
    ],
  },
});
