import { added } from '../../additions';
import {
  approvalsOf,
  mayReadProcess,
  stagesOf,
  type Outcome,
  type Process as ProcessOf,
  type Step,
} from '../../approvals';
import { mayActFor, photoUrl } from '../../data/people';
import {
  inLanguage,
  procedures,
  Raw,
  refuse,
  rest,
  type Call,
  type Handler,
  type Text,
} from '../../route';

type Process = ProcessOf<object>;

const ACTIONS: { id: number; outcome: Outcome }[] = [
  { id: 7, outcome: 'APR' },
  { id: 9, outcome: 'REJ' },
];

const WITHDRAW = 8;

const ACTION_NAMES: Record<Step['action'], Text> = {
  submit: ['Submeter', 'Submit'],
  amend: ['Alterar', 'Amend'],
  APR: ['Aprovar', 'Approve'],
  REJ: ['Rejeitar', 'Reject'],
  CAN: ['Cancelar', 'Cancel'],
};

const FINISHED: Text = ['Processo concluído', 'Process finished'];

// Each stage of a model is an activity type. Each stage that a process reaches is an activity.
const typeId = ({ model, stage }: Process) => model.id * 10 + stage;
const activityId = ({ id, stage }: Process) => id * 10 + stage;

/** The login id of the person for whom the caller stands in, or "" for their own work. */
const ownerId = (call: Call, { owner }: Process) =>
  owner && owner !== call.user ? String(owner.id) : '';

function typeName(call: Call, process: Process): string {
  const name = inLanguage(call, ...stagesOf(process.model)[process.stage].name);
  return ownerId(call, process) ? `${name} (${process.owner?.name})` : name;
}

/** Local time without a zone, as the database writes it. */
const stamp = (at: Date) => at.toLocaleString('sv').replace(' ', 'T');

/** Refuses a call that doesn't contain the user's own login id. */
function signedInUser(call: Call) {
  const named = call.param('pn_login_id') || call.param('pv_login_id');
  if (named === String(call.user.id)) return call.user;
  throw refuse(
    call,
    'Não tem acesso a estas atividades.',
    'You have no access to these activities.',
  );
}

function waitingFor(call: Call, user = signedInUser(call)): Process[] {
  return approvalsOf(call.org).waitingFor(user);
}

function ownProcesses(call: Call): Process[] {
  const user = signedInUser(call);
  return approvalsOf(call.org).processes.filter(({ employee }) => employee === user);
}

function ofNamedModel(call: Call, processes: Process[]): Process[] {
  const id = Number(call.param('pn_wfm_model_id') || call.param('pv_wfm_model_id'));
  return processes.filter(({ model }) => model.id === id);
}

function modelsOf(call: Call, processes: Process[]) {
  return added(call.org, 'models')
    .flat()
    .map((model) => ({
      id: model.id,
      name: inLanguage(call, ...model.name),
      nrActivities: processes.filter((process) => process.model === model).length,
    }))
    .filter(({ nrActivities }) => nrActivities);
}

function activity(call: Call, process: Process) {
  const { id, model, employee, assignees, status, change, steps } = process;
  const offered = !status && assignees.includes(call.user) ? ACTIONS : [];
  return {
    id: activityId(process),
    id_ins_model: id,
    itmKey: change['ID'],
    code_model: model.code,
    status,
    actions: offered.map(({ id, outcome }) => ({
      id,
      label: inLanguage(call, ...ACTION_NAMES[outcome]),
    })),
    has_activity_queue: process.queued ? 'Y' : 'N',
    photoUrl: photoUrl(employee),
    actError: process.error ? inLanguage(call, ...process.error) : '',
    user_key: employee.code,
    date: stamp(steps[0].at),
  };
}

const activities = (call: Call, processes: Process[]) => ({
  ins_activities: ofNamedModel(call, processes).map((process) => activity(call, process)),
});

/** The process that the call is about. Refuses if the caller may not see it. */
function namedProcess(call: Call): Process | undefined {
  const id = Number(call.param('pv_ins_mdl_id'));
  const process = approvalsOf(call.org).processes.find((process) => process.id === id);
  if (!process || mayReadProcess(call, process)) return process;
  throw refuse(call, 'Não tem acesso a este processo.', 'You have no access to this process.');
}

function history(call: Call, { model, employee, steps }: Process) {
  return steps.map(({ action, by, at, comments, next }, index) => {
    return {
      InsDate: stamp(at),
      Order: index + 1,
      Activity: inLanguage(call, ...(next?.name ?? FINISHED)),
      ModelName: inLanguage(call, ...model.name),
      Description: `${employee.code} - ${employee.fullName}`,
      InsComments: comments,
      LastAction: inLanguage(call, ...ACTION_NAMES[action]),
      photoUrl: photoUrl(by),
      InsUsrName: by.name,
      InsUsrKey: by.code,
      Assigns: (next?.assignees ?? []).map((person) => ({
        photoUrl: photoUrl(person),
        UserName: person.name,
        UserKey: person.code,
      })),
    };
  });
}

