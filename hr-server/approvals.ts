import { mayActFor, type Person } from './data/people';
import { perOrganisation, type Organisation } from './organisation';
import type { Call, Row, Text, Upload } from './route';

export type Outcome = 'APR' | 'REJ' | 'CAN';

/** One of the approvals that a request needs. Any one of its assignees decides. */
export interface Stage {
  name: Text;
  assignees(org: Organisation, employee: Person): Person[];
}

/** An employee without a manager approves their own requests. */
export const MANAGER: Stage = {
  name: ['Aprovação da chefia', 'Manager’s approval'],
  assignees: (org, employee) => [org.person(employee.manager ?? '') ?? employee],
};

/** A kind of request, and what each outcome does. If that throws, the request stays pending. */
export interface Model<Change extends object = Row> {
  id: number;
  code: string;
  name: Text;
  /** By default only the manager's approval. */
  stages?: Stage[];
  apply(org: Organisation, process: Process<Change>): void;
  reject?(org: Organisation, process: Process<Change>): void;
  cancel?(org: Organisation, process: Process<Change>): void;
}

/** One line of a process's history. */
export interface Step {
  action: 'submit' | 'amend' | Outcome;
  by: Person;
  at: Date;
  comments: string;
  /** The approval that the process waited for after this step. Undefined once it has ended. */
  next?: { name: Text; assignees: Person[] };
}

export type Attachment = Upload & { description: string };

/** One request on its way through approval. */
export interface Process<Change extends object = Row> {
  id: number;
  model: Model<Change>;
  employee: Person;
  /** The index of the current stage in the model's `stages`. */
  stage: number;
  /** Who may decide at the current stage. */
  assignees: Person[];
  /** "" while the request is pending. */
  status: Outcome | '';
  /**
   * The requested data, with the id of the pending record. The approver's client gets that id as
   * `itmKey`.
   */
  change: Change & { ID: string };
  documents: Attachment[];
  steps: Step[];
  /** Part of the sample data, and not amended since. */
  seeded: boolean;
  /** The person who should decide. The other assignees only stand in for them. */
  owner?: Person;
  /** The workflow is still processing the request, which can't be decided meanwhile. */
  queued?: boolean;
  /** What went wrong at the current stage. The request can still be decided. */
  error?: Text;
  /** A decision has no effect: the reply is successful, but its result says "not done". */
  decisionFails?: boolean;
}

export interface Proposal<Change extends object = Row> {
  model: Model<Change>;
  employee: Person;
  change: Change;
  /** A fixed id, for sample data to which other files refer. Must be below 10000. */
  id?: number;
  /** The pending record's id, if the area stores that record itself. */
  key?: string;
  by?: Person;
  at?: Date;
  comments?: string;
  documents?: Attachment[];
}

export const stagesOf = (model: Model<object>): Stage[] => model.stages ?? [MANAGER];

/** All requests of one organisation. */
class Approvals {
  readonly processes: Process<object>[] = [];
  readonly #started = new Map<Model<object>, number>();

  constructor(readonly org: Organisation) {}

  /** The processes of these models, including those that have ended. */
  of<Change extends object>(...models: Model<Change>[]): Process<Change>[] {
    return this.processes.filter((process): process is Process<Change> =>
      models.some((model) => model === process.model),
    );
  }

  pending<Change extends object>(...models: Model<Change>[]): Process<Change>[] {
    return this.of(...models).filter(({ status }) => !status);
  }

  waitingFor(person: Person): Process<object>[] {
    return this.processes.filter(({ status, assignees }) => !status && assignees.includes(person));
  }

  /** Starts a process, or amends `open`, which keeps its ids and goes back to the first stage. */
  propose<Change extends object>(proposal: Proposal<Change>, open?: Process<Change>) {
    const { model, employee, by = employee, at = new Date(), comments = '' } = proposal;
    const id = open?.id ?? proposal.id ?? this.#nextId(model);
    const content: Process<Change> = {
      id,
      model,
      employee,
      stage: 0,
      assignees: [],
      status: '',
      change: { ...proposal.change, ID: proposal.key ?? open?.change.ID ?? `9${id}` },
      documents: proposal.documents ?? [],
      steps: open?.steps ?? [],
      seeded: false,
    };
    const process: Process<Change> = open ? Object.assign(open, content) : content;
    if (!open) this.processes.push(process);
    this.#moveTo(0, process, { action: open ? 'amend' : 'submit', by, at, comments });
    return process;
  }

  /** An approval leads to the next stage, if there is one. All else ends the process. */
  decide(process: Process<object>, action: Outcome, by: Person, comments = '', at = new Date()) {
    const next = process.stage + 1;
    if (action === 'APR' && next < stagesOf(process.model).length) {
      this.#moveTo(next, process, { action, by, at, comments });
    } else {
      this.end(process, action, by, comments, at);
    }
  }

  /** Ends the process, whatever stages are left. */
  end(process: Process<object>, action: Outcome, by: Person, comments = '', at = new Date()) {
    const ending = ({ APR: 'apply', REJ: 'reject', CAN: 'cancel' } as const)[action];
    // Set the status first, because some models read it.
    process.status = action;
    process.steps.push({ action, by, at, comments });
    try {
      process.model[ending]?.(this.org, process);
    } catch (refusal) {
      process.status = '';
      process.steps.pop();
      throw refusal;
    }
  }

  #moveTo(stage: number, process: Process<object>, step: Step): void {
    const { name, assignees } = stagesOf(process.model)[stage];
    process.stage = stage;
    process.assignees = assignees(this.org, process.employee);
    process.steps.push({ ...step, next: { name, assignees: process.assignees } });
  }

  /** Each model has its own counter, so that ids don't depend on which other areas exist. */
  #nextId(model: Model<object>): number {
    const count = (this.#started.get(model) ?? 0) + 1;
    this.#started.set(model, count);
    return model.id * 10_000 + count;
  }
}

export const approvalsOf = perOrganisation((org) => new Approvals(org));

/** Whether the user can decide on a request of this employee, and so may read their records. */
export function holdsRequestOf({ org, user }: Call, employeeNumber: string): boolean {
  return approvalsOf(org)
    .waitingFor(user)
    .some(({ employee }) => employee.code === employeeNumber);
}

/** True for the employee, those in charge of them, and all who were ever assigned the process. */
export function mayReadProcess(call: Call, { employee, steps }: Process<object>): boolean {
  const wasAssigned = steps.some(({ next }) => next?.assignees.includes(call.user));
  return wasAssigned || mayActFor(call, employee.code);
}
