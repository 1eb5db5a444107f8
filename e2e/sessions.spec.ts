import type { Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { Client, expect, test } from './support/journey';

const signInPage = (page: Page) => page.locator('kel-ng-auth-login');
const userButton = (page: Page) => page.locator('#auth-opts-user');

async function submit(page: Page, user: string) {
  await page.locator('#auth-form-username').fill(user);
  await page.locator('#auth-form-password').fill(SAMPLE_PASSWORD);
  await page.locator('#auth-form-submit').click();
}

async function signOut(page: Page) {
  await userButton(page).click();
  await page.getByRole('menuitem').last().click();
  await expect(signInPage(page)).toBeVisible();
}

for (const services of ['oracle', 'node'] as const) {
  test.describe(services, () => {
    test.use({ services });

    test('a sign-out that never arrives holds through a reload, and in the other tab', async ({
      client,
      page,
      context,
      hr,
    }) => {
      await client.signInByForm('beatriz');
      const second = await context.newPage();
      await new Client(second, client.url).open();
      await expect(userButton(second)).toHaveAccessibleName(/Beatriz/);

      const mend = hr.disturb('logout', { drop: true });
      await signOut(second);
      await expect(signInPage(page)).toBeVisible();
      await second.reload();
      await expect(signInPage(second)).toBeVisible();

      mend();
      await submit(second, 'manuel');
      await expect(userButton(second)).toHaveAccessibleName(/Manuel/);
      await page.reload();
      await expect(userButton(page)).toHaveAccessibleName(/Manuel/);
    });
  });
}

test.describe('node', () => {
  test.use({ services: 'node' });

  test('two organisations on one host keep their own sessions', async ({ client, page, hr }) => {
    await client.signInByForm('beatriz');
    await page.goto(client.url.replace('/acme/', '/beta/'));
    await expect(signInPage(page)).toBeVisible();
    expect(hr.calls.filter((call) => call.org === 'beta' && call.authorization)).toEqual([]);
    await client.open();
    await expect(userButton(page)).toHaveAccessibleName(/Beatriz/);
  });
});

test('what was typed outlives a lost session for its author, and for nobody else', async ({
  client,
  page,
  hr,
}) => {
  const note = page.getByRole('textbox', { name: 'Nota' });
  const send = page.getByRole('button', { name: 'Confirmar' });
  async function loseSessionAtSave() {
    await page.getByRole('button', { name: 'Deixar uma nota' }).click();
    await note.fill('De férias em agosto');
    hr.acme.sessions.clear();
    await send.click();
    await expect(page.locator('#loginDialog')).toContainText('A sessão terminou');
  }

  await client.signInByForm('beatriz', 'fenwa/Amostras/Exemplo');
  await loseSessionAtSave();
  await client.expectAccessible();
  await submit(page, 'beatriz');
  await expect(page.locator('#loginDialog')).toBeHidden();
  await expect(note).toHaveValue('De férias em agosto');
  await send.click();
  await expect(note).toBeHidden();

  await loseSessionAtSave();
  await submit(page, 'manuel');
  await expect(userButton(page)).toHaveAccessibleName(/Manuel/);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
