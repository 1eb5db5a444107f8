import { asRows } from '@core/http/read-reply';
import { sameEmployee } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { WorkflowHistoryEntry, WorkflowUser } from '@shell/workflow/workflow-records';

/** Where the records that name their employee have the number and the name. */
const NAMED = [
  ['Nre', 'Nome'],
  ['CAD_NRE', 'NOME'],
  ['CAD_NRE', 'NOME_REDZ'],
];

/**
 * Whose request it is. Their name is known from a step of their own, or from the request's record:
 * somebody else may have asked for them.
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
