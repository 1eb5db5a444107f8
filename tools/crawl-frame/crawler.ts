import type { BrowserContext, CDPSession, Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import { IDLE_PORTAL, SIGN_IN_FORM } from '../bench-frame/visit';
import { insetsAt, misfitsOn, WIDTHS } from './misfits';
import type { Place } from './places';
import { press, settledSight, take, waysOn, type Sight } from './screen';

/** How a request fails: without any reply, or with nonsense from a gateway and HTTP 200. */
export type Failure = 'lost' | 'lost once' | 'answered with nonsense';

export interface Fault {
  /** "" is every path. */
  path: string;
  failure: Failure;
}

export interface Visit {
  /** The paths that the last step requested, from the HR server or as view files. */
  reads: string[];
  sight: Sight;
  /** What the message bar says. */
  messages: string[];
}

interface Paused {
  requestId: string;
  request: { url: string; method: string };
  resourceType: string;
}

/** Found by its text, since several components have such a button. */
const TRY_AGAIN = 'button:has-text("Tentar de novo")';
/** Opened between two places: the settings belong to no area, and read almost nothing. */
const NEUTRAL = '#/fenwa/config';

/**
 * Runs in the page before the client starts. Keeps the client from preloading screens, and shortens
 * its pauses before it repeats a failed read (`PAUSES_MS`).
 */
function speedUpClient(): void {
  Object.defineProperty(navigator, 'connection', { value: { saveData: true } });
  const usual = window.setInterval;
  window.setInterval = ((work: () => void, pause?: number) =>
    usual(work, pause === 500 || pause === 1500 ? 5 : pause)) as typeof setInterval;
}

/** One page of a user who is signed in. It opens places, and makes requests fail on the way. */
export class Crawler {
  readonly #underWay = new Set<unknown>();
  readonly #asked = new Set<string>();
  #fault?: Fault;
  #loads = 0;

  private constructor(
    readonly page: Page,
    readonly address: string,
    readonly devtools: CDPSession,
  ) {}

  static async start(context: BrowserContext, address: string, server: string): Promise<Crawler> {
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    const crawler = new Crawler(page, address, devtools);
    await page.addInitScript(speedUpClient);
    page.on('request', (request) => crawler.#underWay.add(request));
    const end = (request: unknown) => crawler.#underWay.delete(request);
    page.on('requestfinished', end).on('requestfailed', end);
    // Don't use Playwright's `route`: it would turn off the cache for the client's code as well.
    devtools.on('Fetch.requestPaused', (event) => {
      // The page may have closed meanwhile.
      crawler.#answer(event).catch(() => {});
    });
    const patterns = [`${server}*`, '*.json*'].map((urlPattern) => ({ urlPattern }));
    await devtools.send('Fetch.enable', { patterns });
    return crawler;
  }

  /** As the user sets it in the browser: 100 is the usual size. */
  async setTextSize(percent: number): Promise<void> {
    const fontSizes = { standard: (16 * percent) / 100 };
    await this.devtools.send('Page.setFontSizes', { fontSizes });
  }

  async signIn(login: string): Promise<void> {
    await this.page.goto(this.address);
    await this.page.fill(SIGN_IN_FORM, login);
    await this.page.fill('input[type=password]', SAMPLE_PASSWORD);
    await this.page.keyboard.press('Enter');
    await this.page.waitForSelector(IDLE_PORTAL);
  }

  /**
   * Opens a place. Requests fail only in its last step. With `anew`, first reloads the client, so
   * that it reads everything again.
   */
  async visit({ route, steps }: Place, { fault, anew }: { fault?: Fault; anew: boolean }) {
    this.#fault = undefined;
    // A screen reopens on its last tab, and would read that tab before the fault is set. Reloading
    // the page makes it forget the tab.
    if (anew || !this.#loads || steps.some(({ target }) => target.startsWith('[role=tab]'))) {
      // Only with another query does the browser reload the page. Another hash isn't enough.
      await this.page.goto(`${this.address}?${++this.#loads}${NEUTRAL}`, { waitUntil: 'commit' });
      await this.page.waitForSelector(IDLE_PORTAL);
    } else {
      // A menu stays open when its screen is left.
      await this.page.keyboard.press('Escape');
      await this.#goTo(NEUTRAL);
    }
    await this.#settle();
    const walk = [
      () => this.#goTo(`#/fenwa/${route}`),
      ...steps.map((step) => () => take(this.page, step)),
    ];
    for (const go of walk.slice(0, -1)) {
      await go();
      await this.#settle();
    }
    this.#asked.clear();
    this.#fault = fault;
    await walk.at(-1)!();
    const sight = await this.#settle();
    const messages = await this.page.locator('kel-ng-http-snackbar').allInnerTexts();
    return { reads: [...this.#asked], sight, messages } satisfies Visit;
  }

  ways = () => waysOn(this.page);

  offersAgain = () => this.#tryAgain().count();

  /** Ends the fault, and clicks "Tentar de novo" until no such button is left, up to five times. */
  async recover(): Promise<Sight> {
    this.#fault = undefined;
    for (let presses = 0; presses < 5 && (await this.offersAgain()); presses++) {
      // If the button can't be clicked, the failure stays on the screen, and is then reported.
      await press(this.page, this.#tryAgain().first()).catch(() => {});
      await this.#settle();
    }
    return this.#settle();
  }

  /** What does not fit the window, and at which widths. */
  async misfits(): Promise<string[]> {
    const usual = this.page.viewportSize()!;
    const seen = new Map<string, number[]>();
    for (const width of WIDTHS) {
      // Set the insets first: an open menu only moves when the window's size changes.
      await this.#setInsets(insetsAt(width));
      await this.page.setViewportSize({ ...usual, width });
      await this.#settle();
      for (const it of await misfitsOn(this.page, width))
        seen.set(it, [...(seen.get(it) ?? []), width]);
    }
    await this.page.setViewportSize(usual);
    await this.#setInsets({});
    return [...seen].map(([misfit, widths]) => `${widths.join(', ')} px: ${misfit}`);
  }

  #setInsets = (insets: Partial<ReturnType<typeof insetsAt>>) =>
    this.devtools.send('Emulation.setSafeAreaInsetsOverride', { insets });

  #tryAgain = () => this.page.locator(TRY_AGAIN).filter({ visible: true });

  #goTo = (hash: string) => this.page.evaluate((it) => void (location.hash = it), hash);

  #settle = () => settledSight(this.page, () => this.#underWay.size);

  async #answer({ requestId, request, resourceType }: Paused): Promise<void> {
    const path = pathOf(request.url);
    const isFirst = !this.#asked.has(path);
    const isCall = resourceType !== 'Image' && request.method !== 'OPTIONS';
    const isRead = isCall && !path.includes('errors/');
    if (isRead) this.#asked.add(path);
    const { path: hit, failure } = this.#fault ?? {};
    const isHit = isRead && failure && (!hit || hit === path);
    if (isHit && (failure === 'lost' || (failure === 'lost once' && isFirst))) {
      await this.devtools.send('Fetch.failRequest', { requestId, errorReason: 'ConnectionReset' });
    } else if (isHit && failure === 'answered with nonsense') {
      await this.devtools.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: 200,
        responseHeaders: [
          { name: 'Content-Type', value: 'application/json' },
          { name: 'Access-Control-Allow-Origin', value: new URL(this.address).origin },
          { name: 'Access-Control-Allow-Credentials', value: 'true' },
        ],
        body: btoa('{"error":"x"}'),
      });
    } else {
      await this.devtools.send('Fetch.continueRequest', { requestId });
    }
  }
}

/**
 * The path by which a read is known here. The field rules of all views come from one procedure, so
 * the view is added to its path.
 */
function pathOf(address: string): string {
  const { pathname, searchParams } = new URL(address);
  const view = searchParams.get('pv_form_group');
  return pathname.replace(/^\/(acme\/)?/, '') + (view ? ` ${view}` : '');
}
