import fastifyStatic from '@fastify/static';
import Fastify, { type FastifyInstance } from 'fastify';
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { pageHeaders, withPolicy } from './page-policy.mjs';

export interface PageOptions {
  /** The folder of a build. */
  folder?: string;
  port?: number;
  /**
   * Whether the demo build runs as the phone app or in the browser, and for which kind of server.
   * Other builds have both fixed.
   */
  source: 'app' | 'web';
  services: 'oracle' | 'node';
  /** The configuration files, by client code: `acme` is served at /acme/, with config_acme.json. */
  clients?: Record<string, { server: string }>;
  /** Adds hooks and routes, before the server's own routes. */
  extend?: (app: FastifyInstance) => void;
}

/** Serves a build as a web server would: below each client's path, and a missing file is 404. */
export async function startPageServer(options: PageOptions) {
  const { folder = 'dist/demo', port = 0, source, services, clients = {} } = options;
  const root = resolve(folder);
  const app = Fastify({ forceCloseConnections: true });
  if (source === 'web') {
    const servers = Object.values(clients).map(({ server }) => new URL(server).origin);
    const headers = pageHeaders(await readFile('src/index.html', 'utf8'), [...new Set(servers)]);
    app.addHook('onRequest', async (_, reply) => void reply.headers(headers));
  }
  options.extend?.(app);

  async function page() {
    const built = (await readFile(resolve(root, 'index.html'), 'utf8')).replace(
      '<html',
      `<html data-source="${source}" data-services="${services}"`,
    );
    return source === 'web' || built.includes('Content-Security-Policy')
      ? built
      : withPolicy(built);
  }

  for (const prefix of ['/', ...Object.keys(clients).map((client) => `/${client}/`)]) {
    await app.register(fastifyStatic, { root, prefix, index: false, decorateReply: false });
    app.get(prefix, async (_, reply) => reply.type('text/html').send(await page()));
  }
  for (const [client, { server }] of Object.entries(clients)) {
    app.get(`/${client}`, (_, reply) => reply.redirect(`/${client}/`));
    const api = services === 'oracle' ? `${server}api/` : undefined;
    app.get(`/${client}/config_${client}.json`, async () => ({ server, api }));
  }

  const origin = await app.listen({ host: '127.0.0.1', port });
  return { url: `${origin}/`, close: () => app.close() };
}
