import { DESKTOP, expect, PHONE, test } from './support/journey';

for (const device of [PHONE, DESKTOP]) {
  const build = `${device.source}-oracle`;

  test.describe(`the ${build} build`, () => {
    test.use({ ...device, build });

    test('signs in as its own kind of client, and opens a screen', async ({ client, page, hr }) => {
      await client.signIn('beatriz', 'fenwa/config');
      await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
      expect(hr.callsTo(`api/auth/acme/${device.source}/login`)).not.toEqual([]);
    });
  });
}
