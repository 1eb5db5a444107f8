import type { Page } from '@playwright/test';
import { expect, PHONE, test } from './support/journey';

test('title and focus follow a visit from sign-in to sign-out', async ({ client, page }) => {
  const main = page.getByRole('main');
  await client.signInByForm('rui');
  await expect(page).toHaveTitle('Identificação · Pessoal · Colaborador · Tarvelo');
  await expect(main).toBeFocused();
  await expect(main).toHaveAccessibleName('Identificação');

  await page.getByRole('tab', { name: 'Endereços' }).click();
  await page.getByRole('switch').click();
  await page.getByRole('textbox', { name: 'Extensão' }).fill('77');
  await page.locator('#float-action-button').press('Enter');
  await expect(page.locator('view-mode-switch .pending')).toBeVisible();
  await expect(main).toBeFocused();

  await client.open('fenwa/config');
  await expect(page).toHaveTitle('Configurações · Tarvelo');
  await page.getByRole('combobox', { name: 'Idioma' }).click();
  await page.getByRole('option', { name: 'English' }).click();
  await page.getByRole('button', { name: 'Confirmar' }).press('Enter');
  await expect(page).toHaveTitle('Settings · Tarvelo');
  await expect(page.getByRole('combobox', { name: 'Language' })).toBeVisible();
  await expect(main).toBeFocused();

  await client.open('fenwa/Colaborador/Pessoal');
  await expect(page).toHaveTitle('Identification · Personal · Employee · Tarvelo');
  await expect(main).toContainText(/Date of birth\s*01-12-1990 \(\d+\syears\)/);

  await page.locator('#auth-opts-user').click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect(page).toHaveTitle('Sign in · Tarvelo');
  await expect(main).toBeFocused();
  await expect(main).toHaveAccessibleName('Sign in');
});

test('a new screen takes the focus under its own name, not that of the one before', async ({
  client,
  page,
}) => {
  await client.signIn('beatriz', 'fenwa/Despesas/Relatorio');
  const main = page.getByRole('main');
  await main.evaluate((it) => (it.onfocus = () => (it.dataset['heard'] ??= it.ariaLabel!)));
  await page.locator('summary-card button').first().press('Enter');
  await expect(main).toHaveAttribute('data-heard', 'Despesa');
});

test('a new screen is read out once, by its own name, and the text is then removed', async ({
  client,
  hr,
  page,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/config');
  const spoken = page.locator('.cdk-live-announcer-element');
  await expect(spoken).toHaveText('Configurações');
  await spoken.evaluate((it) => {
    const said = () => (it.dataset['said'] = (it.dataset['said'] ?? '') + it.textContent);
    new MutationObserver(said).observe(it, { childList: true });
  });
  // Delay the view. Until it arrives, the screen has the name of its menu entry, which must not be
  // read out.
  hr.disturb('get_specs_json', { delay: 500 });
  await page.getByRole('button', { name: 'Colaborador', exact: true }).press('Enter');
  await expect(spoken).toHaveAttribute('data-said', 'Identificação');
  await page.goBack();
  await expect(spoken).toHaveAttribute('data-said', 'IdentificaçãoConfigurações');
  await page.clock.fastForward(10_000);
  await expect(spoken).toBeEmpty();
});

/** What is cut off, runs into its neighbour, or makes the user scroll sideways. */
const misfits = (page: Page) =>
  page.evaluate(() => {
    const all = (selector: string) =>
      [...document.querySelectorAll(selector)].filter((it) => it.checkVisibility());
    const spills = (part: Element) => {
      const inner = part.getBoundingClientRect();
      const outer = part.closest('mat-form-field')!.getBoundingClientRect();
      return inner.top < outer.top || inner.bottom > outer.bottom + 1;
    };
    return [
      ...all('mat-label, mat-error').filter(spills),
      // `.kel-format` are the boxes of dates and times: they cut off a value that is too long.
      ...all('html, main, .left > *, .scroll-pane, mat-dialog-content, .kel-format').filter(
        (it) => it.scrollWidth > it.clientWidth,
      ),
    ].map((it) => `${it.localName}: ${it.textContent.slice(0, 40) || it.id}`);
  });

test.describe('a phone with its text at 200 %', () => {
  test.use(PHONE);

  test('fields and lines grow, and nothing scrolls sideways', async ({ client, page }) => {
    const expectFit = () => expect.poll(() => misfits(page)).toEqual([]);
    const browser = await page.context().newCDPSession(page);
    await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
    await client.signIn('manuel');
    await page.getByRole('switch').click();
    await expect(page.getByRole('textbox', { name: 'Nome', exact: true })).toBeVisible();
    await expectFit();

    await page.locator('#toolbar-primary-nav-toggle').tap();
    await expect(page.getByRole('link', { name: 'Pessoal' })).toBeInViewport({ ratio: 1 });
    await expectFit();
    await page.locator('#toolbar-primary-nav-toggle').tap();

    await client.open('fenwa/GestaoTempo/Ferias');
    await expect(page.getByRole('grid')).toBeVisible();
    await expectFit();

    await client.open('fenwa/profile');
    await page.getByRole('button', { name: 'Alterar senha' }).click();
    await page.locator('#auth-changepass-newpassword').fill('fraquinha');
    await expect(page.getByText('Inclua uma maiúscula')).toBeVisible();
    await expectFit();
    await page.keyboard.press('Escape');

    await client.open('fenwa/Amostras/Pedidos');
    await page.getByRole('button', { name: 'Trabalho suplementar' }).click();
    await expect(page.getByRole('combobox', { name: 'Hora de fim' })).toHaveValue('20:00');
    await expectFit();
    // The next test would reuse this page with its text size.
    await page.close();
  });
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the selected tab shows its whole label, between the arrow buttons', async ({
    client,
    page,
  }) => {
    await client.signIn('beatriz');
    const tabs = page.getByRole('tab');
    await tabs.first().click();
    for (const tab of (await tabs.all()).slice(1)) {
      // Playwright's own click would first scroll the tab into view.
      await tab.dispatchEvent('click');
      await expect(tab).toHaveAttribute('aria-selected', 'true');
      await expect(tab).toBeInViewport({ ratio: 0.98 });
    }
  });
});
