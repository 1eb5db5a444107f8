import { asRows } from '@core/http/read-reply';
import { sameEmployee } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { WorkflowHistoryEntry, WorkflowUser } from '@shell/workflow/workflow-records';

/** The fields in which a request's record may have the employee's number and name. */
const NAMED = [
  ['Nre', 'Nome'],
  ['CAD_NRE', 'NOME'],
  ['CAD_NRE', 'NOME_REDZ'],
];

/**
 * The employee whom a request is about. Their name comes from a step that they made themselves, or
 * from the request's record, since somebody else may have made the request for them.
 */
export function requesterOf(
  number: string,
  steps: readonly WorkflowHistoryEntry[],
  record?: unknown,
): WorkflowUser {
  const own = steps.find(({ InsUsrKey }) => sameEmployee(InsUsrKey, number));
  const [row] = asRows<object>(record) ?? [];
  const names = NAMED.filter(([key]) => sameEmployee(fieldOf(row, key), number)).map(([, name]) =>
    asText(fieldOf(row, name)),
  );
  return {
    photoUrl: own?.photoUrl,
    UserName: own?.InsUsrName || names.find(Boolean) || '',
    UserKey: number,
  };
}
