import { DESKTOP, expect, PHONE, test } from './support/journey';

for (const device of [PHONE, DESKTOP]) {
  for (const services of ['oracle', 'node']) {
    const build = `${device.source}-${services}`;

    test.describe(`the ${build} build`, () => {
      test.use({ ...device, build });

      test('signs in as its own kind of client, and opens a screen', async ({
        client,
        page,
        hr,
      }) => {
        await client.signInByForm('beatriz', 'fenwa/config');
        await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
        const base = services === 'oracle' ? 'api/' : '';
        expect(hr.callsTo('login').at(-1)?.path).toBe(`${base}auth/acme/${device.source}/login`);
      });
    });
  }
}
