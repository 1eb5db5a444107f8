// npm run crawl [-- area…] [--login=manuel] [--steps=2] [--pages=3] [--no-build]
// Opens each screen of the menu, and what leads on from it, once for each of its reads with that one
// failing. Three steps lead from an entry to a form: a tab, a button and its menu. It prints where
// something is missing then and nothing offers to ask again, and fails nothing.
import { chromium } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { startHrServer } from '../hr-server/server';
import { buildDemo } from './build-demo';
import { launchOptions, requireChromium } from './chromium';
import { Crawler, type Failure, type Fault, type Place } from './crawl-frame/crawler';
import { nameOf, type Sight, type Step } from './crawl-frame/screen';
import { startPageServer } from './page-server';

interface Entry {
  route: string;
  subMenus?: Entry[];
}

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    'no-build': { type: 'boolean' },
    login: { type: 'string', multiple: true, default: ['beatriz', 'manuel'] },
    pages: { type: 'string', default: '3' },
    steps: { type: 'string', default: '3' },
  },
});
const MENU = 'src/app/viewconfigs/pt/menu-mobile.viewconfig.json';
const menu = (JSON.parse(readFileSync(MENU, 'utf8')) as { menu: Entry[] }).menu;
const areas = menu.filter(({ route }) => !positionals.length || positionals.includes(route));
if (!areas.length) {
  console.error(`The menu has these areas: ${menu.map(({ route }) => route).join(', ')}.`);
  process.exit(1);
}
/** What one piece of code reads for all screens. It is lost once in each area. */
const SHARED = /specs|geral\.viewconfig/;

const ownWay = ({ target, text }: Step) => `${target} ${text}`;
const titleOf = ({ route, steps }: Place) => [route, ...steps.map(nameOf)].join(' › ');

/** The lines of `one` that `other` lacks. */
function less(one: Sight, other: Sight): string[] {
  const rest = [...other.lines];
  return one.lines.filter((line) => {
    const at = rest.indexOf(line);
    if (at >= 0) rest.splice(at, 1);
    return at < 0;
  });
}

const difference = (sound: Sight, seen: Sight) => [
  ...less(sound, seen).map((line) => `- ${line}`),
  ...less(seen, sound).map((line) => `+ ${line}`),
];

/** Opens a place with a fault, and says what is wrong with what shows then. */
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
    return { reads, faults: left.length ? ['stays so after "Tentar de novo"', ...left] : [] };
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
  source: 'web',
  services: 'oracle',
  clients,
  // Each visit loads the client anew, so its code must come from the cache.
  extend: (app) =>
    app.addHook('onSend', async ({ url }, reply) => {
      if (/\.(js|css|woff2?)$/.test(url)) reply.header('Cache-Control', 'max-age=3600');
    }),
});
const browser = await chromium.launch(launchOptions());

for (const login of values.login) {
  const context = await browser.newContext({ reducedMotion: 'reduce' });
  const crawlers: Crawler[] = [];
  while (crawlers.length < Number(values.pages))
    crawlers.push(await Crawler.start(context, `${pages.url}acme/`, hr.url));
  await crawlers[0].signIn(login);

  for (const area of areas) {
    console.log(`\n${area.route}, as ${login}`);
    const entries = area.subMenus ?? [area];
    const jobs = entries.map(({ route }) => explore({ route, steps: [] }, []));
    const met = new Set<string>();
    let [atWork, tries, findings] = [0, 0, 0];

    function explore(place: Place, known: string[]) {
      return async (crawler: Crawler) => {
        const first = await crawler.visit(place, { anew: true }).catch((error: Error) => {
          console.log(`? ${titleOf(place)} does not open: ${error.message.split('\n')[0]}`);
        });
        if (!first) return;
        const ways = place.steps.length < Number(values.steps) ? await crawler.ways() : [];
        // A tab leads on to what it shows, not to its neighbours.
        for (const step of ways.filter((way) => !known.includes(ownWay(way)))) {
          const steps = [...place.steps, step];
          jobs.push(explore({ ...place, steps }, ways.map(ownWay)));
        }
        console.log(`  ${titleOf(place)}: ${first.reads.length} reads`);
        if (!first.reads.length) return;

        const meet = async (path: string, failure: Failure, anew: boolean) => {
          tries++;
          const how = { fault: { path, failure }, anew };
          const title = `${titleOf(place)}: ${path || 'each read'} ${failure}`;
          try {
            const { reads, faults } = await tryFault(crawler, place, first.sight, how);
            if (faults.length) console.log([`✗ ${title}`, ...faults].join('\n      '));
            findings += faults.length ? 1 : 0;
            return reads;
          } catch (error) {
            console.log(`? ${title}: ${(error as Error).message.split('\n')[0]}`);
            return [];
          }
        };
        const repeated = await meet('', 'lost once', false);
        for (const path of first.reads) {
          if (SHARED.test(path) && met.has(path)) continue;
          met.add(path);
          // A file that was read before would stand in for the lost one.
          const isFile = /\.json|specs/.test(path);
          const anew = isFile || !repeated.includes(path);
          await meet(path, 'lost', anew);
          if (!isFile) await meet(path, 'answered with nonsense', anew);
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
    console.log(`${tries} failures tried, ${findings} of them badly met.`);
  }
  await context.close();
}
await browser.close();
await Promise.all([pages.close(), hr.close()]);
