import { fieldOverridesOf, messageOverridesOf } from '../hr-server/data/field-rules';
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { expect, PHONE, test } from './support/journey';

for (const services of ['oracle', 'node'] as const) {
  test.describe(services, () => {
    test.use({ ...PHONE, services });

    test("an organisation's own words replace the shipped ones, in each language", async ({
      page,
      client,
      hr,
    }) => {
      fieldOverridesOf(hr.acme)['Tarvelo'] = {
        loginBtn: { label: { pt: 'Aceder', en: 'Go in' } },
        servidor: { label: { pt: 'Portal dos RH', en: 'HR portal' } },
      };
      messageOverridesOf(hr.acme).push({
        type: 'required',
        errorMessage: { pt: 'Falta isto.', en: 'This is missing.' },
      });

      await client.open();
      await expect(page.getByRole('button', { name: 'Aceder' })).toBeVisible();

      await client.signIn('emma', 'fenwa/config');
      const server = page.getByRole('textbox', { name: 'HR portal' });
      await server.clear();
      await server.blur();
      await expect(page.getByText('This is missing.')).toBeVisible();
    });
  });
}

test('only an administrator changes value lists and parameters', async ({ request, hr }) => {
  const api = `${hr.url}api/`;
  const send = async (method: string, path: string, data?: object) =>
    (await request.fetch(api + path, { method, data })).json();
  const signIn = (user: string) =>
    send('POST', 'auth/acme/app/login', { user, password: SAMPLE_PASSWORD });
  const domain = 'domains/acme/app/en/domain/SIM_NAO';
  const mask = 'parameters/acme/app/en/parameter/FW_DATE_MASK';
  const maybe = { value: 'T', enabled: 'S', meaning: 'Maybe' };

  await signIn('beatriz');
  expect((await send('POST', `${domain}/values/value`, maybe)).status).toBe(0);
  expect((await send('PUT', `${mask}/values`, [{ valor: 'yy' }])).status).toBe(0);

  await signIn('alice');
  const { id } = await send('POST', `${domain}/values/value`, maybe);
  await send('PUT', `${domain}/values/value/${id}`, { enabled: 'N', meaning: 'Perhaps' });
  await send('PUT', `${mask}/values`, [{ valor: 'dd/mm/yyyy' }]);
  expect((await send('GET', domain)).message[0].values).toMatchObject([
    { meaning: 'Yes' },
    { meaning: 'No' },
    { value: 'T', meaning: 'Perhaps', enabled: 'N' },
  ]);
  expect((await send('GET', `${mask}/value`)).message[0].valor).toBe('dd/mm/yyyy');
});

test("only an administrator edits an app's configuration, which its clients then get", async ({
  request,
  hr,
}) => {
  const app = 'ui/acme/web/config/app/Quiosque';
  const send = async (method: string, path: string, options = {}) =>
    (await request.fetch(`${hr.url}api/${path}`, { method, ...options })).json();
  const signIn = (user: string) =>
    send('POST', 'auth/acme/web/login', { data: { user, password: SAMPLE_PASSWORD } });
  const sendLogo = (mimeType: string) =>
    send('PUT', `${app}/logo`, {
      multipart: { file: { name: 'logo', mimeType, buffer: Buffer.from(mimeType) } },
    });
  const read = (path: string) => request.get(hr.url + path);

  await signIn('beatriz');
  expect((await send('POST', app, { data: {} })).status).toBe(0);

  await signIn('alice');
  await read('fw_ui_json.set_ui_config_json?pv_app_name=Ponto&pv_client=acme');
  expect((await send('POST', app, { data: {} })).message[0].theme).toBe('kelbrant-theme');
  await send('PUT', app, { data: { theme: 'beta-theme' } });
  expect((await send('POST', app, { data: {} })).status).toBe(0);
  expect((await send('PUT', `${app}/sync`, { data: {} })).message[0].theme).toBe('beta-theme');
  expect((await sendLogo('image/png')).status).toBe(1);
  expect((await sendLogo('image/gif')).status).toBe(0);

  const [all] = (await send('GET', 'ui/acme/web/config/json')).message;
  expect(Object.keys(all)).toEqual(['Tarvelo', 'Ponto', 'Quiosque']);
  const { message } = await (await read('ui/acme/web/json/app/Quiosque')).json();
  expect(message[0].theme).toBe('beta-theme');
  expect(await (await read(`${app}/logo`)).text()).toBe('image/png');
});
