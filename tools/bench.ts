// npm run bench [-- area…] [--no-build] [--slow] [--waterfall] [--runs=5]
// npm run bench -- heap [--place=Despesas] [--place="Comunicacao > O novo edifício"]
//   [--login=beatriz]
// Prints the waiting times and the memory use of the demo in a browser. No result makes it fail.
// Each file of tools/bench/ measures one area: its default export takes a `Bench`.
import { chromium } from '@playwright/test';
import { readdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { Bench } from './bench-frame/bench';
import { ROUND_TRIP_MS } from './bench-frame/network';
import { buildDemo } from './build-demo';
import { launchOptions, requireChromium } from './chromium';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    'no-build': { type: 'boolean' },
    slow: { type: 'boolean', default: false },
    waterfall: { type: 'boolean', default: false },
    runs: { type: 'string', default: '5' },
    place: { type: 'string', multiple: true },
    login: { type: 'string' },
  },
});
const folder = new URL('bench/', import.meta.url);
const known = readdirSync(folder).flatMap((file) => file.match(/^(.+)\.ts$/)?.[1] ?? []);
const unknown = positionals.find((area) => !known.includes(area));
if (unknown) {
  console.error(`The bench has no area "${unknown}". It has: ${known.join(', ')}.`);
  process.exit(1);
}

requireChromium();
const areas = positionals.length ? positionals : known;
// "start" also measures the first load of a real build: the demo's contains sample code as well.
buildDemo(...(areas.includes('start') ? ['web-oracle'] : []));
const browser = await chromium.launch(launchOptions());
const bench = new Bench(browser, { ...values, runs: Number(values.runs) });
console.log(
  `The middle one of ${values.runs} runs. Every request takes a round trip of ${ROUND_TRIP_MS} ms, at 10 Mbit/s.`,
);
for (const area of areas) {
  console.log(`\n${area}`);
  await (await import(new URL(`${area}.ts`, folder).href)).default(bench);
}
await browser.close();
