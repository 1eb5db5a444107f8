import { inject } from '@angular/core';
import { ownTexts } from '../config/own-texts';
import { isRecord } from '../is-record';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
import { UNCONFIRMED_TEXTS, type ApiResponse } from './api-response';
import { flattenMessage } from './flatten-message';
import { replyTo, type ServerRequest } from './read-reply';

/** How a write ended. It has succeeded only if `status` is above 0. */
export interface SaveResult {
  status: number;
  id?: number | string;
  text: string;
  /** With status 0: the reply says neither that the write succeeded nor that it was refused. */
  unconfirmed?: true;
}

/**
 * Reads the reply to a write. `statusOf` says whose status counts for this procedure: that of the
 * `'result'`, which is the first item of the list, or that of the `'envelope'`. Never rejects.
 */
export async function readSave(
  request: ServerRequest,
  statusOf: 'result' | 'envelope',
): Promise<SaveResult> {
  const reply = await replyTo(request);
  if (statusOf === 'envelope') return toSaveResult(reply);
  const [first] = reply.message;
  const own = isRecord(first) ? toSaveResult(first) : undefined;
  if (reply.status <= 0) {
    // If the envelope is a refusal, a successful result in it doesn't count.
    if (own && !own.unconfirmed && own.status <= 0) return own;
    return { status: reply.status, text: own?.text || flattenMessage(reply.message) };
  }
  return own ?? unconfirmed(reply.withoutEnvelope ? '' : flattenMessage(first));
}

/** Reads whatever a save operation gave: a reply, a server's result, a bare text or nothing. */
export function toSaveResult(answer: unknown): SaveResult {
  if (typeof answer === 'string' && answer) return { status: 0, text: answer };
  if (!isRecord(answer) || (answer as Partial<ApiResponse>).withoutEnvelope) return unconfirmed('');
  const text = flattenMessage(textIn(answer));
  const status = parseInt(String(answer['status']), 10);
  if (Number.isNaN(status) || answer['unconfirmed']) return unconfirmed(text);
  return { status, id: answer['id'] as SaveResult['id'], text };
}

/** Whether what a save operation threw is a mistake in the code, not a message for the user. */
export const isMistake = (failure: unknown): boolean =>
  [TypeError, RangeError, ReferenceError].some((type) => failure instanceof type);

/** Reads what a save operation threw: a reply, an error, a list of messages, a result or a text. */
export function toFailedSave(failure: unknown): SaveResult {
  // The server may have saved before the mistake in the code.
  if (isMistake(failure)) return unconfirmed('');
  if (isRecord(failure) && failure['unconfirmed']) return toSaveResult(failure);
  const [first] = [(isRecord(failure) && textIn(failure)) || failure].flat();
  return { status: -1, text: flattenMessage((isRecord(first) && textIn(first)) || first) };
}

/** Returns a function that shows a result in the message bar. Needs an injection context. */
export function injectTellSave(): (result: SaveResult) => void {
  const bar = inject(MessageBar);
  const wording = injectSaveText();
  return (result) => {
    const message = wording(result);
    if (message) bar.show({ message, status: result.status }, LONG_MESSAGE_MS);
  };
}

/** Returns a function that turns a result into a text for the user. Needs an injection context. */
export function injectSaveText(): (result: SaveResult) => string {
  const notConfirmed = ownTexts(UNCONFIRMED_TEXTS);
  return ({ unconfirmed, text }) => (unconfirmed ? `${notConfirmed()}\n${text}`.trim() : text);
}

function textIn({ message, mensagem, text, texto }: Record<string, unknown>): unknown {
  return message || mensagem || text || texto;
}

function unconfirmed(text: string): SaveResult {
  return { status: 0, text, unconfirmed: true };
}
