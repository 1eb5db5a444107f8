import type { FastifyInstance } from 'fastify';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import { brotliCompressSync } from 'node:zlib';

export const ROUND_TRIP_MS = 100;
export const BYTES_PER_SECOND = 10_000_000 / 8;

const HASHED = /-[\w-]{7,8}\.(js|css|woff2?)$/;
const COMPRESSIBLE = /text|javascript|json|svg/;
const packed = new Map<string, Buffer>();

/** Compresses each content only once: a real web server has its files compressed already. */
export function compressed(content: Buffer): Buffer {
  const key = content.toString('latin1');
  if (!packed.has(key)) packed.set(key, brotliCompressSync(content));
  return packed.get(key)!;
}

/**
 * Makes the page server behave like a distant but well configured one. Each reply takes a round
 * trip, texts and code are compressed, and browsers may keep files that have a hash in their name.
 */
export function asDistantServer(app: FastifyInstance): void {
  app.addHook('onRequest', () => sleep(ROUND_TRIP_MS));
  app.addHook('onSend', async (request, reply, body) => {
    const isHashed = HASHED.test(request.url.split('?')[0]);
    reply.header('Cache-Control', isHashed ? 'max-age=31536000, immutable' : 'no-cache');
    if (reply.statusCode !== 200 || !COMPRESSIBLE.test(String(reply.getHeader('Content-Type')))) {
      return body;
    }
    const content = body instanceof Readable ? await buffer(body) : Buffer.from(body as string);
    reply.header('Content-Encoding', 'br').removeHeader('Content-Length');
    return compressed(content);
  });
}
