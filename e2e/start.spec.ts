import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { BUILD, expect, PHONE, test } from './support/journey';
import { gate } from './support/gate';
import { enterNativeShell } from './support/native-shell';
import { portal, button } from './support/controls';

const serverField = (page: Page) => page.getByRole('textbox', { name: 'Endereço do servidor' });
const themeLink = (page: Page) => page.locator('link[href*="assets/themes/"]');

async function saveServer(page: Page, address: string) {
  await serverField(page).fill(address);
  await button(page, 'Confirmar').click();
}

test.describe('a new phone app', () => {
  test.use({ ...PHONE, serverStored: false });

  test('asks for its server, refuses bad ones, and remembers the good one', async ({
    client,
    page,
    hr,
  }) => {
    await client.open();
    await expect(page.getByRole('heading', { name: 'Boas-vindas ao Tarvelo' })).toBeVisible();
    await client.expectAccessible();
    await page.getByRole('link', { name: 'Indicar o servidor' }).click();
    await expect(page.getByText('v3.20.0')).toBeVisible();
    await expect(button(page, 'Confirmar')).toBeHidden();
    await expect(page.getByRole('combobox')).toHaveCount(0);

    await saveServer(page, `${hr.url}nobody`);
    await expect(page.getByText('Servidor inválido')).toBeVisible();
    await client.expectAccessible();

    hr.beta.check.version = 299;
    await saveServer(page, `${hr.url}beta`);
    await expect(page.getByText('A versão do servidor está desatualizada')).toBeVisible();
    await expect(client.message).toContainText('Solicite a atualização');

    await serverField(page).fill(` ${hr.url.slice(0, -1)} `);
    await page.keyboard.press('Enter');
    await expect(button(page, 'Entrar')).toBeVisible();

    await client.signInByForm();
    expect(await page.evaluate(() => localStorage['server'])).toBe(hr.url);
  });

  test('reads its server from a QR code', async ({ client, page, hr }) => {
    const shell = await enterNativeShell(page);
    await client.open('config');

    await button(page, 'Ler código QR').click();
    await expect(button(page, 'Cancelar')).toBeFocused();
    await expect(serverField(page)).toBeHidden();
    await shell.emit('barcodesScanned', { barcodes: [{ rawValue: hr.url }] });

    await expect(serverField(page)).toHaveValue(hr.url);
    await expect(button(page, 'Cancelar')).toBeHidden();
    await expect.poll(() => shell.calls('BarcodeScanner.stopScan')).toHaveLength(1);
    await button(page, 'Confirmar').click();
    await expect(button(page, 'Entrar')).toBeVisible();
  });
});

