import type { CDPSession, Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import type { HrServer } from '../../hr-server/server';
import type { Timing } from './timing';

export const SIGN_IN_FORM = 'input[autocomplete=username]';
export const IDLE_PORTAL = '#side-nav-content.loaded:not(:has(kel-ng-ui-preloader))';

/**
 * One user with a new browser. Each action returns how long it takes until an element matches the
 * CSS selector `ready`.
 */
export class Visit {
  constructor(
    readonly page: Page,
    /** This visit's own server: fill it with what the measurement needs. */
    readonly hr: HrServer,
    readonly address: string,
    readonly devtools: CDPSession,
    /** How long the user takes to fill in the sign-in form. The portal's code loads meanwhile. */
    readonly typingMs: number,
  ) {}

  /** Loads the client's start page, with the browser's present cache and session. */
  async load(ready = SIGN_IN_FORM): Promise<Timing> {
    await this.page.goto('about:blank');
    await this.page.goto(this.address, { waitUntil: 'commit' });
    return this.#timeFrom(0, ready);
  }

  /** Loads the client if needed, and signs in. The time counts from the submission of the form. */
  async signIn(login = 'beatriz', ready = IDLE_PORTAL): Promise<Timing> {
    if (!this.page.url().startsWith(this.address)) await this.load();
    await this.page.fill(SIGN_IN_FORM, login);
    await this.page.fill('input[type=password]', SAMPLE_PASSWORD);
    await this.page.waitForTimeout(this.typingMs);
    const start = await this.page.evaluate(() => {
      const now = performance.now();
      document.querySelector('form')?.requestSubmit();
      return now;
    });
    return this.#timeFrom(start, ready);
  }

  /** Goes to a route of the portal, such as "Colaborador/Pessoal". */
  async open(route: string, ready: string): Promise<Timing> {
    const start = await this.page.evaluate((hash) => {
      location.hash = hash;
      return performance.now();
    }, `#/fenwa/${route}`);
    return this.#timeFrom(start, ready);
  }

  /** `target` is a selector of Playwright's, such as `role=tab[name="Endereços"]`. */
  async click(target: string, ready: string): Promise<Timing> {
    const start = await this.page.locator(target).evaluate((element: HTMLElement) => {
      const now = performance.now();
      element.click();
      return now;
    });
    return this.#timeFrom(start, ready);
  }

  /** Runs `round` so many `times`, and returns by how many kB the heap has grown. */
  async heapGrowth(times: number, round: () => Promise<unknown>): Promise<number> {
    const heapAfter = async (rounds: number) => {
      for (let done = 0; done < rounds; done++) await round();
      await this.page.evaluate(() => performance.clearResourceTimings());
      await this.devtools.send('HeapProfiler.collectGarbage');
      return (await this.devtools.send('Runtime.getHeapUsage')).usedSize;
    };
    // The first rounds leave compiled code and caches, which aren't a leak.
    const before = await heapAfter(10);
    return Math.round(((await heapAfter(times)) - before) / 1000);
  }

  async #timeFrom(start: number, ready: string): Promise<Timing> {
    const shown = await this.page.waitForFunction(
      (selector) => document.querySelector(selector) && performance.now(),
      ready,
    );
    const end = Number(await shown.jsonValue());
    const entries = await this.page.evaluate(
      (since) =>
        performance
          .getEntries()
          .filter((entry) => entry instanceof PerformanceResourceTiming && entry.startTime >= since)
          .map((entry): PerformanceResourceTiming => entry.toJSON()),
      start,
    );
    const requests = entries
      // Nothing waits for a picture, or for the fonts and backgrounds that a stylesheet asks for.
      .filter(
        ({ initiatorType, responseEnd }) =>
          !/^(img|css)$/.test(initiatorType) && responseEnd <= end,
      )
      // Leave out files from the cache: their transfer size is 0. The HR server's replies have none
      // either, as they come from another origin, but they do count.
      .filter(({ name, transferSize }) => transferSize > 0 || name.startsWith(this.hr.url));
    return { start, end, requests };
  }
}
