import { expect } from '@playwright/test';
import { approvalsOf, type Outcome } from '../../hr-server/approvals';
import type { HrServer } from '../../hr-server/server';

/**
 * Approves, through all stages, what the employee has asked for since the server started.
 * With a `model`, approves all their pending requests of that kind, also those in the sample data.
 */
export const approve = (hr: HrServer, login = 'beatriz', model?: string) =>
  decide(hr, 'APR', login, model);

export const reject = (hr: HrServer, login = 'beatriz', model?: string) =>
  decide(hr, 'REJ', login, model);

/** How many requests wait for this person's decision, including those in the sample data. */
export const waitingFor = (hr: HrServer, login: string) =>
  approvalsOf(hr.acme).waitingFor(hr.acme.person(login)!).length;

async function decide(hr: HrServer, outcome: Outcome, login: string, code?: string) {
  const approvals = approvalsOf(hr.acme);
  const meant = () =>
    approvals.processes
      .filter(({ status, employee }) => !status && employee.login === login)
      .filter(({ model, seeded }) => (code ? model.code === code : !seeded));

  // The request may still be on its way to the server.
  await expect.poll(() => meant().length, `pending requests of ${login}`).not.toBe(0);
  for (const process of meant()) {
    while (!process.status) approvals.decide(process, outcome, process.assignees[0]);
  }
}
