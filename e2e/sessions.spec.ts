import type { Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { Client, expect, test } from './support/journey';

const signInPage = (page: Page) => page.locator('kel-ng-auth-login');
const userButton = (page: Page) => page.locator('#auth-opts-user');

async function submit(page: Page, user: string, password = SAMPLE_PASSWORD) {
  await page.locator('#auth-form-username').fill(user);
  await page.locator('#auth-form-password').fill(password);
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

    test('a server that is restarting or in maintenance does not count as a refusal', async ({
      client,
      page,
      hr,
    }) => {
      await client.open();
      const start = hr.disturb('login', { http: 404 });
      await submit(page, 'beatriz');
      await expect(client.message).toContainText('Não foi possível contactar o servidor');
      start();
      await submit(page, 'beatriz');
      await expect(userButton(page)).toHaveAccessibleName(/Beatriz/);

      const resume = hr.disturb('login', { status: 0, text: 'Em manutenção até às 9h' });
      await page.reload();
      await expect(page.getByRole('alertdialog')).toContainText('Em manutenção até às 9h');
      resume();
      await page.getByRole('button', { name: 'Tentar de novo' }).click();
      await expect(userButton(page)).toHaveAccessibleName(/Beatriz/);
    });

    test('a reload during a switch of user ends with the new user', async ({
      client,
      page,
      hr,
    }) => {
      const [login, entry, path, method] =
        services === 'oracle'
          ? ['alice', '#auth-opts-user-super', 'superUser', 'POST']
          : ['sofia', '#auth-opts-assessoriar', 'assessoria/user', 'PUT'];
      await client.signIn(login);
      await userButton(page).click();
      await page.locator(entry).click();
      await page.getByRole('dialog').getByRole('combobox').fill('man');
      await page.getByRole('option', { name: 'Manuel' }).click();
      let goOn!: () => void;
      hr.disturb(path, { method, delay: new Promise<void>((resolve) => (goOn = resolve)) });
      await page.getByRole('dialog').locator('[type=submit]').click();
      await expect.poll(() => hr.callsTo(path).some((call) => call.method === method)).toBe(true);
      await page.reload();
      await expect(page.getByRole('alertdialog')).toContainText('A mudar de utilizador');
      goOn();
      await expect(userButton(page)).toHaveAccessibleName(/Manuel/);
    });
  });
}

for (const [services, reply] of [
  ['oracle', { drop: true }],
  ['oracle', { http: 404 }],
  ['node', { http: 502 }],
] as const) {
  test.describe(`${services}, a sign-out that gets ${JSON.stringify(reply)}`, () => {
    test.use({ services });

    test('shows nobody the old session, and lets people sign in after it has succeeded', async ({
      client,
      page,
      hr,
    }) => {
      const provider = (name: string) => page.getByRole('link', { name });
      await client.open();
      await page.locator('#auth-form-idp1').click();
      await provider('Beatriz Modelo').click();
      await expect(userButton(page)).toHaveAccessibleName(/Beatriz/);
      const mend = hr.disturb('logout', reply);
      await signOut(page);

      await submit(page, 'manuel', 'Errada1');
      await expect(client.message).toBeVisible();
      await page.reload();
      await expect(signInPage(page)).toBeVisible();

      await page.locator('#auth-form-idp1').click();
      await expect(client.message).toContainText('sessão anterior ainda está aberta');
      await expect(signInPage(page)).toBeVisible();

      mend();
      await page.locator('#auth-form-idp1').click();
      await provider('Rui Maquete').click();
      await expect(userButton(page)).toHaveAccessibleName(/Rui/);
      await page.reload();
      await expect(userButton(page)).toHaveAccessibleName(/Rui/);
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

test('after a lost session, what was typed is still there for its author, and for nobody else', async ({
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
  await expect(note).toBeVisible();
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

test('an expired password can be changed over an open form, and with another tab open', async ({
  client,
  page,
  context,
  hr,
}) => {
  await client.signInByForm('beatriz', 'fenwa/Amostras/Exemplo');
  await page.getByRole('button', { name: 'Deixar uma nota' }).click();
  await page.getByRole('textbox', { name: 'Nota' }).fill('De férias em agosto');
  hr.acme.sessions.clear();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await submit(page, 'tiago');
  const old = page.locator('#auth-changepass-oldpassword');
  await old.fill(SAMPLE_PASSWORD);
  await page.locator('#auth-changepass-newpassword').fill('Nova123');
  await page.locator('#auth-changepass-checkpassword').fill('Nova123');

  const second = await context.newPage();
  await new Client(second, client.url).open();
  await expect(signInPage(second)).toBeVisible();
  await page.locator('#auth-changepass-submit').click();
  await expect(old).toBeHidden();
  await submit(page, 'tiago', 'Nova123');
  await expect(userButton(page)).toHaveAccessibleName(/Tiago/);
});

test('a changed form waits for its author, who signs in again through a provider', async ({
  client,
  page,
  context,
  hr,
}) => {
  hr.acme.person('1008')?.assists.push('1003');
  await client.signInByForm('rui');
  const second = await context.newPage();
  await new Client(second, client.url).open();
  await page.getByRole('tab', { name: 'Endereços' }).click();
  await page.getByRole('switch').click();
  await page.getByLabel('Extensão').fill('77');

  await userButton(second).click();
  await second.locator('#auth-opts-assessoriar').click();
  await second.getByRole('dialog').getByRole('combobox').fill('man');
  await second.getByRole('option', { name: 'Manuel' }).click();
  await second.getByRole('dialog').locator('[type=submit]').click();
  await expect(userButton(second)).toHaveAccessibleName(/Manuel/);

  await expect(page.locator('#loginDialog')).toContainText('Noutro separador');
  // `rgb(…)` and not `rgba(…)`: the backdrop is opaque, so nobody else can read the form below it.
  await expect(page.locator('.cdk-overlay-backdrop')).toHaveCSS('background-color', /^rgb\(/);
  await expect(page.getByLabel('Extensão')).toBeHidden();
  const opened = context.waitForEvent('page');
  await page.locator('#auth-form-idp1').click();
  await (await opened).getByRole('link', { name: 'Rui Maquete' }).click({ noWaitAfter: true });
  await expect(page.locator('#loginDialog')).toBeHidden();
  await page.locator('#float-action-button').click();
  await expect(page.locator('view-mode-switch .pending')).toBeVisible();
  await expect(userButton(second)).toHaveAccessibleName(/Rui/);
});
