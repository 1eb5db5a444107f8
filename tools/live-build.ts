import type { FastifyInstance } from 'fastify';
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { createInterface } from 'node:readline';

/** The builder's last line after a build that succeeded. It writes the files just after. */
const BUILT = 'Output location';
const WRITING_MS = 300;

/**
 * Builds dist/development now and after each edit. Pass the returned `options` to the page server,
 * so that open pages reload.
 */
export async function startLiveBuild() {
  const pages = new Set<ServerResponse>();
  const builder = spawn(process.execPath, ['tools/build.mjs', 'development', '--watch'], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  builder.on('exit', (code) => process.exit(code ?? 1));
  process.on('exit', () => builder.kill());
  process.on('SIGTERM', () => process.exit());

  console.log('Building the client. Only this first build is slow.');
  const reload = () => pages.forEach((page) => page.write('data: built\n\n'));
  await new Promise<void>((built) => {
    createInterface(builder.stdout).on('line', (line) => {
      if (line.includes(BUILT)) setTimeout(() => (reload(), built()), WRITING_MS);
      else if (line.trim() && !line.includes('|')) console.log(line);
    });
  });

  function extend(app: FastifyInstance): void {
    const script = readFileSync('tools/live-page.js');
    app.get('/live/page.js', (_, reply) => reply.type('text/javascript').send(script));
    app.get('/live/builds', (_, reply) => {
      const page = reply.hijack().raw;
      page.writeHead(200, { 'Content-Type': 'text/event-stream' }).flushHeaders();
      pages.add(page.on('close', () => pages.delete(page)));
    });
    app.addHook('onSend', async (_request, _reply, body) =>
      typeof body === 'string'
        ? body.replace('</head>', '<script type="module" src="/live/page.js"></script></head>')
        : body,
    );
  }
  return { options: { folder: 'dist/development', extend }, reload };
}
