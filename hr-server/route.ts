import type { FastifyReply, FastifyRequest } from 'fastify';
import type { Person } from './data/people';
import type { Organisation, Session } from './organisation';

/** What is stored: codes, and dates as "1988-03-14". Their texts are added when a row is read. */
export type Row = Record<string, string>;

export type Text = [pt: string, en: string];

/** By code: the text in Portuguese and, where it differs, in English. */
export type LookUp = Record<string, [pt: string, en?: string]>;

export interface Upload {
  name: string;
  type: string;
  content: Buffer;
}

/** One request, as a handler sees it. */
export interface Call {
  org: Organisation;
  /** The organisation's `server` address, ending in "/". */
  address: string;
  /** "node" for a REST path on the server itself, and for procedures of a session opened there. */
  kind: 'oracle' | 'node';
  /** The path's language, else the user's. */
  lang: 'pt' | 'en';
  session: Session | undefined;
  /** Whom the session acts as. Reading it without a session answers "session lost". */
  readonly user: Person;
  /** A path segment, query value or form part; "" when absent. */
  param(name: string): string;
  /** Every value of a repeated parameter. */
  list(name: string): string[];
  files(name: string): Upload[];
  /** The rows of a form that repeats its names. Each begins at a part of this name. */
  rows(firstName: string): FormRow[];
  /** The JSON body; {} when there is none. */
  body: Record<string, unknown>;
  request: FastifyRequest;
  reply: FastifyReply;
}

export type FormRow = Pick<Call, 'param' | 'list' | 'files'>;

/** Gives the reply's first record, or an `Envelope`, or a `Raw`; or throws `refusal()`. */
export type Handler = (call: Call) => unknown;

export interface Route {
  /** The same for two routes that answer the same requests. */
  signature: string;
  method?: string;
  pattern: RegExp;
  isProcedure: boolean;
  /** Answers without a session too. */
  open: boolean;
  handler: Handler;
}

/** A whole reply, for where one record with status 1 is not enough. */
export class Envelope {
  constructor(
    readonly status: number,
    readonly list: unknown[],
    readonly id?: number | string,
  ) {}
}

/** A reply without envelope: a file, a plain document, or nothing after a redirect. */
export class Raw {
  constructor(
    readonly content?: unknown,
    readonly type?: string,
  ) {}
}

/** Status 0, so that the user gets to read the reason. Return it or throw it. */
export const refusal = (text: string) => new Envelope(0, [text]);

export const SESSION_LOST = new Envelope(0, ['Missing authentication'], 401);

/** `package.procedure`, whatever its case and verb. */
export function procedure(name: string, handler: Handler, { open = false } = {}): Route {
  const pattern = new RegExp(`^${name.replace('.', '\\.')}$`, 'i');
  return { signature: name.toLowerCase(), pattern, isProcedure: true, open, handler };
}

/** The procedures of one package, by name. */
export function procedures(pack: string, handlers: Record<string, Handler>): Route[] {
  return Object.entries(handlers).map(([name, handler]) => procedure(`${pack}.${name}`, handler));
}

/** A path such as `auth/:client/:source/login`, served below both `server` and `api`. */
export function rest(method: string, path: string, handler: Handler, { open = false } = {}): Route {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`);
  const signature = `${method} ${path.replace(/:\w+/g, ':')}`;
  return { signature, method, pattern, isProcedure: false, open, handler };
}

/** The text in the caller's language. */
export const inLanguage = (call: Pick<Call, 'lang'>, pt: string, en: string) =>
  call.lang === 'en' ? en : pt;

/** A refusal in the caller's language. */
export const refuse = (call: Pick<Call, 'lang'>, pt: string, en: string) =>
  refusal(inLanguage(call, pt, en));
