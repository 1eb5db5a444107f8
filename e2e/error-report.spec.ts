import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { expect, test } from './support/journey';

test('a server error is reported without passwords, and never in a loop', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn();
  await page.locator('#auth-opts-user').click();
  await page.getByRole('menuitem', { name: /senha|password|palavra/i }).click();
  await page.locator('#auth-changepass-oldpassword').fill(SAMPLE_PASSWORD);
  await page.locator('#auth-changepass-newpassword').fill('Outro2segredo');
  await page.locator('#auth-changepass-checkpassword').fill('Outro2segredo');
  const submit = page.locator('#auth-changepass-submit');

  hr.disturb('changePass', { status: -1, text: 'ORA-00942: table or view does not exist' });
  await submit.click();
  await expect(client.message).toContainText(/Erro inesperado do sistema.*número 77/);
  const [{ body }] = hr.callsTo('errors/');
  expect(body).toMatchObject({ user: '7', stack: expect.stringContaining('codigo: "1007"') });
  expect(JSON.stringify(body)).not.toMatch(/segredo/i);

  hr.disturb('errors/', { http: 502 });
  await submit.click();
  await expect(client.message).toContainText('erro 502');
  // If the failed report were reported again and again, the bar would stay open.
  await expect(client.message).toBeHidden({ timeout: 20_000 });
  expect(hr.callsTo('errors/')).toHaveLength(2);
});