test.describe('the phone app', () => {
  test.use(PHONE);

  test('started while its server is down, signs in once it is back', async ({
    client,
    page,
    hr,
  }) => {
    const restore = hr.disturb('', { drop: true });
    await client.open();
    await page.getByRole('link', { name: 'Alterar o servidor' }).click();
    await expect(serverField(page)).toHaveValue(hr.url);
    await page.getByRole('link', { name: 'Voltar' }).click();
    await expect(button(page, 'Entrar')).toBeVisible();

    restore();
    await client.submitSignIn();
    await expect(portal(page)).toBeVisible();
  });

  test('started without a network, says so and loads when it returns', async ({
    client,
    page,
    hr,
  }) => {
    const shell = await enterNativeShell(page, { 'Network.getStatus': { connected: false } });
    const restore = hr.disturb('', { drop: true });
    await client.open();
    await expect(page.getByRole('alertdialog', { name: 'Sem ligação!' })).toBeVisible();
    await expect(page.locator('kel-ng-auth-form')).toBeVisible();

    restore();
    await shell.emit('networkStatusChange', { connected: true });
    await expect(button(page, 'Entrar com conta da empresa')).toBeVisible();
    await expect(page.getByRole('alertdialog')).toBeHidden();
    await expect.poll(() => hr.callsTo('get_specs_json')).not.toEqual([]);
  });

  test('hides the splash; the back button steps back, then minimises', async ({ client, page }) => {
    const shell = await enterNativeShell(page);
    // Replace the blank page: in the app, no page comes before the client in the history.
    await page.evaluate((url) => location.replace(url), client.url);
    await expect(button(page, 'Entrar')).toBeVisible();
    await expect.poll(() => shell.calls('SplashScreen.hide')).toHaveLength(1);
    await page.getByRole('link', { name: 'Alterar o servidor' }).click();
    await expect(serverField(page)).toBeVisible();

    await shell.emit('backButton');
    await expect(button(page, 'Entrar')).toBeVisible();
    await shell.emit('backButton');
    await expect.poll(() => shell.calls('App.minimizeApp')).not.toHaveLength(0);
    await expect(button(page, 'Entrar')).toBeVisible();
  });

  test.describe('with a "node" server', () => {
    test.use({ services: 'node' });

    test('changes its server: the old one is left, the new one gets no token', async ({
      client,
      page,
      hr,
    }) => {
      const answer = (name: string) =>
        page.getByRole('dialog').getByRole('button', { name }).click();
      await client.signInByForm('beatriz', 'fenwa/config');
      await expect(themeLink(page)).toHaveAttribute('href', /kelbrant-theme/);

      await saveServer(page, `${hr.url}beta/`);
      await answer('Cancelar');
      await saveServer(page, `${hr.url}nobody/`);
      await answer('Confirmar');
      await expect(page.getByText('Servidor inválido')).toBeVisible();
      expect(hr.callsTo('logout')).toEqual([]);

      await saveServer(page, `${hr.url}beta/`);
      await answer('Confirmar');
      await expect(button(page, 'Entrar')).toBeVisible();
      expect(hr.callsTo('logout')).toMatchObject([{ org: 'acme', path: 'auth/acme/app/logout' }]);
      expect(hr.acme.sessions.size).toBe(0);
      const foreign = hr.calls.filter(
        (call) => call.org === 'beta' || call.path.includes('nobody'),
      );
      expect(foreign.filter((call) => call.authorization)).toEqual([]);

      await client.submitSignIn();
      await expect(portal(page)).toBeVisible();
      expect(hr.beta.sessions.size).toBe(1);
      await expect(themeLink(page)).toHaveAttribute('href', /beta-theme/);
    });
  });
});

