import { mayActFor, type Person } from './data/people';
import { perOrganisation, type Organisation } from './organisation';
import type { Call, Row, Text, Upload } from './route';

export type Outcome = 'APR' | 'REJ' | 'CAN';

/** One of the approvals that a request needs. Any one of its assignees decides. */
export interface Stage {
  name: Text;
  assignees(org: Organisation, employee: Person): Person[];
}

/** Who has no manager approves their own. */
export const MANAGER: Stage = {
  name: ['Aprovação da chefia', 'Manager’s approval'],
  assignees: (org, employee) => [org.person(employee.manager ?? '') ?? employee],
};

/** A kind of request, and what each ending does. An ending that throws leaves the request waiting. */
export interface Model<Change extends object = Row> {
  id: number;
  code: string;
  name: Text;
  /** The manager's approval alone, when absent. */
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
  /** What the process waited for after this step; nothing once it has ended. */
  next?: { name: Text; assignees: Person[] };
}

export type Attachment = Upload & { description: string };

/** One request on its way through approval. */
export interface Process<Change extends object = Row> {
  id: number;
  model: Model<Change>;
  employee: Person;
  /** The place, among its model's stages, of the one that it has reached. */
  stage: number;
  /** Who may decide at that stage. */
  assignees: Person[];
  /** "" while it waits. */
  status: Outcome | '';
  /** What is asked for. Its `ID` is the pending record's own, the activity's `itmKey`. */
  change: Change & { ID: string };
  documents: Attachment[];
  steps: Step[];
  /** Part of the sample data, and not amended since. */
  seeded: boolean;
  /** The assignee whose work it is; the others stand in for them. */
  owner?: Person;
  /** The workflow is still busy with it, and takes no decision. */
  queued?: boolean;
  /** What went wrong at its stage. It can be decided all the same. */
  error?: Text;
  /** A decision on it gets a good reply that says "not done". */
  locked?: boolean;
}

export interface Proposal<Change extends object = Row> {
  model: Model<Change>;
  employee: Person;
  change: Change;
  /** For sample data that is named elsewhere by its id. Below 10000. */
  id?: number;
  /** The pending record's id, where the area keeps that record itself. */
  key?: string;
  by?: Person;
  at?: Date;
  comments?: string;
  documents?: Attachment[];
}

export const stagesOf = (model: Model<object>): Stage[] => model.stages ?? [MANAGER];

/** The requests of one organisation, of every area. */
class Approvals {
  readonly processes: Process<object>[] = [];
  readonly #started = new Map<Model<object>, number>();

  constructor(readonly org: Organisation) {}

  /** The processes of these models, the ended ones too. */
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
    // The model gets to see the outcome and its comment.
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

  /** Each model counts for itself, so that no id depends on which other areas there are. */
  #nextId(model: Model<object>): number {
    const count = (this.#started.get(model) ?? 0) + 1;
    this.#started.set(model, count);
    return model.id * 10_000 + count;
  }
}

export const approvalsOf = perOrganisation((org) => new Approvals(org));

/** Whoever must decide on someone's request may read their records, also outside their own team. */
export function holdsRequestOf({ org, user }: Call, employeeNumber: string): boolean {
  return approvalsOf(org)
    .waitingFor(user)
    .some(({ employee }) => employee.code === employeeNumber);
}

/** Those in charge of its employee may, and whoever it was ever assigned to. */
export function mayReadProcess(call: Call, { employee, steps }: Process<object>): boolean {
  const wasAssigned = steps.some(({ next }) => next?.assignees.includes(call.user));
  return wasAssigned || mayActFor(call, employee.code);
}
