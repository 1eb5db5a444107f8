import { chromium, type Browser } from '@playwright/test';
import { startHrServer } from '../../hr-server/server';
import { launchOptions } from '../chromium';
import { startPageServer } from '../page-server';
import { asDistantServer, BYTES_PER_SECOND, ROUND_TRIP_MS } from './network';
import { duration, figuresOf, inRoundTrips, waterfallOf, type Timing } from './timing';
import { Visit } from './visit';

/** Makes the processor as slow as that of a cheap phone. */
const SLOWED_BY = 4;
/**
 * Keeps the browser from compiling to machine code. That code grows during the first hundred
 * visits, and would look like a leak.
 */
const NO_MACHINE_CODE = '--js-flags=--no-opt --no-sparkplug --no-maglev';
/** A name and a password, typed quickly. */
const TYPING_MS = 3000;

type Walk = (visit: Visit, line: (name: string, timing: Timing) => unknown) => Promise<unknown>;

interface Options {
  runs: number;
  /** Measure every table with a slowed processor too. */
  slow: boolean;
  waterfall: boolean;
  /** For `npm run bench -- heap`: the areas or places to measure, instead of the whole menu. */
  place?: string[];
  login?: string;
}

export class Bench {
  constructor(
    readonly browser: Browser,
    readonly options: Options,
  ) {}

  /** Runs `walk` several times, and prints a table with the median of each line. */
  async table(walk: Walk, { slow = false } = {}): Promise<void> {
    const usual = await this.#middleRuns(walk, 1);
    const slowed = slow || this.options.slow ? await this.#middleRuns(walk, SLOWED_BY) : undefined;
    const rows = Object.entries(usual).map(([name, timing]) => [
      name,
      {
        ...figuresOf(timing),
        ...(slowed && { [`round trips, ${SLOWED_BY}× slower`]: inRoundTrips(slowed[name]) }),
      },
    ]);
    console.table(Object.fromEntries(rows));
    if (!this.options.waterfall) return;
    for (const [name, timing] of Object.entries(usual))
      console.log(`${name}\n${waterfallOf(timing)}`);
  }

  /**
   * Runs `walk` once, with a new page and servers of its own. `distant: false` leaves out the
   * network's delays.
   */
  async visit<T>(
    walk: (visit: Visit) => Promise<T>,
    { distant = true, slowedBy = 1 } = {},
  ): Promise<T> {
    const hr = await startHrServer({ latency: distant ? ROUND_TRIP_MS : 0 });
    const pages = await startPageServer({
      source: 'web',
      services: 'oracle',
      clients: { acme: { server: hr.url } },
      extend: distant ? asDistantServer : undefined,
    });
    const page = await this.browser.newPage();
    try {
      await page.addInitScript('performance.setResourceTimingBufferSize(10000)');
      const devtools = await page.context().newCDPSession(page);
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowedBy });
      if (distant) {
        await devtools.send('Network.enable');
        await devtools.send('Network.emulateNetworkConditions', {
          offline: false,
          latency: 0,
          downloadThroughput: BYTES_PER_SECOND,
          uploadThroughput: BYTES_PER_SECOND,
        });
      }
      return await walk(
        new Visit(page, hr, `${pages.url}acme/`, devtools, distant ? TYPING_MS : 0),
      );
    } finally {
      await page.close();
      await Promise.all([pages.close(), hr.close()]);
    }
  }

  /** Runs `walk` several times, and returns the median of each timing. */
  async middle<K extends string>(
    walk: (visit: Visit) => Promise<Record<K, Timing>>,
    { slowedBy = 1 } = {},
  ): Promise<Record<K, Timing>> {
    const runs: Record<K, Timing>[] = [];
    while (runs.length < this.options.runs) runs.push(await this.visit(walk, { slowedBy }));
    const middle = (name: K) =>
      runs.map((run) => run[name]).sort((a, b) => duration(a) - duration(b))[runs.length >> 1];
    return Object.fromEntries(
      (Object.keys(runs[0]) as K[]).map((name) => [name, middle(name)]),
    ) as Record<K, Timing>;
  }

  /** Signs in, runs `round` so many `times`, and returns by how many kB the heap has grown. */
  async heapGrowth(
    times: number,
    round: (visit: Visit) => Promise<unknown>,
    login?: string,
  ): Promise<number> {
    const options = launchOptions();
    const browser = await chromium.launch({ ...options, args: [...options.args, NO_MACHINE_CODE] });
    try {
      return await new Bench(browser, this.options).visit(
        async (visit) => {
          await visit.signIn(login);
          return visit.heapGrowth(times, () => round(visit));
        },
        { distant: false },
      );
    } finally {
      await browser.close();
    }
  }

  #middleRuns(walk: Walk, slowedBy: number): Promise<Record<string, Timing>> {
    return this.middle(
      async (visit) => {
        const lines: Record<string, Timing> = {};
        await walk(visit, (name, timing) => (lines[name] = timing));
        return lines;
      },
      { slowedBy },
    );
  }
}
