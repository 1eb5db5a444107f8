import type { Additions } from '../../additions';
import { approvalsOf, mayReadProcess, type Model } from '../../approvals';
import type { Organisation } from '../../organisation';
import { Envelope, inLanguage, refuse, rest, type Call, type Text } from '../../route';
import { employeeOf } from '../../params';
import { readDay, slashed } from './days';
import { AVAILABILITY_STATES } from './event-rows';
import { requireFound } from './request-params';
import { timeOf, type Availability } from './time-records';

const FAMILY = 'gestaoTempo/:client/:source/:lang/disponibilidade';

const RULES: Record<Availability['rule'], { id: string; type: Text; name: Text }> = {
  T: { id: '1', type: ['Trabalho suplementar', 'Overtime'], name: ['Fim de tarde', 'Evenings'] },
  E: { id: '2', type: ['Escala de prevenção', 'On call'], name: ['Piquete', 'Standby team'] },
};
const KINDS = Object.keys(RULES) as Availability['rule'][];

const REFUSED: Partial<Availability> = {
  status: 'REJ',
  state: 'N',
  refusal: ['Rejeitado pela chefia', 'Rejected by the manager'],
};

/** Ends the pending records of a group. A record that was rejected on its own stays rejected. */
function settle(org: Organisation, group: string, ending: Partial<Availability>): void {
  for (const record of timeOf(org).availability.all) {
    if (record.group === group && record.status === 'PEN') Object.assign(record, ending);
  }
}

/** Availability records are approved as a group. The group's id is the request's `key`. */
export const AVAILABILITY_MODEL: Model<{ name: Text }> = {
  id: 39,
  code: 'PAY_TG_AVAILABLE_GROUPS',
  name: ['Disponibilidades', 'Availability'],
  apply: (org, { change }) => settle(org, change.ID, { status: 'APR', state: 'A' }),
  reject: (org, { change }) => settle(org, change.ID, REFUSED),
};

const groupOf = (call: Call, { group }: Availability) =>
  approvalsOf(call.org)
    .of(AVAILABILITY_MODEL)
    .find(({ change }) => change.ID === group);

function recordRow(call: Call, record: Availability, groupName: Text) {
  const rejected = record.state === 'N';
  return {
    id: Number(record.id),
    nre: record.employee,
    nome: call.org.person(record.employee)?.fullName,
    available_type: record.rule,
    available_type_desc: inLanguage(call, ...RULES[record.rule].type),
    param_desc: inLanguage(call, ...RULES[record.rule].name),
    avail_grp_id: Number(record.group),
    group_desc: inLanguage(call, ...groupName),
    date_time_start: slashed(record.start),
    date_time_end: slashed(record.end),
    time_start: record.hourStart,
    time_end: record.hourEnd,
    reason: inLanguage(call, 'Apoio fora de horas', 'Support out of hours'),
    obs: record.notes,
    status: record.state,
    status_desc: inLanguage(call, ...AVAILABILITY_STATES[record.state]),
    rej_record: rejected ? 'Y' : 'N',
    rej_record_desc: rejected ? inLanguage(call, 'Sim', 'Yes') : inLanguage(call, 'Não', 'No'),
  };
}

function records(call: Call) {
  const [groupId, recordId] = [call.param('avaiGroupId'), call.param('recId')];
  const rows = timeOf(call.org)
    .availability.all.filter(({ id, group }) => (recordId ? id === recordId : group === groupId))
    .flatMap((record) => {
      const group = groupOf(call, record);
      return group && mayReadProcess(call, group) ? recordRow(call, record, group.change.name) : [];
    });
  return new Envelope(1, [rows]);
}

const rules = (call: Call) =>
  new Envelope(1, [
    KINDS.filter((kind) => kind === call.body['type']).map((kind) => ({
      id: RULES[kind].id,
      code: kind,
      description: inLanguage(call, ...RULES[kind].name),
    })),
  ]);

function addRecords(call: Call) {
  const text = (name: string) => String(call.body[name] ?? '');
  const [start, end] = ['dateStart', 'dateEnd'].map((name) => readDay(call, text(name)));
  const people = [call.body['colaboradores']].flat().map((code) => employeeOf(call, String(code)));
  const kind = KINDS.find((one) => RULES[one].id === text('availParamId'));
  const rule = requireFound(call, kind, 'uma regra', 'a rule');
  const hours = { hourStart: text('timeStart'), hourEnd: text('timeEnd') };
  const record = { start, end, ...hours, notes: text('obs'), rule, state: 'C' } as const;
  for (const { code } of people) timeOf(call.org).availability.add({ ...record, employee: code });
  return new Envelope(1, [
    inLanguage(call, 'Disponibilidade registada.', 'Availability recorded.'),
  ]);
}

function rejectRecords(call: Call) {
  const mine = approvalsOf(call.org).waitingFor(call.user);
  const found = [call.body['recordIds']].flat().map((id) => {
    const record = timeOf(call.org).availability.byId(String(id));
    const group = record && groupOf(call, record);
    if (group && mine.includes(group)) return record;
    throw refuse(call, 'O registo não aguarda a sua decisão.', 'The record does not wait for you.');
  });
  for (const record of found) Object.assign(record, REFUSED);
  return { text: inLanguage(call, 'Registo rejeitado.', 'Record rejected.') };
}

export const routes = [
  rest('GET', `${FAMILY}/getDispRecords`, records),
  rest('POST', `${FAMILY}/rejDispRecord`, rejectRecords),
  rest('POST', `${FAMILY}/paramAC`, rules),
  rest('POST', `${FAMILY}/setRecordDisp`, addRecords),
];

export const additions: Additions = () => ({ models: [AVAILABILITY_MODEL] });
