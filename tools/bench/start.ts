import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Bench } from '../bench-frame/bench';
import { compressed } from '../bench-frame/network';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

const RECORD = `${IDLE_PORTAL} identificacao-view-mobile`;
const ADDRESSES = `${IDLE_PORTAL} enderecos-view-mobile`;

async function firstLoad(visit: Visit): Promise<string> {
  const files = (await visit.load()).requests
    .map(({ name }) => new URL(name).pathname.replace('/acme/', ''))
    .filter((file) => /\.(js|css)$/.test(file))
    .map((file) => readFileSync(`dist/demo/${file}`));
  const kB = (pack: (file: Buffer) => Buffer) =>
    Math.round(files.reduce((sum, file) => sum + pack(file).length, 0) / 1000);
  const packed = `${kB(compressed)} kB with brotli, ${kB(gzipSync)} kB with gzip`;
  return `${files.length} files, ${kB((file) => file)} kB; ${packed}`;
}

export default async function (bench: Bench) {
  const size = await bench.visit(firstLoad, { distant: false });
  console.log(`Scripts and styles of the sign-in page: ${size}`);
  await bench.table(
    async (visit, line) => {
      line('first visit, to the sign-in form', await visit.load());
      line('sign-in, to the record', await visit.signIn('beatriz', RECORD));
      line('return with a session, to the record', await visit.load(RECORD));
      line('another tab of the record', await visit.click('role=tab[name="Endereços"]', ADDRESSES));
    },
    { slow: true },
  );
}
