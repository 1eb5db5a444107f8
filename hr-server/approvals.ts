import { readFileSync } from 'node:fs';
import { MODELS, type Model } from './areas/record/approval-models';
import { sampleRecord, type EmployeeRecord, type Row } from './areas/record/employee-records';
import type { Person } from './data/people';
import { perOrganisation, type Organisation } from './organisation';
import type { Upload } from './route';

export type Outcome = 'APR' | 'REJ' | 'CAN';

export interface Step {
  action: 'submit' | 'amend' | Outcome;
  by: Person;
  at: Date;
  comments: string;
}

export type Attachment = Upload & { description: string };

/** One request on its way through approval. */
export interface Process {
  id: number;
  model: Model;
  employee: Person;
  approver: Person;
  /** "" while it waits. */
  status: Outcome | '';
  /** The record as proposed. Its `ID` is the pending record's own. */
  change: Row;
  documents: Attachment[];
  steps: Step[];
}

export interface Proposal {
  model: Model;
  employee: Person;
  change: Row;
  by?: Person;
  at?: Date;
  comments?: string;
  documents?: Attachment[];
}

/** The employees' records, and the requests to change them. */
class Approvals {
  readonly processes: Process[] = [];
  readonly #records = new Map<Person, EmployeeRecord>();

  constructor(readonly org: Organisation) {}

  recordOf(employee: Person): EmployeeRecord {
    const record = this.#records.get(employee) ?? sampleRecord(employee);
    this.#records.set(employee, record);
    return record;
  }

  pending(): Process[] {
    return this.processes.filter(({ status }) => !status);
  }

  /** Starts a process, or amends `open`, which keeps its ids. */
  propose(proposal: Proposal, open?: Process): Process {
    const { model, employee, by = employee, at = new Date(), comments = '' } = proposal;
    const count = this.processes.length;
    const content = {
      model,
      change: { ...proposal.change, ID: open?.change['ID'] ?? String(900 + count) },
      documents: proposal.documents ?? [],
    };
    const step: Step = { action: open ? 'amend' : 'submit', by, at, comments };
    if (open) return Object.assign(open, content, { steps: [...open.steps, step] });

    // Who has no manager approves their own.
    const approver = this.org.person(employee.manager ?? '') ?? employee;
    this.processes.push({
      id: 501 + count,
      employee,
      approver,
      status: '',
      steps: [step],
      ...content,
    });
    return this.processes[count];
  }

  end(process: Process, outcome: Outcome, by: Person, comments = '', at = new Date()): void {
    process.status = outcome;
    process.steps.push({ action: outcome, by, at, comments });
    if (outcome === 'APR')
      process.model.apply(this.recordOf(process.employee), { ...process.change });
  }
}

const SAMPLE_SCAN = {
  type: 'image/png',
  content: readFileSync(new URL('data/sample-scan.png', import.meta.url)),
};

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000);

/** Three requests wait for the manager, and one of Beatriz's is long done. */
export const approvalsOf = perOrganisation((org) => {
  const approvals = new Approvals(org);
  const [beatriz, rui, emma] = ['beatriz', 'rui', 'emma'].map((login) => org.person(login)!);
  const scan = (name: string, description: string) => [{ ...SAMPLE_SCAN, name, description }];

  const moving = {
    model: MODELS.addresses,
    employee: rui,
    change: { ...approvals.recordOf(rui).addresses, MORADA_1: 'Rua do Moinho, 45, 1.º Dto.' },
  };
  const process = approvals.propose({ ...moving, at: hoursAgo(75) });
  const documents = scan('fatura-agua.png', 'Comprovativo de morada');
  const comments = 'Junto o comprovativo que faltava.';
  approvals.propose({ ...moving, at: hoursAgo(50), comments, documents }, process);

  approvals.propose({
    model: MODELS.identification,
    employee: emma,
    change: { ...approvals.recordOf(emma).identification, HAB_LIT_CD_HAB_LIT: '7' },
    at: hoursAgo(27),
    documents: scan('diploma.png', 'Diploma'),
  });
  approvals.propose({
    model: MODELS.school,
    employee: rui,
    change: { NRE: rui.code, INITIAL_ID: '', ESTAB_ENSINO_ID: '42', DT_INI: '2025-09-15' },
    at: hoursAgo(3),
  });

  const done = approvals.propose({
    model: MODELS.identification,
    employee: beatriz,
    change: approvals.recordOf(beatriz).identification,
    at: hoursAgo(2000),
    documents: scan('certidao.png', 'Certidão de casamento'),
  });
  approvals.end(done, 'APR', done.approver, 'Conferido com a certidão.', hoursAgo(1980));
  return approvals;
});
