import { asText } from '@framework/values/texts';

/**
 * Builds the request that runs an action. Only actions with a number as id, such as "12", take a
 * comment and its author. Those with a name, such as "HOL_SALE", don't.
 */
export function requestOf(
  { id, action }: { id: string; action: string },
  comment: string,
  userId: unknown,
): string {
  if (!id.trim() || Number.isNaN(Number(id))) return action;
  const [text, user] = [comment, asText(userId)].map(encodeURIComponent);
  return `${action}${action.includes('?') ? '&' : '?'}pv_ins_comments=${text}&pn_login_id=${user}`;
}
