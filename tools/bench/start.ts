import { existsSync, readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Bench } from '../bench-frame/bench';
import { compressed } from '../bench-frame/network';
import { IDLE_PORTAL } from '../bench-frame/visit';

const RECORD = `${IDLE_PORTAL} identificacao-view-mobile`;
const ADDRESSES = `${IDLE_PORTAL} enderecos-view-mobile`;

/** Number and size of the sign-in page's scripts and styles: those in index.html, and the theme. */
function firstLoad(build: string): string {
  const read = (file: string) => readFileSync(`dist/${build}/${file}`);
  const named = String(read('index.html')).match(/(?<=")[\w-]+\.(js|css)(?=")/g) ?? [];
  const files = [...named, 'assets/themes/kelbrant-theme.css'].map(read);
  const kB = (pack: (file: Buffer) => Buffer) =>
    (files.reduce((sum, file) => sum + pack(file).length, 0) / 1000).toFixed(1);
  const packed = `${kB(compressed)} kB with brotli, ${kB(gzipSync)} kB with gzip`;
  return `${files.length} files, ${kB((file) => file)} kB; ${packed}`;
}

export default async function (bench: Bench) {
  for (const build of ['web-oracle', 'demo'].filter((name) => existsSync(`dist/${name}`))) {
    console.log(`Scripts and styles of the sign-in page, ${build}: ${firstLoad(build)}`);
  }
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
