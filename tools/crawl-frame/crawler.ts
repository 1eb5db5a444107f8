import type { BrowserContext, CDPSession, Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import { IDLE_PORTAL, SIGN_IN_FORM } from '../bench-frame/visit';
import { insetsAt, misfitsOn, WIDTHS } from './misfits';
import type { Place } from './places';
import { press, settledSight, take, waysOn, type Sight } from './screen';

/** How a request fares: it gets no answer, or a gateway's nonsense with HTTP 200. */
export type Failure = 'lost' | 'lost once' | 'answered with nonsense';

export interface Fault {
  /** "" is every path. */
  path: string;
  failure: Failure;
}

export interface Visit {
  /** What the last step asked for: the paths of view files and of the server's reads. */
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

/** Not all of them are the same component. */
const TRY_AGAIN = 'button:has-text("Tentar de novo")';
/** It belongs to no area, and reads next to nothing. */
const NEUTRAL = '#/fenwa/config';

/** Runs in the page before the client: only what is opened is fetched, and retries come at once. */
function hurry(): void {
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
    await page.addInitScript(hurry);
    page.on('request', (request) => crawler.#underWay.add(request));
    const end = (request: unknown) => crawler.#underWay.delete(request);
    page.on('requestfinished', end).on('requestfailed', end);
    // Playwright's own way would switch the cache off for the client's code too.
    devtools.on('Fetch.requestPaused', (event) => {
      // The page may have gone meanwhile.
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

  /** Only the last step meets the fault. With `anew` the page has forgotten all that it read. */
  async visit({ route, steps }: Place, { fault, anew }: { fault?: Fault; anew: boolean }) {
    this.#fault = undefined;
    // A screen remembers its tab, and would read it before the fault.
    if (anew || !this.#loads || steps.some(({ target }) => target.startsWith('[role=tab]'))) {
      // The query makes it another page than the one before.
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

  /** Ends the fault, and presses whatever offers to ask again. */
  async recover(): Promise<Sight> {
    this.#fault = undefined;
    for (let presses = 0; presses < 5 && (await this.offersAgain()); presses++) {
      // A button that can't be pressed stays, and so does the failure that it stands for.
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
      // An open menu finds its place anew with the window's size.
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

/** One for all calls of a procedure, unless a parameter says what is asked for. */
function pathOf(address: string): string {
  const { pathname, searchParams } = new URL(address);
  const view = searchParams.get('pv_form_group');
  return pathname.replace(/^\/(acme\/)?/, '') + (view ? ` ${view}` : '');
}
