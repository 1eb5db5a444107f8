import { isRecord } from '../is-record';

/** A warning may carry the signed-in user's record, whose session must not be shown or reported. */
const SESSION_FIELDS = ['jwt', 'userSession'];

/** A server's message as text: one line per item, and per value of a record. */
export function flattenMessage(message: unknown): string {
  if (Array.isArray(message)) return message.map(flattenMessage).join('\n');
  if (message instanceof Error) return message.message;
  if (!isRecord(message)) return String(message ?? '');
  const fields = Object.keys(message).filter((field) => !SESSION_FIELDS.includes(field));
  return fields.map((field) => message[field]).join('\n');
}
