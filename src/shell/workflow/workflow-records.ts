/** A kind of request of which some wait for the user. */
export interface WorkflowModel {
  id: number;
  name: string;
  nrActivities?: number;
  user_id?: number | string;
}

/** One step of a model. */
export interface WorkflowActivityType {
  id: number;
  id_model: number;
  name: string;
  count: number;
  /** Whom the pending work belongs to. */
  user_id?: number | string;
}

export interface WorkflowAction {
  id: number;
  label: string;
}

/** One request that waits at one step. */
export interface WorkflowActivity {
  id: number;
  /** The process, for its history and documents. */
  id_ins_model: number;
  /** The key of the pending record. */
  itmKey: number | string;
  code_model: string;
  status?: string;
  actions: WorkflowAction[];
  /** "Y": it sits in a shared queue, and no action is offered. */
  has_activity_queue?: string;
  photoUrl?: string;
  actError?: string;
  /** The requester's employee number. */
  user_key: string;
  /** Their name, once a screen has read it. */
  user_name?: string;
  /** The approver's mark. */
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
  /** The process; `getDetalhes` adds it. */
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

/** An action was taken when `data.result` is "1". After a failed call this is a text instead. */
export interface WorkflowActionReply {
  data?: { result?: string | number };
}

// For hosts: nothing here calls these.

/** Approved, cancelled, rejected. Any other status is an open one. */
export type WorkflowStatus = 'APR' | 'CAN' | 'REJ';
