import { isRecord } from '../is-record';

/** A server's message as text: one line per item, and per value of a record. */
export function flattenMessage(message: unknown): string {
  if (Array.isArray(message)) return message.map(flattenMessage).join('\n');
  if (message instanceof Error) return message.message;
  return isRecord(message) ? Object.values(message).join('\n') : String(message ?? '');
}
