// npm run bench [-- --no-build]: what the browser build costs its user. It prints, and fails nothing.
import { chromium, type Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { startHrServer } from '../hr-server/server';
import { buildDemo } from './build-demo';
import { launchOptions, requireChromium } from './chromium';
import { startPageServer } from './page-server';

const LATENCY_MS = 100;
const RUNS = 5;
const VISITS = 50;

const SIGN_IN = 'input[autocomplete=username]';
const IDLE_PORTAL = '#side-nav-content.loaded:not(:has(kel-ng-ui-preloader))';
const RECORD = { route: 'Colaborador/Pessoal', ready: `${IDLE_PORTAL} identificacao-view-mobile` };
const SETTINGS = { route: 'config', ready: `${IDLE_PORTAL} kel-ng-config` };

requireChromium();
buildDemo();
const hr = await startHrServer({ latency: LATENCY_MS });
const clients = { acme: { server: hr.url } };
const pages = await startPageServer({ source: 'web', services: 'oracle', clients });
const address = `${pages.url}acme/`;
const browser = await chromium.launch(launchOptions());

const resources = (page: Page) =>
  page.evaluate(() =>
    performance
      .getEntriesByType('resource')
      .map((entry): PerformanceResourceTiming => entry.toJSON()),
  );

/** The page's clock in the first frame that holds `selector`. */
async function shownAt(page: Page, selector: string): Promise<number> {
  const time = page.waitForFunction(
    (s) => document.querySelector(s) && performance.now(),
    selector,
  );
  return Number(await (await time).jsonValue());
}

/** Time is the server's while any request to it is open, and otherwise our own. */
async function timeFrom(start: number, page: Page, selector: string) {
  const end = await shownAt(page, selector);
  const calls = (await resources(page))
    .filter((call) => call.name.startsWith(hr.url) && call.initiatorType !== 'img')
    .filter((call) => call.startTime >= start && call.responseEnd <= end);

  let [server, busyUntil] = [0, start];
  for (const call of calls.sort((a, b) => a.startTime - b.startTime)) {
    server += Math.max(0, call.responseEnd - Math.max(call.startTime, busyUntil));
    busyUntil = Math.max(busyUntil, call.responseEnd);
  }
  let [inSequence, chainEnd] = [0, start];
  for (const call of calls.sort((a, b) => a.responseEnd - b.responseEnd)) {
    if (call.startTime >= chainEnd) [inSequence, chainEnd] = [inSequence + 1, call.responseEnd];
  }
  return {
    ms: Math.round(end - start),
    "server's ms": Math.round(server),
    'our ms': Math.round(end - start - server),
    requests: calls.length,
    'in sequence': inSequence,
  };
}

async function signIn(page: Page) {
  await page.fill(SIGN_IN, 'beatriz');
  await page.fill('input[type=password]', SAMPLE_PASSWORD);
  const start = await page.evaluate(() => {
    const now = performance.now();
    document.querySelector('form')?.requestSubmit();
    return now;
  });
  return timeFrom(start, page, IDLE_PORTAL);
}

async function open(page: Page, { route, ready }: typeof RECORD) {
  const start = await page.evaluate((hash) => {
    performance.clearResourceTimings();
    location.hash = hash;
    return performance.now();
  }, `#/fenwa/${route}`);
  return timeFrom(start, page, ready);
}

async function firstLoad(page: Page) {
  const files = (await resources(page))
    .map(({ name }) => name.replace(address, '').split('?')[0])
    .filter((file) => /\.(js|css)$/.test(file))
    .map((file) => readFileSync(`dist/demo/${file}`));
  const kB = (pack: (file: Buffer) => Buffer) =>
    Math.round(files.reduce((sum, file) => sum + pack(file).length, 0) / 1000);
  const packed = `${kB(brotliCompressSync)} kB with brotli, ${kB(gzipSync)} kB with gzip`;
  return `${files.length} files, ${kB((file) => file)} kB; ${packed}`;
}

async function heapGrowth(page: Page): Promise<number> {
  const devtools = await page.context().newCDPSession(page);
  async function heapAfter(visits: number) {
    for (let visit = 0; visit < visits; visit++) {
      await open(page, SETTINGS);
      await open(page, RECORD);
    }
    await devtools.send('HeapProfiler.collectGarbage');
    return (await devtools.send('Runtime.getHeapUsage')).usedSize;
  }
  // The first visits leave compiled code and caches, which is no leak.
  const before = await heapAfter(10);
  return Math.round(((await heapAfter(VISITS)) - before) / 1000);
}

const times: Record<string, Awaited<ReturnType<typeof timeFrom>>[]> = {};
const note = (step: string, time: (typeof times)[string][number]) =>
  (times[step] ??= []).push(time);

for (let run = 1; run <= RUNS; run++) {
  const page = await browser.newPage();
  await page.goto(address, { waitUntil: 'commit' });
  note('bare address to sign-in page', await timeFrom(0, page, SIGN_IN));
  if (run === 1) console.log(`Scripts and styles of the sign-in page: ${await firstLoad(page)}`);
  note('sign-in to first screen', await signIn(page));
  await open(page, SETTINGS);
  note('open a record screen', await open(page, RECORD));
  if (run === RUNS)
    console.log(
      `Heap growth over ${VISITS} visits to a record screen: ${await heapGrowth(page)} kB`,
    );
  await page.close();
}

console.log(`\nThe middle one of ${RUNS} runs, with ${LATENCY_MS} ms added to every reply:`);
console.table(
  Object.fromEntries(
    Object.entries(times).map(([step, runs]) => [
      step,
      runs.sort((a, b) => a.ms - b.ms)[RUNS >> 1],
    ]),
  ),
);
await Promise.all([browser.close(), pages.close(), hr.close()]);
