// npm run crawl [-- place…] [--login=manuel] [--steps=2] [--pages=3] [--phone] [--node] [--once]
//   [--all] [--fit [--text=200]] [--no-build]
//
// Finds out what users see when a read from the server fails. Opens each screen of the menu, and
// the tabs, forms and menus that lead on from it. Opens each of them again for every read that it
// makes, and lets that read fail. Prints where something is then missing, and "Tentar de novo" (try
// again) isn't offered or doesn't help.
//
// --steps  How many clicks to follow from a menu entry. A form takes three: tab, button, menu.
// --pages  How many browser pages work at the same time.
// --once   Lets each read fail only on the first screen that makes it.
// --all    Also prints what was missing until "Tentar de novo" was clicked.
// --fit    Lets no read fail. Instead, tries seven widths, from a small phone to a desktop. Prints
//          what is cut off, covered, scrolls sideways or lies under a phone's clock or camera.
//          --text=200 doubles the text size.
//
// A place is an area of the menu, or any route with the names of what to click there:
// "Despesas", "Amostras/Pedidos > Ausência".
import { chromium } from '@playwright/test';
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { startHrServer } from '../hr-server/server';
import { buildDemo } from './build-demo';
import { launchOptions, requireChromium } from './chromium';
import { Crawler, type Failure, type Fault } from './crawl-frame/crawler';
import { AREAS, placesOf, titleOf, type Place } from './crawl-frame/places';
import type { Sight, Step } from './crawl-frame/screen';
import { startPageServer } from './page-server';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    'no-build': { type: 'boolean' },
    all: { type: 'boolean' },
    fit: { type: 'boolean' },
    node: { type: 'boolean' },
    once: { type: 'boolean' },
    phone: { type: 'boolean' },
    login: { type: 'string', multiple: true, default: ['beatriz', 'manuel'] },
    pages: { type: 'string', default: '3' },
    steps: { type: 'string', default: '3' },
    text: { type: 'string', default: '100' },
  },
});
const asked = positionals.length ? positionals : AREAS;
/**
 * Field rules, and the texts that all screens share. The same code reads them for every screen, so
 * it is enough that each fails once.
 */
const SHARED = /specs|geral\.viewconfig/;

const ownWay = ({ target, text }: Step) => `${target} ${text}`;

/** The lines of `one` that `other` lacks. */
function linesOnlyIn(one: Sight, other: Sight): string[] {
  const rest = [...other.lines];
  return one.lines.filter((line) => {
    const at = rest.indexOf(line);
    if (at >= 0) rest.splice(at, 1);
    return at < 0;
  });
}

const difference = (sound: Sight, seen: Sight) => [
  ...linesOnlyIn(sound, seen).map((line) => `- ${line}`),
  ...linesOnlyIn(seen, sound).map((line) => `+ ${line}`),
];

/** Opens a place while a read fails, and lists what is then wrong on the screen. */
async function tryFault(
  crawler: Crawler,
  place: Place,
  sound: Sight,
  how: { fault: Fault; anew: boolean },
) {
  const { reads, sight, messages } = await crawler.visit(place, how);
  const changes = difference(sound, sight);
  if (sight.isBusy && !sound.isBusy) return { reads, faults: ['waits for ever', ...changes] };
  if (!changes.length) return { reads, faults: [] };
  if (await crawler.offersAgain()) {
    const left = difference(sound, await crawler.recover());
    if (left.length) return { reads, faults: ['stays so after "Tentar de novo"', ...left] };
    return { reads, faults: values.all ? ['until "Tentar de novo"', ...changes] : [] };
  }
  const told = messages.length
    ? `only the bar: ${messages.join().replace(/\s+/g, ' ')}`
    : 'without a word';
  const later = await crawler.visit(place, { anew: false });
  const isBack = !difference(sound, later.sight).length;
  return { reads, faults: [`${told}, ${isBack ? 'until' : 'also when'} opened again`, ...changes] };
}

