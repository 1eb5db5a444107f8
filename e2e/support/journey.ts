import AxeBuilder from '@axe-core/playwright';
import { test as base, expect, type Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import { startHrServer, type HrServer } from '../../hr-server/server';
import type { ErrorReport } from '../../src/framework/errors/error-report';
import { startPageServer } from '../../tools/page-server';

export { expect };

/** The build under test: a folder of dist/. */
export const BUILD = process.env['BUILD'] ?? 'demo';

/** For `test.use`: the phone build on a phone, and the browser build on a desktop (the default). */
export const PHONE = {
  source: 'app',
  viewport: { width: 360, height: 740 },
  hasTouch: true,
} as const;
export const DESKTOP = { source: 'web', viewport: { width: 1280, height: 800 } } as const;

/** The client in one user's browser. */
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
   * Signs in by a request, and opens `route` or the first screen. That takes half the time of the
   * form, which is used only without a `server`. Tests about the sign-in call `signInByForm`.
   */
  async signIn(login = 'beatriz', route = ''): Promise<void> {
    if (!this.server) return this.signInByForm(login, route);
    const { url, services } = this.server;
    const address =
      services === 'node' ? `${url}auth/acme/web/login` : `${url}api/auth/acme/web/login`;
    const data = { user: login, password: SAMPLE_PASSWORD };
    const reply = await (await this.page.request.post(address, { data })).json();
    const { userId, jwt } = (reply.message ?? reply.mensagem)[0];
    // Open any file of the client's origin, just to write to its storage.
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

  get message() {
    return this.page.locator('kel-ng-http-snackbar');
  }

  /** Fails on anything that axe finds against WCAG 2.2 AA. */
  async expectAccessible(): Promise<void> {
    // Wait for animations to end: axe would find too little contrast in the middle of a fade.
    await this.page.waitForFunction(() =>
      document
        .getAnimations()
        .every((a) => a.playState !== 'running' || a.effect?.getTiming().iterations === Infinity),
    );
    const { violations } = await new AxeBuilder({ page: this.page })
      // The usual mode opens a second page for each check. Only pages with frames need that.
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
  /** A folder of dist/. */
  build: string;
  /** `false` for a phone on which no server's address has been entered yet. */
  serverStored: boolean;
}

/** Each test has an HR server and a page server of its own, and fails on an uncaught error. */
export const test = base.extend<Options & { hr: HrServer; client: Client }>({
  source: [DESKTOP.source, { option: true }],
  services: ['oracle', { option: true }],
  build: [BUILD, { option: true }],
  serverStored: [true, { option: true }],
  viewport: DESKTOP.viewport,

  // Wait for `context`: by then the previous test's client is closed, and can't call this server.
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
    // Tests share a page, and Playwright doesn't reset its history in between.
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Page.resetNavigationHistory');
    await devtools.detach();

    const faults: string[] = [];
    page.on('pageerror', (error) => faults.push(error.stack ?? error.message));
    // Angular logs the errors that it catches as "ERROR". In the development build it also logs
    // warnings, which begin with their number. "NG0956" only says that a list could render faster.
    const isFault = (text: string) => /^(ERROR|NG(?!0956)\d{4})/.test(text);
    page.on('console', (line) => isFault(line.text()) && faults.push(line.text()));
    // No screen may need more than the page's policy allows.
    page.on(
      'console',
      (line) => /Content.Security.Policy/.test(line.text()) && faults.push(line.text()),
    );

    const address = source === 'web' ? `${pages.url}acme/` : pages.url;
    await use(new Client(page, address, { url: hr.url, services }));
    await pages.close();
    // In production mode, uncaught errors are sent as error reports instead, once the portal is
    // open. Reports that contain "with Url" are about failed calls, which tests cause on purpose.
    const reported = hr
      .callsTo('errors/')
      .filter(({ path }) => path.endsWith('/value'))
      .map(({ body }) => (body as ErrorReport).stack);
    faults.push(...reported.filter((stack) => !stack.includes('with Url')));
    expect(faults).toEqual([]);
  },
});