/** The call by which the employee, or someone in charge of them, withdraws a request. */
export const withdrawalOf = (process: Process) =>
  `wfui_service_json.set_wfm_actions?parr_id_actions=${WITHDRAW}&parr_id_ins_act=${activityId(process)}`;

function withdraw(call: Call) {
  const user = signedInUser(call);
  const process = approvalsOf(call.org)
    .processes.filter(({ status, model }) => !status && model.cancel)
    .find((process) => activityId(process) === Number(call.param('parr_id_ins_act')));
  if (!process || !mayActFor(call, process.employee.code)) {
    throw refuse(call, 'O pedido já não pode ser anulado.', 'It can no longer be withdrawn.');
  }
  approvalsOf(call.org).end(process, 'CAN', user, call.param('pv_ins_comments'));
  return { data: { result: '1' } };
}

/**
 * Withdraws one request, or decides on one or more. Decides on none if any of them doesn't wait for
 * the user.
 */
function takeActions(call: Call) {
  if (call.list('parr_id_actions').join() === String(WITHDRAW)) return withdraw(call);
  const waiting = new Map(waitingFor(call).map((process) => [activityId(process), process]));
  const actionIds = call.list('parr_id_actions').map(Number);
  const decisions = call.list('parr_id_ins_act').map((id, index) => {
    const process = waiting.get(Number(id));
    const action = ACTIONS.find((action) => action.id === actionIds[index]);
    if (process && !process.queued && action && waiting.delete(Number(id)))
      return { process, ...action };
    throw refuse(
      call,
      'Esta atividade já não está pendente.',
      'This activity is no longer pending.',
    );
  });
  if (decisions.some(({ process }) => process.decisionFails)) return { data: { result: '0' } };
  for (const { process, outcome } of decisions) {
    approvalsOf(call.org).decide(process, outcome, call.user, call.param('pv_ins_comments'));
  }
  return { data: { result: decisions.length ? '1' : '0' } };
}

function download(call: Call) {
  const document = namedProcess(call)?.documents[Number(call.param('index'))];
  if (document) return new Raw(document.content, document.type);
  throw refuse(call, 'O documento já não existe.', 'The document no longer exists.');
}

const handlers: Record<string, Handler> = {
  get_wfui_info: (call) => ({ ActPend: waitingFor(call, call.user).length }),

  get_wfm_models_pen_user: (call) => ({ models: modelsOf(call, waitingFor(call)) }),

  get_wfm_activities_pen_user(call) {
    const waiting = ofNamedModel(call, waitingFor(call));
    const keyOf = (process: Process) => `${typeId(process)}:${ownerId(call, process)}`;
    const types = [...new Map(waiting.map((process) => [keyOf(process), process])).values()];
    return {
      activities: types
        .map((process) => ({
          id: typeId(process),
          id_model: process.model.id,
          name: typeName(call, process),
          count: waiting.filter((other) => keyOf(other) === keyOf(process)).length,
          user_id: ownerId(call, process),
        }))
        .sort((a, b) => Number(a.user_id) - Number(b.user_id) || a.id - b.id),
    };
  },

  get_wfm_ins_activ_pen_user: (call) =>
    activities(
      call,
      waitingFor(call)
        .filter((process) => typeId(process) === Number(call.param('pv_wfm_act_id')))
        .filter((process) => ownerId(call, process) === call.param('pv_id')),
    ),

  get_own_wfm_current_processes: (call) =>
    activities(
      call,
      ownProcesses(call).filter(({ status }) => !status),
    ),

  get_own_wfm_finished_processes: (call) =>
    activities(
      call,
      ownProcesses(call).filter(({ status }) => status && status === call.param('pv_wfm_status')),
    ),

  get_all_wfm_models(call) {
    const finished = call.param('pv_what') === 'F';
    const processes = ownProcesses(call).filter(({ status }) => !!status === finished);
    return { models: modelsOf(call, processes) };
  },

  get_wfm_proc_historic(call) {
    const process = namedProcess(call);
    return { Historic: process ? history(call, process) : [] };
  },

  get_wfm_proc_documents(call) {
    const { id, documents = [] } = namedProcess(call) ?? {};
    return {
      documents: documents.map(({ name, type, description }, index) => ({
        fileName: name,
        link: `docs/${id}/${index}`,
        extension: type,
        description,
      })),
    };
  },

  // None of the sample models has attributes of its own.
  get_wfm_mdl_attrs_view: () => ({ view: {} }),

  set_wfm_actions: takeActions,
};

export const routes = [
  ...procedures('wfui_service_json', handlers),
  rest('GET', 'docs/:pv_ins_mdl_id/:index', download),
];
