import type { Additions } from '../../additions';
import { approvalsOf } from '../../approvals';
import { asListed, employeeOf } from '../../params';
import { inLanguage, procedure, procedures, refuse, type Call, type Text } from '../../route';
import { dayParam, hourNow, readDay, readHour, today } from './days';
import { TIME_MODELS, type ScheduleSwap } from './request-models';
import { requireFound, matches, readPeriod, registered, requestRows } from './request-params';
import { findSchedule, hourFields, planOf, SCHEDULES } from './schedules';

export const FLEX_RULES: { code: string; name: Text }[] = [
  { code: '1', name: ['Entrada flexível', 'Flexible start'] },
  { code: '2', name: ['Almoço flexível', 'Flexible lunch'] },
  { code: '3', name: ['Horário rígido', 'Fixed hours'] },
];

function swapSchedules(call: Call) {
  const employee = employeeOf(call, call.param('parr_cad_nre'));
  const swaps = requestRows(call, 'parr_cad_nre').map((row): ScheduleSwap => {
    const { start, end } = readPeriod(call, row, 'parr_dt_start', 'parr_dt_end');
    const schedule = requireFound(
      call,
      findSchedule(row.param('parr_cod_to')),
      'um horário',
      'a schedule',
    );
    const from = row.param('parr_cod_from');
    if (from === schedule.code) {
      throw refuse(
        call,
        `Em ${start} já tem este horário.`,
        `On ${start} this is the schedule already.`,
      );
    }
    return {
      employee: employee.code,
      start,
      end,
      schedule,
      from,
      marks: Number(row.param('parr_marcacoes')) || undefined,
      marksMax: Number(row.param('parr_marcacoes_max')) || undefined,
      flexRule: row.param('parr_cd_flex'),
      noticeDay: readDay(call, row.param('parr_dt_com')),
      premium: row.param('parr_prem_change') === 'S',
      notes: row.param('parr_obs'),
    };
  });
  const proposal = { model: TIME_MODELS.scheduleSwap, employee, by: call.user };
  const processes = swaps.map((change) => approvalsOf(call.org).propose({ ...proposal, change }));
  return registered(call, processes);
}

function addMarkings(call: Call) {
  const employee = employeeOf(call);
  const markings = requestRows(call, 'pv_mark_date').map((row) => {
    const day = readDay(call, row.param('pv_mark_date'));
    const hour = readHour(call, row.param('pv_mark_hour'));
    if (day + hour > today() + hourNow()) {
      throw refuse(
        call,
        'Uma marcação não pode estar no futuro.',
        'A clocking cannot lie in the future.',
      );
    }
    const found = (['E', 'S'] as const).find((type) => type === row.param('pv_mark_type'));
    return { day, hour, type: requireFound(call, found, 'um sentido', 'a direction') };
  });
  const proposal = { model: TIME_MODELS.marking, employee, by: call.user };
  const processes = markings.map((change) =>
    approvalsOf(call.org).propose({ ...proposal, change }),
  );
  return registered(call, processes);
}

export const routes = [
  ...procedures('pay_tg_ass_sch_json', {
    get_schedules: (call) => ({
      Schedule: asListed(
        SCHEDULES.filter(({ type }) => [type, ''].includes(call.param('pv_type')))
          .map(({ type, code, name, days }) => ({
            CdHor: code,
            Tipo: type,
            Desc: inLanguage(call, ...name),
            ...hourFields(days[0]),
          }))
          .filter(({ CdHor, Desc }) => matches(call.param('pv_search'), CdHor, Desc)),
      ),
    }),
    get_regras_flexibilidade: (call) => ({
      REGRAS_FLEX: asListed(
        FLEX_RULES.map(({ code, name }) => {
          const text = inLanguage(call, ...name);
          return { CD_FLEX: code, DS_REDZ: text, DS_ABRV: text };
        }).filter(({ CD_FLEX, DS_REDZ }) => matches(call.param('pv_search'), CD_FLEX, DS_REDZ)),
      ),
    }),
    get_schedule_colab: (call) => {
      const { schedule } = planOf(call.org, employeeOf(call), dayParam(call, 'pv_date'));
      return { Schedule: { Type: schedule.type, Code: schedule.code } };
    },
  }),
  procedure('pay_tg_ass_json.set_escalas_horarias_wfm', swapSchedules),
  procedure('pay_tg_ass_mar_json.set_marcacoes_wfm', addMarkings),
];

export const additions: Additions = () => ({
  domains: {
    PAY_TG_ASS_SCH_TIPO_HOR: [
      ['S', 'Semanal', 'Weekly'],
      ['T', 'Turnos', 'Shifts'],
    ],
  },
});