requireChromium();
buildDemo();
const hr = await startHrServer();
const clients = { acme: { server: hr.url } };
const pages = await startPageServer({
  source: values.phone ? 'app' : 'web',
  services: values.node ? 'node' : 'oracle',
  clients,
  // Many visits reload the client, so its code must come from the cache.
  extend: (app) =>
    app.addHook('onSend', async ({ url }, reply) => {
      if (/\.(js|css|woff2?)$/.test(url)) reply.header('Cache-Control', 'max-age=3600');
    }),
});
const browser = await chromium.launch(launchOptions());

for (const login of values.login) {
  const context = await browser.newContext({
    reducedMotion: 'reduce',
    ...(values.phone && { viewport: { width: 360, height: 740 }, hasTouch: true }),
  });
  if (values.phone) await context.addInitScript((it) => (localStorage['server'] ??= it), hr.url);
  const address = values.phone ? pages.url : `${pages.url}acme/`;
  const crawlers: Crawler[] = [];
  while (crawlers.length < Number(values.pages))
    crawlers.push(await Crawler.start(context, address, hr.url));
  for (const crawler of crawlers) await crawler.setTextSize(Number(values.text));
  await crawlers[0].signIn(login);

  const met = new Set<string>();
  for (const name of asked) {
    console.log(`\n${name}, as ${login}`);
    const starts = placesOf(name);
    const lastStep = starts[0].steps.length + Number(values.steps);
    const jobs: ((crawler: Crawler) => Promise<unknown>)[] = starts.map((it) => explore(it, []));
    let [atWork, tries, findings] = [0, 0, 0];

    function explore(place: Place, known: string[]) {
      return async (crawler: Crawler) => {
        const first = await crawler.visit(place, { anew: true }).catch((error: Error) => {
          console.log(`? ${titleOf(place)} does not open: ${error.message.split('\n')[0]}`);
        });
        if (!first) return;
        const ways = place.steps.length < lastStep ? await crawler.ways() : [];
        // Follow only what the last click has added, and not, for example, the neighbouring tabs.
        for (const step of ways.filter((way) => !known.includes(ownWay(way)))) {
          const steps = [...place.steps, step];
          jobs.push(explore({ ...place, steps }, ways.map(ownWay)));
        }
        if (values.fit) {
          const misfits = await crawler.misfits();
          findings += misfits.length;
          console.log([`  ${titleOf(place)}`, ...misfits.map((it) => `✗ ${it}`)].join('\n      '));
          return;
        }
        console.log(`  ${titleOf(place)}: ${first.reads.length} reads`);
        if (!first.reads.length) return;

        const meet = (path: string, failure: Failure, anew: boolean) => async (it: Crawler) => {
          tries++;
          const how = { fault: { path, failure }, anew };
          const title = `${titleOf(place)}: ${path || 'each read'} ${failure}`;
          try {
            const { reads, faults } = await tryFault(it, place, first.sight, how);
            if (faults.length) console.log([`✗ ${title}`, ...faults].join('\n      '));
            findings += faults.length ? 1 : 0;
            return reads;
          } catch (error) {
            console.log(`? ${title}: ${(error as Error).message.split('\n')[0]}`);
            return [];
          }
        };
        const repeated = await meet('', 'lost once', false)(crawler);
        for (const path of first.reads) {
          if ((values.once || SHARED.test(path)) && met.has(path)) continue;
          met.add(path);
          // The client keeps files and field rules: only a reloaded page requests them again.
          const isFile = /\.json|specs/.test(path);
          const anew = isFile || !repeated.includes(path);
          jobs.unshift(meet(path, 'lost', anew));
          if (!isFile) jobs.unshift(meet(path, 'answered with nonsense', anew));
        }
      };
    }

    await Promise.all(
      crawlers.map(async (crawler) => {
        while ((jobs.length || atWork) && !crawler.page.isClosed()) {
          const job = jobs.shift();
          atWork += job ? 1 : 0;
          await (job?.(crawler) ?? sleep(100)).catch((error: Error) =>
            console.log(`? ${error.message.split('\n')[0]}`),
          );
          atWork -= job ? 1 : 0;
        }
      }),
    );
    console.log(
      values.fit
        ? `${findings} misfits.`
        : `${tries} failures tried, ${findings} of them told above.`,
    );
  }
  await context.close();
}
await browser.close();
await Promise.all([pages.close(), hr.close()]);
