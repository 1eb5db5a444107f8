import AxeBuilder from '@axe-core/playwright';
import { test as base, expect, type Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import { startHrServer, type HrServer } from '../../hr-server/server';
import type { ErrorReport } from '../../src/framework/errors/error-report';
import { startPageServer } from '../../tools/page-server';

export { expect };

/** The folder of dist/ that the journeys walk. */
export const BUILD = process.env['BUILD'] ?? 'demo';

/** For `test.use`: the phone build on a phone, and the browser build on a desktop (the default). */
export const PHONE = {
  source: 'app',
  viewport: { width: 360, height: 740 },
  hasTouch: true,
} as const;
export const DESKTOP = { source: 'web', viewport: { width: 1280, height: 800 } } as const;

/** The client in front of one user. */
export class Client {
  constructor(
    readonly page: Page,
    /** The page's address, ending in "/". */
    readonly url: string,
    readonly server?: { url: string; services: Options['services'] },
  ) {}

  /** Opens the bare address, or a route such as "fenwa/config". */
  async open(route = ''): Promise<void> {
    await this.page.goto(route ? `${this.url}#/${route}` : this.url);
  }

  /**
   * Comes back with a session that is still good, straight to `route` or to the first screen. That
   * takes half the time of the form, which only those journeys fill in that are about it.
   */
  async signIn(login = 'beatriz', route = ''): Promise<void> {
    if (!this.server) return this.signInByForm(login, route);
    const { url, services } = this.server;
    const address =
      services === 'node' ? `${url}auth/acme/web/login` : `${url}api/auth/acme/web/login`;
    const data = { user: login, password: SAMPLE_PASSWORD };
    const reply = await (await this.page.request.post(address, { data })).json();
    const { userId, jwt } = (reply.message ?? reply.mensagem)[0];
    // Any file of the page's origin will do to reach its storage.
    await this.page.goto(`${this.url}3rdpartylicenses.txt`);
    await this.page.evaluate(
      ([server, user, token]) => {
        localStorage[`user@${server}`] = user;
        if (token) localStorage[`jwt@${server}`] = token;
      },
      [url, String(userId), jwt] as const,
    );
    await this.open(route || 'fenwa');
    await expect(this.page.locator('#side-nav-content')).toBeVisible();
  }

  /** Signs in through the form, waits for the portal, and goes on to `route` if there is one. */
  async signInByForm(login = 'beatriz', route = ''): Promise<void> {
    await this.open();
    await this.submitSignIn(login);
    await expect(this.page.locator('#side-nav-content')).toBeVisible();
    if (route) await this.open(route);
  }

  async submitSignIn(login = 'beatriz'): Promise<void> {
    await this.page.locator('input[autocomplete=username]').fill(login);
    await this.page.locator('input[autocomplete=current-password]').fill(SAMPLE_PASSWORD);
    await this.page.keyboard.press('Enter');
  }

  /** The message bar. */
  get message() {
    return this.page.locator('kel-ng-http-snackbar');
  }

  /** Fails on anything that axe finds against WCAG 2.2 AA. */
  async expectAccessible(): Promise<void> {
    // Contrast measured halfway through a fade is no one's fault.
    await this.page.waitForFunction(() =>
      document
        .getAnimations()
        .every((a) => a.playState !== 'running' || a.effect?.getTiming().iterations === Infinity),
    );
    const { violations } = await new AxeBuilder({ page: this.page })
      // The other mode opens a second page for each check, for the sake of frames that we don't have.
      .setLegacyMode()
      .withTags(['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'])
      .analyze();
    expect(
      violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`)),
    ).toEqual([]);
  }
}

interface Options {
  source: 'app' | 'web';
  services: 'oracle' | 'node';
  /** The build under test. */
  build: string;
  /** Off: a phone that has never been told its server. */
  serverStored: boolean;
}

/** Each test has an HR server and a page server of its own, and fails on an uncaught error. */
export const test = base.extend<Options & { hr: HrServer; client: Client }>({
  source: [DESKTOP.source, { option: true }],
  services: ['oracle', { option: true }],
  build: [BUILD, { option: true }],
  serverStored: [true, { option: true }],
  viewport: DESKTOP.viewport,

  // With the context ready, the page of the journey before has gone, and sends nothing here.
  hr: async ({ context: _context }, use) => {
    const hr = await startHrServer();
    await use(hr);
    await hr.close();
  },

  client: async ({ page, hr, source, services, build, serverStored }, use) => {
    const clients = { acme: { server: hr.url }, beta: { server: `${hr.url}beta/` } };
    const pages = await startPageServer({ folder: `dist/${build}`, source, services, clients });
    if (source === 'app' && serverStored) {
      await page.addInitScript((server) => (localStorage['server'] ??= server), hr.url);
    }
    // Playwright sets back all else of the page that a worker keeps.
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Page.resetNavigationHistory');
    await devtools.detach();

    const faults: string[] = [];
    page.on('pageerror', (error) => faults.push(error.stack ?? error.message));
    // Angular hands what it catches to the console, under this word. The development build also warns, by number.
    page.on('console', (line) => /^(ERROR|NG\d{4})/.test(line.text()) && faults.push(line.text()));
    // No screen may need more than the page's policy allows.
    page.on(
      'console',
      (line) => /Content.Security.Policy/.test(line.text()) && faults.push(line.text()),
    );

    const address = source === 'web' ? `${pages.url}acme/` : pages.url;
    await use(new Client(page, address, { url: hr.url, services }));
    await pages.close();
    // In the portal they become error reports instead; that of a failed call names its address.
    const reported = hr
      .callsTo('errors/')
      .filter(({ path }) => path.endsWith('/value'))
      .map(({ body }) => (body as ErrorReport).stack);
    faults.push(...reported.filter((stack) => !stack.includes('with Url')));
    expect(faults).toEqual([]);
  },
});
