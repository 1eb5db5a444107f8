import type { Page } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { DESKTOP, expect, PHONE, test, type Client } from './support/journey';
import { portal } from './support/controls';

const signInPage = (page: Page) => page.locator('kel-ng-auth-login');

async function submit(page: Page, user: string, password = SAMPLE_PASSWORD) {
  await page.locator('#auth-form-username').fill(user);
  await page.locator('#auth-form-password').fill(password);
  await page.locator('#auth-form-submit').click();
}

async function changePassword(page: Page, old: string, next: string) {
  await page.locator('#auth-changepass-oldpassword').fill(old);
  await page.locator('#auth-changepass-newpassword').fill(next);
  await page.locator('#auth-changepass-checkpassword').fill(next);
  // Don't press Enter: until the button is rendered as enabled, that does nothing.
  await page.getByRole('dialog').getByRole('button', { name: 'Confirmar' }).click();
}

for (const [device, options, services] of [
  ['desktop', DESKTOP, 'oracle'],
  ['desktop', DESKTOP, 'node'],
  ['phone', PHONE, 'oracle'],
  ['phone', PHONE, 'node'],
] as const) {
  test.describe(`${device}, ${services}`, () => {
    test.use({ ...options, services });

    /** Clicks an action of the user menu. On a phone, these are on the profile page. */
    async function choose(page: Page, id: string) {
      if (device === 'phone') await page.goto(page.url().replace(/#.*/, '#/fenwa/profile'));
      else await page.locator('#auth-opts-user').click();
      await page.locator(`#auth-opts-${id}`).click();
    }

    async function expectToBe(page: Page, name: string) {
      await expect(page.locator('#auth-opts-user')).toHaveAccessibleName(new RegExp(name));
    }

    async function pick(client: Client, typed: string, option: string) {
      const dialog = client.page.getByRole('dialog');
      await dialog.getByRole('combobox').fill(typed);
      await expect(client.page.getByRole('option')).toHaveText([new RegExp(option)]);
      await client.page.getByRole('option').click();
      await client.expectAccessible();
      await dialog.locator('[type=submit]').click();
    }

    test('a wrong password, a server that is down, a sign-in that lasts, a sign-out', async ({
      client,
      page,
      hr,
    }) => {
      await client.open('auth');
      await expect(page.locator('#auth-form-idp1')).toBeVisible();
      await client.expectAccessible();

      await submit(page, 'beatriz', 'Errada1');
      await expect(client.message).toContainText(
        services === 'node' ? 'errados' : 'não correspondem',
      );
      await expect(page.locator('#auth-form-password')).toHaveAttribute('aria-invalid', 'true');

      const mend = hr.disturb('login', { drop: true });
      await submit(page, 'beatriz');
      await expect(client.message).toContainText('Não foi possível contactar o servidor');
      mend();
      await page.locator('#auth-form-submit').click();
      await expectToBe(page, 'Beatriz Modelo');

      await client.open('login');
      await expect(page).toHaveURL(/fenwa/);
      await client.open('fenwa/GestaoTempo/Ferias');
      const restore = hr.disturb('', { http: 503 });
      await page.reload();
      const tryAgain = page.getByRole('button', { name: 'Tentar de novo' });
      await expect(tryAgain).toBeVisible();
      restore();
      await tryAgain.click();
      await expectToBe(page, 'Beatriz Modelo');
      await expect(page).toHaveURL(/Ferias$/);

      await page.locator('#auth-opts-user').click();
      await client.expectAccessible();
      await page.keyboard.press('End');
      await page.keyboard.press('Enter');
      await expect(signInPage(page)).toBeVisible();
      await expect.poll(() => hr.acme.sessions.size).toBe(0);
    });

    test('an expired password lets nobody in until it is changed', async ({ client, page, hr }) => {
      await client.open();
      await submit(page, 'tiago');
      await page.locator('#auth-changepass-cancel').click();
      await expect.poll(() => hr.acme.sessions.size).toBe(0);
      await expect(page.locator('#auth-form-submit')).toBeVisible();

      await submit(page, 'tiago');
      await changePassword(page, 'Errada1', 'Nova123');
      await expect(client.message).toContainText('A senha antiga não está certa');
      await client.expectAccessible();
      await changePassword(page, SAMPLE_PASSWORD, 'Nova123');
      await expect(page.getByRole('dialog')).toBeHidden();

      await submit(page, 'tiago', 'Nova123');
      await expectToBe(page, 'Tiago Molde');
    });

    test('an administrator acts as another user, and comes back after a reload', async ({
      client,
      page,
    }) => {
      await client.signInByForm('alice');
      await choose(page, 'user-super');
      await pick(client, 'rui', '1008 - Rui Maquete');
      await expectToBe(page, 'Rui Maquete');

      await page.reload();
      await choose(page, 'user-unsuper');
      await expectToBe(page, 'Alice Padrão');
      await client.expectAccessible();
    });

    test('an assistant acts for a manager, and comes back', async ({ client, page, hr }) => {
      await client.signInByForm('sofia');
      await choose(page, 'assessoriar');
      await pick(client, 'man', 'Manuel Figurante');
      await expectToBe(page, device === 'phone' ? 'Manuel' : 'Manuel.*Assessoria');

      await choose(page, 'assessoria-exit');
      await expectToBe(page, 'Sofia Minuta');
      expect(hr.callsTo('errors/')).toEqual([]);
    });

    test('signing in through a provider', async ({ client, page }) => {
      await client.open();
      const opened = device === 'phone' ? page.waitForEvent('popup') : page;
      await page.locator('#auth-form-idp1').click();
      const provider = await opened;
      if (device === 'phone') {
        // A phone may close the app while its user is on the provider's page.
        await page.reload();
        await expect(page.locator('#auth-form-idp1')).toBeVisible();
      }
      await provider.getByRole('link', { name: 'Rui Maquete' }).click({ noWaitAfter: true });
      await expectToBe(page, 'Rui Maquete');
    });
  });
}

for (const withoutSession of ['lost', 'error', 'nobody'] as const) {
  test(`a lost session leads to the sign-in once (session check: ${withoutSession})`, async ({
    client,
    page,
    hr,
  }) => {
    hr.acme.withoutSession = withoutSession;
    await client.open('fenwa');
    await submit(page, 'alice');
    await page.locator('#auth-opts-user').click();
    await expect(page.locator('#auth-opts-user-super')).toBeVisible();

    const checks = hr.callsTo('/login').length;
    hr.disturb('web/users', { body: { status: 0, id: 401, message: ['Missing authentication'] } });
    await page.locator('#auth-opts-user-super').click();
    await expect(signInPage(page)).toContainText('A sessão terminou');
    await expect(page.locator('mat-dialog-container')).toHaveCount(0);

    await submit(page, 'alice');
    await expect(portal(page)).toBeVisible();
    expect(
      hr
        .callsTo('/login')
        .slice(checks)
        .map(({ method }) => method),
    ).toEqual(['POST']);
  });
}

test.describe('phone', () => {
  test.use(PHONE);

  test('started while its server was down, it signs in once the server is back', async ({
    client,
    page,
    hr,
  }) => {
    const mend = hr.disturb('', { drop: true });
    await client.open();
    await submit(page, 'beatriz');
    await expect(client.message).toContainText('Não foi possível contactar o servidor');
    await expect(page.locator('#auth-form-submit')).toBeVisible();

    mend();
    await submit(page, 'beatriz', 'Errada1');
    await expect(page.locator('#auth-form-idp1')).toBeVisible();
    await submit(page, 'beatriz');
    await expect(portal(page)).toBeVisible();
  });
});