test.describe('the browser build', () => {
  test('takes organisation and theme from its path, and keeps the settings closed', async ({
    client,
    page,
  }) => {
    const primary = () =>
      page.evaluate(() => getComputedStyle(document.body).getPropertyValue('--mat-sys-primary'));
    await client.open('config');
    await expect(page).toHaveURL(/acme\/#\/login$/);
    const ours = await primary();

    await page.goto(client.url.replace('acme/', 'beta#/auth'));
    await expect(page).toHaveURL(/beta\/#\/login$/);
    await expect.poll(primary).not.toBe(ours);
  });

  test('opens while its server is too old or down, and goes on once it works', async ({
    client,
    page,
    hr,
  }) => {
    hr.acme.check.version = 299;
    await client.open('fenwa/config');
    await expect(page.getByRole('heading', { name: 'Servidor indisponível' })).toBeVisible();
    await expect(client.message).toContainText('actualizada para a 300 ou maior');
    await client.expectAccessible();

    hr.acme.check.version = 300;
    const restore = hr.disturb('', { drop: true });
    // The configuration file fails too, as it often comes from the same machine as the HR server.
    await page.route('**/config_acme.json', (request) => request.abort(), { times: 1 });
    await button(page, 'Tentar de novo').click();
    await expect(page.getByText('O servidor continua indisponível.')).toBeVisible();

    restore();
    await button(page, 'Tentar de novo').click();
    await client.submitSignIn();
    await expect(portal(page)).toBeVisible();
  });

  test('steps back while its server is down, and goes on from there', async ({
    client,
    page,
    hr,
  }) => {
    await client.signIn('beatriz', 'fenwa/Despesas/Viagens');
    await client.open('fenwa/profile');
    await expect(page).toHaveURL(/profile$/);
    const restore = hr.disturb('', { http: 503 });
    await page.reload();
    const notice = page.getByRole('heading', { name: 'Servidor indisponível' });
    await expect(notice).toBeVisible();
    await page.goBack();
    restore();
    await button(page, 'Tentar de novo').click();
    await expect(portal(page)).toBeVisible();
    await expect(page).toHaveURL(/Viagens$/);
  });

  test('requests its configuration while its script loads, under the documented policy', async ({
    client,
    page,
    hr,
  }) => {
    const files: string[] = [];
    page.on('request', (request) => files.push(request.url().replace(client.url, '')));
    const script = gate();
    await page.route('**/main*.js', (route) => script.delay.then(() => route.continue()));
    const response = await page.goto(client.url, { waitUntil: 'commit' });
    await expect.poll(() => files).toContain('config_acme.json');
    script.open();
    await expect(button(page, 'Entrar')).toBeVisible();

    expect(files.filter((file) => file.startsWith('config'))).toHaveLength(1);
    const policy = response?.headers()['content-security-policy'] ?? '';
    const behindOwnHost = policy.replaceAll(` ${new URL(hr.url).origin}`, '');
    expect(readFileSync('docs/operating.md', 'utf8')).toContain(`"${behindOwnHost}"`);
  });

  test('loads the portal during the session check, but only for a returning user', async ({
    client,
    page,
    hr,
  }) => {
    let code = '';
    page.on('request', (request) => {
      const file = request.url().replace(client.url, '');
      if (file.endsWith('.js')) code += readFileSync(`dist/${BUILD}/${file}`, 'utf8');
    });
    const hasCome = () => {
      return ['app-suite-mobile', 'identificacao-view-mobile'].filter((name) =>
        code.includes(name),
      );
    };
    await client.open();
    await expect(button(page, 'Entrar')).toBeVisible();
    expect(hasCome()).toEqual([]);
    await client.submitSignIn();
    await expect(page.locator('identificacao-view-mobile')).toBeVisible();

    await page.goto('about:blank');
    code = '';
    const check = gate();
    hr.disturb('login', { delay: check.delay });
    await client.open();
    await expect.poll(hasCome).toHaveLength(2);
    check.open();
    await expect(page.locator('identificacao-view-mobile')).toBeVisible();
  });

  test('needs no further file to say that the connection has gone', async ({ client, page }) => {
    await client.open();
    await expect(button(page, 'Entrar')).toBeVisible();
    await page.route('**', (request) => request.abort());
    await client.submitSignIn();
    await expect(client.message).toContainText('Não foi possível contactar o servidor');
    await client.expectAccessible();
  });

  test('changes the language, and waits out a lost network', async ({ client, page, context }) => {
    await client.signInByForm('beatriz', 'fenwa/config');
    await page.getByRole('combobox', { name: 'Idioma' }).click();
    await page.getByRole('option', { name: 'English' }).click();
    await client.expectAccessible();
    await button(page, 'Confirmar').click();
    await expect(page.getByRole('combobox', { name: 'Language' })).toHaveText('English');
    await expect(page.locator('html')).toHaveAttribute('lang', 'en');

    const notice = page.getByRole('alertdialog', { name: 'No connection' });
    await context.setOffline(true);
    await expect(notice).toBeVisible();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Escape');
    await client.expectAccessible();
    await expect(notice).toBeVisible();
    await context.setOffline(false);
    await expect(notice).toBeHidden();
  });

  test('opened at an address that leads nowhere, begins at the sign-in or the first screen', async ({
    client,
    page,
  }) => {
    await client.open('fenwa/Despesas/Nada');
    await expect(button(page, 'Entrar')).toBeVisible();
    await client.signIn('beatriz', 'fenwa/Nada');
    await expect(page).toHaveURL(/Colaborador\/Pessoal$/);
  });

  test('stays where it is when an address leads nowhere', async ({ client, page }) => {
    await client.signInByForm('beatriz', 'fenwa/config');
    await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
    await client.open('fenwa/nowhere');
    await expect(page).toHaveURL(/fenwa\/config$/);
    await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
    await expect(client.message).toBeHidden();
    await expect(serverField(page)).toBeHidden();
  });
});
