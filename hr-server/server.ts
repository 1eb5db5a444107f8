import cookie from '@fastify/cookie';
import cors from '@fastify/cors';
import multipart from '@fastify/multipart';
import Fastify, { type FastifyReply, type FastifyRequest } from 'fastify';
import { rowsOf, type FormPart } from './form-rows';
import { setTimeout as sleep } from 'node:timers/promises';
import { inspect } from 'node:util';
import { addInitialData, loadAreas } from './additions';
import { approvalsOf } from './approvals';
import { sampleOrganisations, type Organisation } from './organisation';
import { Envelope, Raw, SESSION_LOST, type Call, type Route, type Upload } from './route';
import { keepSessions } from './sessions';

/** How a test disturbs the calls to a path. With only a `delay`, the real reply comes late. */
export interface Disturbance {
  /** Milliseconds, or a promise to wait for. */
  delay?: number | Promise<unknown>;
  /** Reply with this envelope status and `text`. */
  status?: number;
  text?: string;
  /** Reply with this HTTP error. */
  http?: number;
  /** Reply with this body, as it is. */
  body?: unknown;
  /** Cut the connection before the request takes effect. A browser may send it anew by itself. */
  drop?: boolean;
  /** Let the request take effect, but cut the connection in the middle of the reply. */
  lose?: boolean;
  method?: string;
  /** How many requests are disturbed; all by default. */
  times?: number;
}

/** What a gateway sends, with HTTP 200, if it can't reach the server behind it. */
export const GATEWAY_ERROR: Disturbance = { body: { error: 'Bad gateway' } };

export interface LoggedCall {
  org: string;
  method: string;
  /** Relative to the organisation's address, without the query. */
  path: string;
  /** Query values and form parts, in the order they came. */
  params: URLSearchParams;
  files: (Upload & { field: string })[];
  /** The form's texts and files as one sequence. */
  parts: FormPart[];
  body: unknown;
  authorization?: string;
}

export type HrServer = Awaited<ReturnType<typeof startHrServer>>;

interface Options {
  port?: number;
  /** Milliseconds added to every reply. */
  latency?: number;
  /** A server that ran before. People who are signed in to it stay signed in. */
  former?: HrServer;
  /** Called for each error report, and for each call without a route. */
  log?: (line: string) => void;
}

