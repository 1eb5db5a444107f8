import { asText } from '@framework/values/texts';

/**
 * The action's request. The comment and its author are added only if the action's id is a number.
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
