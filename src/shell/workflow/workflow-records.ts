/** A kind of request, such as holidays. */
export interface WorkflowModel {
  id: number;
  name: string;
  nrActivities?: number;
  user_id?: number | string;
}

/** One step in the approval of a kind of request (a "model"). */
export interface WorkflowActivityType {
  id: number;
  id_model: number;
  name: string;
  count: number;
  /** The approver of these requests, if that isn't the signed-in user. */
  user_id?: number | string;
}

export interface WorkflowAction {
  id: number;
  label: string;
}

/** A request's pending approval step. */
export interface WorkflowActivity {
  id: number;
  /** The id of the approval process, which has the history and the documents. */
  id_ins_model: number;
  /** The key of the pending record. */
  itmKey: number | string;
  code_model: string;
  status?: string;
  actions: WorkflowAction[];
  /** "Y" while the server still processes the request: nobody can decide on it yet. */
  has_activity_queue?: string;
  photoUrl?: string;
  actError?: string;
  /** The requester's employee number. */
  user_key: string;
  /** The requester's name, once a screen has read it. */
  user_name?: string;
  /** Whether the approver has marked the request, to decide on several at once. */
  selected?: boolean;
}

export interface WorkflowUser {
  photoUrl?: string;
  UserName: string;
  UserKey: string;
}

export interface WorkflowHistoryEntry {
  InsDate: string;
  /** Higher is later. */
  Order: number;
  Activity: string;
  ModelName?: string;
  Description?: string;
  InsComments?: string;
  LastAction?: string;
  photoUrl?: string;
  InsUsrName?: string;
  InsUsrKey?: string;
  Assigns?: WorkflowUser[];
  /** The process's id. Only `getDetalhes` sets it. */
  insModel?: string;
}

/** An activity's `id_ins_model`, ":" and its `itmKey`. */
export type WorkflowDetailKey = string;

/** One of the user's own processes. */
export interface WorkflowProcess {
  date: string;
  [field: string]: unknown;
}

export interface FinishedProcess extends WorkflowProcess {
  status: string;
  /** `date` to the minute, as a text that sorts. */
  orderid: string;
}

/**
 * `data.result` is "1" if the action was taken. After a failed call, the reply is a text instead.
 */
export interface WorkflowActionReply {
  data?: { result?: string | number };
}

// Public API: organisations' own screens use these.

/** Approved, cancelled, rejected. Any other status is an open one. */
export type WorkflowStatus = 'APR' | 'CAN' | 'REJ';
