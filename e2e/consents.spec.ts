import type { Page } from '@playwright/test';
import { readSheet } from 'read-excel-file/node';
import { consentsOf } from '../hr-server/areas/consents/questions';
import { expect, PHONE, test } from './support/journey';

const MINE = 'fenwa/Amostras/Consentimentos';
const ADMIN = 'fenwa/Amostras/Perguntas';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const toggle = (page: Page, name: RegExp) => page.getByRole('switch', { name });
const question = (page: Page, text: string) => page.locator('.question', { hasText: text });

test.describe('on a phone, with a "node" server', () => {
  test.use({ ...PHONE, services: 'node' });

  test('a given and a withdrawn consent are saved, and hostile HTML does nothing', async ({
    page,
    client,
  }) => {
    await client.signIn('beatriz', MINE);
    await expect(page.getByRole('switch')).toHaveCount(4);
    await expect(page.getByText('3 por consentir')).toBeVisible();
    await expect(page.getByText(`"Pessoas & Equipas" e a 'Agenda' (> 1 e < 4`)).toBeVisible();
    await client.expectAccessible();

    await toggle(page, /inquéritos/).click();
    await expect(page.getByText('2 por consentir')).toBeVisible();
    await toggle(page, /fotografia/).press('Space');
    await expect(page.getByText('3 por consentir')).toBeVisible();
    await expect(toggle(page, /fotografia/)).toBeFocused();
    expect(await page.evaluate(() => 'hostile' in window)).toBe(false);

    await page.reload();
    await expect(toggle(page, /inquéritos/)).toBeChecked();
    await expect(toggle(page, /fotografia/)).not.toBeChecked();

    await client.open(ADMIN);
    await expect(page).toHaveURL(/noAccess$/);
  });
});

test('a question reaches its user as written, is saved again unchanged, and can be deleted', async ({
  page,
  client,
  hr,
}) => {
  const stored = () => ({ ...consentsOf(hr.acme).questions.at(-1) });
  await client.signIn('alice', `${ADMIN}/RgpdForm`);
  await expect(page).toHaveURL(/Perguntas$/);
  await button(page, 'Mais ações').click();
  await page.getByRole('menuitem', { name: 'Criar consentimento' }).click();
  await page.getByRole('textbox', { name: 'Título' }).fill('Viaturas');
  await page.getByRole('textbox', { name: 'Data de início' }).fill('01-03-2021');
  await page.getByRole('combobox', { name: 'Tipo de utilizador' }).click();
  await page.getByRole('option', { name: 'CHF - Chefia' }).click();

  const area = page.getByRole('textbox', { name: 'Texto da pergunta' });
  await area.click();
  await button(page, 'Lista com marcas').click();
  await expect(area).toHaveAccessibleDescription('Campo obrigatório');
  await page.keyboard.type('GPS & <rotas>\n\nObrigado');
  await button(page, 'Centrar').click();
  const written = await area.innerHTML();
  await client.expectAccessible();

  hr.disturb('questions', { method: 'POST', status: 0, times: 1 });
  await button(page, 'Gravar').click();
  await expect(client.message).toContainText('Pedido recusado.');
  await button(page, 'Gravar').click();
  await expect(client.message).toContainText('Pergunta gravada.');
  const first = stored();
  expect(first).toMatchObject({ dt_ini: '2021-03-01', user_type: 'CHF' });

  await button(page, /Viaturas/).click();
  await question(page, 'GPS').getByRole('button', { name: 'Editar' }).click();
  await expect(page.getByRole('combobox', { name: 'Tipo de utilizador' })).toHaveValue(
    'CHF - Chefia',
  );
  await expect(page.getByRole('textbox', { name: 'Título' })).toBeDisabled();
  await page.getByRole('textbox', { name: 'Data de fim' }).fill('31-12-2999');
  await button(page, 'Gravar').click();
  await expect(page).toHaveURL(/Perguntas$/);
  expect(stored()).toEqual({ ...first, dt_end: '2999-12-31' });

  await client.open(MINE);
  const shown = question(page, 'GPS & <rotas>').locator('kel-rich-text');
  expect(await shown.innerHTML()).toBe(written);
  await expect(shown.getByText('Obrigado')).toHaveCSS('text-align', 'center');

  await client.open(ADMIN);
  await button(page, /Viaturas/).click();
  await question(page, 'GPS').getByRole('button', { name: 'Eliminar' }).click();
  await button(page, 'Confirmar').click();
  await expect(button(page, /Fotografias/)).toBeFocused();
  await expect(button(page, /Viaturas/)).toBeHidden();
});

test('both exports contain the recorded consents, and a failed one downloads nothing', async ({
  page,
  client,
  hr,
}) => {
  const exported = async () => {
    const saving = page.waitForEvent('download');
    await button(page, 'Confirmar').click();
    const file = await saving;
    const [, ...rows] = await readSheet(await file.path());
    await expect(page.getByRole('dialog')).toBeHidden();
    return [file.suggestedFilename(), rows.map(([code]) => code).join()];
  };
  await client.signIn('alice', ADMIN);
  await button(page, /Fotografias/).click();
  await client.expectAccessible();
  await question(page, 'diretório').getByRole('button', { name: 'Exportar' }).click();
  await expect(button(page, 'Confirmar')).toBeEnabled();
  await client.expectAccessible();

  hr.disturb('getXlsx', { body: '<html>Gateway</html>', times: 1 });
  await button(page, 'Confirmar').click();
  await expect(client.message).toContainText('possível criar o ficheiro Excel');
  expect(await exported()).toEqual(['By_User.xlsx', '1007,1003']);
  await expect(button(page, /Fotografias/)).toBeFocused();
  await expect(question(page, 'diretório')).toBeVisible();

  await button(page, 'Mais ações').click();
  await page.getByRole('menuitem', { name: 'Exportar' }).click();
  await page.getByRole('combobox', { name: 'Tipo de exportação' }).click();
  await page.getByRole('option', { name: 'Por pergunta' }).click();
  expect(await exported()).toEqual(['By_Questions.xlsx', '1007,1003,1007,1003,1003,1003']);
});
