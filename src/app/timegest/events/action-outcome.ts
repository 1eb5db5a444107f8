import type { ServerRow } from '@core/http/read-reply';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';

/** How a server's action ended, by its reply's record. A text alone says yes, but it may be a reason. */
export function outcomeOf(record: ServerRow): { isDone: boolean; text: string } {
  const text = asText(record['text']);
  const result = asText(fieldOf(record['data'], 'result'));
  const isRefused = (result !== '' && result !== '1') || parseInt(asText(record['status'])) <= 0;
  return { isDone: !isRefused && !!(text || result), text };
}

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
