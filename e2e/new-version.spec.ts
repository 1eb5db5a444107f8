import type { Page } from '@playwright/test';
import { button, portal } from './support/controls';
import { expect, test } from './support/journey';

/** Simulates a new version on the web server: the files have new names, the old ones are gone. */
async function putUpNewVersion(page: Page): Promise<void> {
  await page.route(/\/$|\.js$/, async (route) => {
    const address = route.request().url();
    if (address.endsWith('.js') && !address.includes('-new-'))
      return route.fulfill({ status: 404 });
    const response = await route.fetch({ url: address.replace('-new', '') });
    const body = (await response.text()).replace(/(main|chunk)(?=-[\w-]+\.js)/g, '$&-new');
    await route.fulfill({ response, body });
  });
}

// Without this permission, a page that `page.route` provides couldn't call a local server.
test.use({ permissions: ['local-network-access'] });

test('a page left open while a new version was put up says so, and loads it', async ({
  client,
  page,
  hr,
}) => {
  await client.open();
  await expect(button(page, 'Entrar')).toBeVisible();
  await putUpNewVersion(page);
  await client.submitSignIn();

  await expect(client.message).toContainText('Há uma nova versão da aplicação');
  await client.expectAccessible();
  expect(hr.callsTo('errors/')).toEqual([]);
  await button(page, 'Recarregar').click();
  await expect(portal(page)).toBeVisible();
  // The test may end while the client loads the code of other screens. That must not make it fail.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});
