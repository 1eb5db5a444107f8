import { asText } from '@framework/values/texts';

/** Only an action whose id is a number takes the comment, and who wrote it. */
export function requestOf(
  { id, action }: { id: string; action: string },
  comment: string,
  userId: unknown,
): string {
  if (!id.trim() || Number.isNaN(Number(id))) return action;
  const [text, user] = [comment, asText(userId)].map(encodeURIComponent);
  return `${action}${action.includes('?') ? '&' : '?'}pv_ins_comments=${text}&pn_login_id=${user}`;
}
