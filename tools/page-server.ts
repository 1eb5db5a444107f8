import fastifyStatic from '@fastify/static';
import Fastify, { type FastifyInstance } from 'fastify';
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';

/** The session token lies in the browser's storage, so no foreign script may run. The README names it too. */
function policyFor(page: string): string {
  const inline = /<script>(.*?)<\/script>/s.exec(page)?.[1] ?? '';
  // A browser hashes the lines as it has parsed them, whatever their endings were.
  const hash = createHash('sha256').update(inline.replaceAll('\r\n', '\n')).digest('base64');
  return `script-src 'self' 'sha256-${hash}'; object-src 'self' blob:; base-uri 'none'`;
}

export interface PageOptions {
  /** The folder of a build. */
  folder?: string;
  port?: number;
  /** What the demo build shall be. Every other build knows that itself. */
  source: 'app' | 'web';
  services: 'oracle' | 'node';
  /** The configuration files, by client code: `acme` is served below /acme/ with config_acme.json. */
  clients?: Record<string, object>;
  /** Adds routes and hooks, before the server's own. */
  extend?: (app: FastifyInstance) => void;
}

/** Serves a build as a web server would: below each client's path, and a missing file is 404. */
export async function startPageServer(options: PageOptions) {
  const { folder = 'dist/demo', port = 0, source, services, clients = {} } = options;
  const root = resolve(folder);
  const app = Fastify({ forceCloseConnections: true });
  const policy = policyFor(await readFile('src/index.html', 'utf8'));
  app.addHook('onRequest', async (_, reply) => {
    reply.header('Content-Security-Policy', policy);
  });
  options.extend?.(app);

  const page = async () =>
    (await readFile(resolve(root, 'index.html'), 'utf8')).replace(
      '<html',
      `<html data-source="${source}" data-services="${services}"`,
    );

  for (const prefix of ['/', ...Object.keys(clients).map((client) => `/${client}/`)]) {
    await app.register(fastifyStatic, { root, prefix, index: false, decorateReply: false });
    app.get(prefix, async (_, reply) => reply.type('text/html').send(await page()));
  }
  for (const [client, config] of Object.entries(clients)) {
    app.get(`/${client}`, (_, reply) => reply.redirect(`/${client}/`));
    app.get(`/${client}/config_${client}.json`, async () => config);
  }

  const origin = await app.listen({ host: '127.0.0.1', port });
  return { url: `${origin}/`, close: () => app.close() };
}
