import { Client, expect, test } from './support/journey';

// With a "node" server, the chatbot's first request must already contain the session's token.
test.use({ services: 'node' });
// The chatbot's address begins with `api`, which the configuration of a "node" server lacks.
test.beforeEach(({ hr }) => void (hr.acme.uiConfig['api'] = hr.url));

test('the user can talk to the chatbot if the build has turned it on', async ({
  client,
  page,
  hr,
}) => {
  await new Client(page, `${client.url}?chatbot`).signIn();
  await page.getByRole('button', { name: 'Assistente' }).click();
  const log = page.getByRole('log');
  const send = async (text: string) => {
    await page.getByRole('textbox', { name: 'Escreva a sua pergunta' }).fill(text);
    await page.keyboard.press('Enter');
  };
  await expect(log).toContainText('Olá, Beatriz Modelo.');

  hr.disturb('resposta', { status: 0, text: 'Assistente ocupado.', times: 1 });
  await send('Férias & folgas');
  await expect(client.message).toContainText('Assistente ocupado.');
  await expect(log).not.toContainText('A escrever');
  expect(hr.callsTo('resposta/conversa-7')[0].body).toEqual({
    mensagem: 'F%C3%A9rias%20%26%20folgas',
    userId: 7,
  });

  await send('!help');
  await expect(log).toContainText('Commands:');
  await send('show !EXAMPLES');
  await expect(log).toContainText('Just some route example!');
  await log.getByRole('button', { name: 'Seguinte' }).first().click();
  await expect(log.getByRole('button', { name: 'Action 3' })).toBeInViewport();
  await client.expectAccessible();

  await log.getByRole('button', { name: 'Os meus dados' }).click();
  await log.getByRole('link', { name: 'Abrir o perfil' }).click();
  await expect(page).toHaveURL(/fenwa\/profile/);
  await expect(log).toBeHidden();
});

test('without its server the chatbot is offline', async ({ client, page, hr }) => {
  hr.disturb('estado', { http: 500 });
  await new Client(page, `${client.url}?chatbot`).signIn();
  await page.getByRole('button', { name: 'Assistente' }).click();
  await expect(page.getByText('Indisponível')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Enviar' })).toBeDisabled();
});
