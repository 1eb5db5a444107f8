import type { Page } from '@playwright/test';
import { insetsAt, misfitsOn } from '../tools/crawl-frame/misfits';
import { Client, DESKTOP, expect, PHONE, test } from './support/journey';

const menuButton = (page: Page) => page.locator('#toolbar-primary-nav-toggle');
const area = (page: Page, name: string) =>
  page.locator('kel-menu').getByRole('button', { name, exact: true });
const screen = (page: Page, name: string) =>
  page.locator('kel-second-level').getByRole('link', { name, exact: true });

for (const [width, device, services] of [
  ['phone', PHONE, 'node'],
  ['desktop', DESKTOP, 'oracle'],
] as const) {
  test.describe(width, () => {
    test.use({ ...device, services });
    const isPhone = device === PHONE;

    /** Runs `look` while the menu is open. On a phone, opens it before that and closes it after. */
    async function inMenu(page: Page, look: () => Promise<void>) {
      await expect(page.locator('#side-nav-content')).toBeVisible();
      if (isPhone) await menuButton(page).tap();
      await look();
      if (isPhone) await menuButton(page).tap();
    }

    /** Clicks an action of the user's account. On a phone, these are on the profile page. */
    async function accountAction(page: Page, name: string) {
      await page.locator('#auth-opts-user').click();
      if (isPhone) {
        await page.locator('#auth-opts-user-profile').click();
        await expect(page.locator('kel-colaborador')).toBeHidden();
      }
      await page.getByRole(isPhone ? 'button' : 'menuitem', { name }).click();
    }

    test('menu, rights and badge change with the user', async ({ client, page }) => {
      await client.signIn('alice', 'fenwa/Amostras/Campos');
      await inMenu(page, async () => {
        await expect(screen(page, 'Campos')).toHaveAttribute('aria-current', 'page');
        await expect(page.locator('kel-second-level')).toHaveCSS('opacity', '1');
        await expect(area(page, 'Administração')).toBeVisible();
        await client.expectAccessible();
      });

      await accountAction(page, 'Alterar utilizador');
      await page.getByRole('combobox', { name: 'Utilizador' }).fill('Manuel');
      await page.getByRole('option', { name: 'Manuel' }).click();
      const address = page.url();
      await page.getByRole('button', { name: 'Confirmar' }).click();

      await expect(page.getByLabel(/^Aprovações pendentes: [1-9]/)).toHaveText(/[1-9]/);
      await inMenu(page, async () => {
        await expect(area(page, 'Guia do colaborador')).toBeVisible();
        await expect(area(page, 'Administração')).toHaveCount(0);
      });
      expect(page.url()).toBe(address);
    });

    test('another language applies at once, and after a reload', async ({ client, page, hr }) => {
      await client.signIn('beatriz');
      await page.locator('#auth-opts-user').click();
      await page.getByRole('menuitem', { name: 'Configurações' }).click();
      await page.getByRole('combobox', { name: 'Idioma' }).click();
      await page.getByRole('option', { name: 'English' }).click();
      await page.getByRole('button', { name: 'Confirmar' }).click();

      for (const restart of [false, true]) {
        if (restart) await page.reload();
        await expect(page.getByRole('combobox', { name: 'Language' })).toBeVisible();
        await expect(page).toHaveURL(/#\/fenwa\/config$/);
        await inMenu(page, () => expect(area(page, 'Employee handbook')).toBeVisible());
        await page.locator('#auth-opts-user').click();
        await expect(page.getByRole('menuitem', { name: 'Settings' })).toBeVisible();
        await page.keyboard.press('Escape');
        await expect.poll(() => hr.acme.person('beatriz')?.lang).toBe('EN');
      }
      await client.expectAccessible();
    });

    test('the keyboard alone gets through the menu', async ({ client, page }) => {
      await client.signIn('beatriz', 'fenwa/config');
      await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
      const tabTo = async (target: ReturnType<typeof area>) => {
        await expect(target).toBeVisible();
        await expect(async () => {
          await page.keyboard.press('Tab');
          await expect(target).toBeFocused({ timeout: 50 });
        }).toPass({ intervals: [0] });
      };

      await menuButton(page).press('Enter');
      if (isPhone) await expect(page.locator('kel-menu button').first()).toBeFocused();
      await tabTo(area(page, 'Amostras'));
      await page.keyboard.press('Enter');
      await tabTo(screen(page, 'Ficheiros'));
      await page.keyboard.press('Enter');
      await expect(page).toHaveURL(/Amostras\/Ficheiros$/);

      if (isPhone) {
        await expect(menuButton(page)).toBeFocused();
        await page.keyboard.press('Enter');
        await expect(page.locator('kel-menu button').first()).toBeFocused();
        await page.keyboard.press('Escape');
      } else {
        await expect(page.locator('.breadcrumbs a').nth(1)).toHaveText('Ficheiros');
        await menuButton(page).press('Enter');
      }
      await expect(screen(page, 'Ficheiros')).toBeHidden();
    });
  });
}

test('the first screen is fetched while signing in, and nothing scrolls the layout sideways', async ({
  client,
  page,
}) => {
  await client.open();
  await expect(page.locator('input[autocomplete=username]')).toBeVisible();
  const screenCode = page.waitForResponse(
    async (file) => file.url().endsWith('.js') && (await file.text()).includes('pessoal-mobile'),
  );
  await page.locator('input[autocomplete=username]').fill('b');
  await screenCode;

  await client.signIn();
  const layout = page.locator('mat-sidenav-container').first();
  await layout.evaluate((element) => element.scrollTo(120, 0));
  await expect(layout).toHaveJSProperty('scrollLeft', 0);
});

test("page and dialogs keep clear of a phone's clock and camera", async ({ client, page }) => {
  const devtools = await page.context().newCDPSession(page);
  await client.signIn('beatriz', 'fenwa/profile');
  await page.getByRole('button', { name: 'Alterar senha' }).click();
  await expect(page.getByLabel('Senha antiga')).toBeVisible();
  for (const width of [360, 853]) {
    await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: insetsAt(width) });
    await page.setViewportSize({ width, height: 740 });
    await expect.poll(() => misfitsOn(page, width)).toEqual([]);
  }
  await devtools.detach();
});

test("another organisation has its own menu and its schema's badge", async ({ client, page }) => {
  await client.signIn();
  await expect(page).toHaveURL(/#\/fenwa\/Colaborador\/Pessoal$/);
  await expect(screen(page, 'Pessoal')).toHaveAttribute('aria-current', 'page');
  const opened = page.context().waitForEvent('page');
  await area(page, 'Guia do colaborador').click();
  await expect((await opened).getByRole('heading')).toHaveText('Guia do colaborador');
  await expect(page.locator('.env-badge')).toHaveCount(0);

  await new Client(page, client.url.replace('acme', 'beta')).signIn();
  await expect(page.locator('.env-badge')).toHaveText('DEV');
  await expect(screen(page, 'Os meus dados')).toBeVisible();
  await expect(area(page, 'Guia do colaborador')).toHaveCount(0);
});