/** A server with its own copy of the sample data, on a free port unless one is given. */
export async function startHrServer({ port = 0, latency = 0, former, log }: Options = {}) {
  const routes = await loadAreas();
  const orgs = sampleOrganisations();
  for (const org of Object.values(orgs)) {
    addInitialData(org);
    for (const process of approvalsOf(org).processes) process.seeded = true;
    if (former) keepSessions(org, former[org.code as keyof typeof orgs].sessions);
  }
  const calls: LoggedCall[] = [];
  const disturbances = new Set<Disturbance & { part: string }>();

  const app = Fastify({ forceCloseConnections: true });
  await app.register(cors, {
    origin: true,
    credentials: true,
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['Authorization', 'Content-Type'],
    maxAge: 7200,
  });
  await app.register(cookie);
  await app.register(multipart, { limits: { fileSize: 20 * 1024 * 1024 } });

  function takeDisturbance(call: LoggedCall): Disturbance {
    for (const rule of disturbances) {
      if (!matches(call, rule.part) || (rule.method ?? call.method) !== call.method) continue;
      if (rule.times !== undefined && --rule.times <= 0) disturbances.delete(rule);
      return rule;
    }
    return {};
  }

  app.route({
    method: ['GET', 'POST', 'PUT', 'DELETE'],
    url: '/*',
    async handler(request, reply) {
      const org = request.url.startsWith(`/${orgs.beta.folder}`) ? orgs.beta : orgs.acme;
      const logged = await readRequest(request, org);
      calls.push(logged);

      const { delay = 0, status, text, http, body, drop, lose } = takeDisturbance(logged);
      await (typeof delay === 'number' ? sleep(latency + delay) : delay);
      if (drop) return reply.hijack().raw.destroy();
      if (http) return reply.code(http).send('Disturbed');
      if (body !== undefined) return body;

      const path = logged.path.replace(/^api\//, '');
      const route = routes.find(
        (r) => (r.method ?? request.method) === request.method && r.pattern.test(path),
      );
      const segments = route?.pattern.exec(path)?.groups ?? {};
      if (!route || (segments['client'] ?? org.code).toLowerCase() !== org.code) {
        log?.(`Unknown call: ${request.method} ${request.url.split('?')[0]}`);
        return reply.code(404).send('Not found');
      }

      if (/^errors\/.*\/value$/.test(path)) log?.(`Error report: ${inspect(request.body)}`);

      const call = toCall(request, reply, org, logged, route, segments);
      const result =
        status === undefined
          ? await answer(route, call)
          : new Envelope(status, [text ?? 'Pedido recusado.']);
      if (lose) {
        const { raw } = reply.hijack();
        raw.writeHead(200, { 'Content-Length': 2 });
        return raw.write('{', () => raw.destroy());
      }
      if (result instanceof Raw) {
        return result.type
          ? reply.type(result.type).send(result.content)
          : (result.content ?? reply);
      }
      return route.isProcedure && call.kind === 'oracle'
        ? { status: String(result.status), id: result.id, mensagem: result.list }
        : { status: result.status, id: result.id, message: result.list };
    },
  });

  const url = `${await app.listen({ host: '127.0.0.1', port })}/`;
  return {
    /** The address of `acme`. That of `beta` is the same with "beta/" at the end. */
    url,
    ...orgs,
    calls,
    /** The calls so far whose path contains `part`, in upper or lower case. */
    callsTo: (part: string) => calls.filter((call) => matches(call, part)),
    /** Disturbs the calls whose path contains `part`, until the returned function is called. */
    disturb(part: string, how: Disturbance): () => void {
      const rule = { ...how, part };
      disturbances.add(rule);
      return () => disturbances.delete(rule);
    },
    close: () => app.close(),
  };
}

function matches(call: LoggedCall, part: string): boolean {
  return call.path.toLowerCase().includes(part.toLowerCase());
}

async function readRequest(request: FastifyRequest, org: Organisation): Promise<LoggedCall> {
  const { pathname, searchParams: params } = new URL(request.url, 'http://127.0.0.1');
  const files: LoggedCall['files'] = [];
  const parts: FormPart[] = [];
  if (request.isMultipart()) {
    for await (const part of request.parts()) {
      if (part.type === 'field') {
        params.append(part.fieldname, String(part.value));
        parts.push([part.fieldname, String(part.value)]);
      } else {
        const content = await part.toBuffer();
        files.push({ field: part.fieldname, name: part.filename, type: part.mimetype, content });
        parts.push([part.fieldname, files[files.length - 1]]);
      }
    }
  }
  const { method, body, headers } = request;
  const path = pathname.slice(1 + org.folder.length);
  const { authorization } = headers;
  return { org: org.code, method, path, params, files, parts, body, authorization };
}

function toCall(
  request: FastifyRequest,
  reply: FastifyReply,
  org: Organisation,
  { path, params, files, parts, authorization }: LoggedCall,
  route: Route,
  segments: Record<string, string>,
): Call {
  const session =
    org.sessions.get(authorization ?? '') ??
    org.sessions.get(request.cookies[org.cookieName(request.port)] ?? '');
  const lang = segments['lang'] ?? params.get('pv_lang') ?? session?.user.lang ?? 'pt';
  const restKind = path.startsWith('api/') ? 'oracle' : 'node';
  return {
    org,
    address: `http://${request.host}/${org.folder}`,
    kind: route.isProcedure ? (session?.kind ?? 'oracle') : restKind,
    lang: lang.toLowerCase() === 'en' ? 'en' : 'pt',
    session,
    get user() {
      if (!session) throw SESSION_LOST;
      return session.user;
    },
    param: (name) =>
      name in segments ? decodeURIComponent(segments[name]) : (params.get(name) ?? ''),
    list: (name) => params.getAll(name),
    files: (name) => files.filter((file) => file.field === name),
    rows: (firstName) => rowsOf(parts, firstName),
    body: (request.body ?? {}) as Call['body'],
    request,
    reply,
  };
}

async function answer(route: Route, call: Call): Promise<Envelope | Raw> {
  if (!route.open && !call.session) return SESSION_LOST;
  try {
    const result = await route.handler(call);
    if (result instanceof Envelope || result instanceof Raw) return result;
    return new Envelope(1, result === undefined ? [] : [result]);
  } catch (thrown) {
    if (thrown instanceof Envelope) return thrown;
    console.error(thrown);
    throw thrown;
  }
}
