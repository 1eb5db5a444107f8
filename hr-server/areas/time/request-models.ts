import type { Additions } from '../../additions';
import { approvalsOf, type Model, type Proposal } from '../../approvals';
import type { Organisation } from '../../organisation';
import type { Text } from '../../route';
import { addMarking, type Marking } from './markings';
import { scheduleChangesOf, type ScheduleChange } from './schedules';
import { timeOf, type NewRecord, type TimeList, type TimeRecord } from './time-records';

/** A requested schedule change. It's added to `scheduleChangesOf` once it is approved. */
export interface ScheduleSwap extends ScheduleChange {
  /** The code of the former schedule. */
  from: string;
  /** The code of a flexibility rule, or "". */
  flexRule: string;
  /** The day on which the employee gave notice. */
  noticeDay: string;
  premium: boolean;
  notes: string;
}

type Lists = ReturnType<typeof timeOf>;

/** A model for records that the calendar shows while pending. Their id is the request's `key`. */
function onRecord<T extends TimeRecord>(
  id: number,
  code: string,
  name: Text,
  listOf: (lists: Lists) => TimeList<T>,
  approved?: (org: Organisation, record: T) => void,
) {
  const list = (org: Organisation) => listOf(timeOf(org));
  const settle: Model<object>['apply'] = (org, { change, status }) => {
    const record = list(org).byId(change.ID);
    if (!record || !status) return;
    record.status = status;
    if (status === 'APR') approved?.(org, record);
  };
  return { id, code, name, list, apply: settle, reject: settle, cancel: settle };
}

const scheduleSwap: Model<ScheduleSwap> = {
  id: 34,
  code: 'PAY_TG_ESCALAS_HORARIAS',
  name: ['Troca de horário', 'Schedule change'],
  apply: (org, { change }) => scheduleChangesOf(org).push(change),
};

const marking: Model<Omit<Marking, 'id'>> = {
  id: 35,
  code: 'PAY_TG_ASS_MARKS',
  name: ['Marcações', 'Clockings'],
  apply: (org, { employee, change: { day, hour, type } }) =>
    addMarking(org, employee, { day, hour, type }),
};

export const TIME_MODELS = {
  holidays: onRecord(30, 'PAY_TG_HOLIDAYS', ['Férias', 'Holidays'], (all) => all.holidays),
  absence: onRecord(
    31,
    'PAY_TG_ABSENT',
    ['Ausências', 'Absences'],
    (all) => all.absences,
    (org, { justifies = '' }) => {
      const answered = timeOf(org).absences.byId(justifies);
      if (answered) answered.status = 'CAN';
    },
  ),
  extraWork: onRecord(
    32,
    'PAY_TG_OVERTIME',
    ['Trabalho suplementar', 'Overtime'],
    (all) => all.extraWork,
  ),
  task: onRecord(33, 'PAY_TG_TSK_REGISTERS', ['Tarefas', 'Tasks'], (all) => all.tasks),
  scheduleSwap,
  marking,
};

/** Adds a pending record, and starts its approval process. */
export function askFor<T extends TimeRecord>(
  org: Organisation,
  model: Model<object> & { list(org: Organisation): TimeList<T> },
  record: NewRecord<T>,
  proposal: Omit<Proposal<object>, 'model' | 'change' | 'key'>,
) {
  const added = model.list(org).add({ ...record, status: 'PEN' });
  added.process = approvalsOf(org).propose({
    comments: record.notes,
    ...proposal,
    model,
    change: {},
    key: added.id,
  });
  return added.process;
}

export const additions: Additions = () => ({ models: Object.values(TIME_MODELS) });
