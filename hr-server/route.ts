import type { FastifyReply, FastifyRequest } from 'fastify';
import type { Person } from './data/people';
import type { Organisation, Session } from './organisation';

/** A stored row: codes, and dates as "1988-03-14". The codes' texts are added when it's read. */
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
  /**
   * The kind of HR server that the client expects. For a REST call, the path decides: "oracle" if
   * it begins with "api/". For a procedure, the call that opened the session does.
   */
  kind: 'oracle' | 'node';
  /** The language in the path or in `pv_lang`, else the user's. */
  lang: 'pt' | 'en';
  session: Session | undefined;
  /** The person whom the session acts as. Without a session, reading it throws `SESSION_LOST`. */
  readonly user: Person;
  /** A path segment, query value or form part; "" when absent. */
  param(name: string): string;
  /** Every value of a repeated parameter. */
  list(name: string): string[];
  files(name: string): Upload[];
  /** The rows of a form that repeats its fields. Each row begins with the field `firstName`. */
  rows(firstName: string): FormRow[];
  /** The JSON body; {} when there is none. */
  body: Record<string, unknown>;
  request: FastifyRequest;
  reply: FastifyReply;
}

export type FormRow = Pick<Call, 'param' | 'list' | 'files'>;

/** Returns the reply's first record, an `Envelope` or a `Raw`, or throws a `refusal()`. */
export type Handler = (call: Call) => unknown;

export interface Route {
  /** Two routes with the same signature would reply to the same requests. */
  signature: string;
  method?: string;
  pattern: RegExp;
  isProcedure: boolean;
  /** Whether it also replies without a session. */
  open: boolean;
  handler: Handler;
}

/** A whole reply, for handlers that don't just send one record with status 1. */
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

/** A reply with status 0, whose text the client shows to the user. Return it or throw it. */
export const refusal = (text: string) => new Envelope(0, [text]);

export const SESSION_LOST = new Envelope(0, ['Missing authentication'], 401);

/** Replies to "package.procedure", in upper or lower case, whatever the HTTP method. */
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

export const inLanguage = (call: Pick<Call, 'lang'>, pt: string, en: string) =>
  call.lang === 'en' ? en : pt;

/** A refusal in the caller's language. */
export const refuse = (call: Pick<Call, 'lang'>, pt: string, en: string) =>
  refusal(inLanguage(call, pt, en));
