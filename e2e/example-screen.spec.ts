import { DESKTOP, expect, PHONE, test } from './support/journey';
import { box, button, saveButton } from './support/controls';

const ROUTE = 'fenwa/Amostras/Exemplo';

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('an employee edits a screen that the organisation has configured', async ({
      client,
      page,
      hr,
    }) => {
      await client.signIn('beatriz', ROUTE);
      const card = page.locator('example-tab');
      await expect(card).toContainText('Função');
      await expect(card).not.toContainText(/Cargo|Fax|Escalão/);
      await client.expectAccessible();

      await page.getByRole('switch', { name: 'Editar' }).click();
      await expect(box(page, 'Função')).toHaveValue('Consultor');
      await expect(card).not.toContainText(/Fax|Escalão/);

      const height = async () => (await card.locator('.kel-card').boundingBox())?.height;
      const heightWithoutErrors = await height();
      for (const [field, text, message] of [
        ['Função', '', 'Campo obrigatório'],
        ['Função', 'ab', 'Mínimo de caracteres: 3'],
        ['Email', 'beatriz', 'Indique um endereço de email válido'],
        ['Extensão', '20a', 'Use só algarismos'],
      ]) {
        const loaded = await box(page, field).inputValue();
        await box(page, field).fill(text);
        await box(page, field).blur();
        await expect(card).toContainText(message);
        expect(await height()).toBe(heightWithoutErrors);
        await expect(saveButton(page)).toBeHidden();
        await box(page, field).fill(loaded);
      }

      await box(page, 'Função').fill('Analista');
      await expect(saveButton(page)).toBeVisible();
      await box(page, 'Função').fill('Consultor');
      await expect(saveButton(page)).toBeHidden();

      await box(page, 'Função').fill('Analista');
      hr.disturb('set_cartao', { status: 0, text: 'Período fechado.', times: 1 });
      await saveButton(page).click();
      await expect(client.message).toContainText('Período fechado.');
      await expect(box(page, 'Função')).toHaveValue('Analista');
      await client.expectAccessible();

      await saveButton(page).click();
      await expect(client.message).toContainText('Cartão gravado.');
      await expect(page.locator('example-view')).toContainText('Analista');
      await expect(saveButton(page)).toBeHidden();
    });

    test('a manager picks a colleague and leaves a note', async ({ client, page }) => {
      await client.signIn('manuel', ROUTE);
      const view = page.locator('example-view');
      await expect(view).toContainText('Manuel');
      await page.locator('#colaborador-ac-clear').click();
      await expect(page.getByRole('option')).toHaveCount(5);
      await client.expectAccessible();
      await page.locator('#colaborador-ac').fill('prototipo');
      await page.getByRole('option', { name: '1008 - Rui' }).click();
      await expect(view).toContainText('Rui Protótipo');

      await page.getByRole('button', { name: 'Deixar uma nota' }).click();
      await box(page, 'Nota').fill('a'.repeat(201));
      await box(page, 'Nota').blur();
      await expect(page.getByRole('dialog')).toContainText('Máximo de caracteres: 200');
      await box(page, 'Nota').fill('De férias em agosto');
      await client.expectAccessible();
      await page.keyboard.press('Escape');
      const question = page.getByRole('alertdialog');
      await expect(question).toContainText('Sair sem gravar?');
      await client.expectAccessible();
      await page.keyboard.press('Escape');
      await expect(question).toBeHidden();

      await page.getByRole('dialog').getByRole('button', { name: 'Confirmar' }).click();
      await expect(view).toContainText('De férias em agosto');
      await expect(view).toContainText('Rui Protótipo');
    });
  });
}

test('an administrator sees the guarded field, and every text in the language chosen', async ({
  client,
  page,
}) => {
  await client.signIn('alice', ROUTE);
  const labels = page.locator('example-view .kel-label');
  await expect(labels).toHaveText(['Nome', 'Função', 'Email', 'Extensão', 'Escalão', 'Nota']);

  await client.open('fenwa/config');
  await page.getByRole('combobox', { name: 'Idioma' }).click();
  await page.getByRole('option', { name: 'English' }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(page.getByRole('combobox', { name: 'Language' })).toBeVisible();
  await client.open(ROUTE);
  await expect(labels).toHaveText(['Name', 'Role', 'Email', 'Extension', 'Pay grade', 'Note']);

  await page.getByRole('button', { name: 'Leave a note' }).click();
  await box(page, 'Note').focus();
  await box(page, 'Note').blur();
  await expect(page.getByRole('dialog')).toContainText(/New note.*required.*Cancel.*Confirm/is);
});

test('a form keeps its address if the user wanted to leave but then stays', async ({
  client,
  page,
}) => {
  const stay = () => button(page.getByRole('alertdialog'), 'Cancelar').click();
  await client.signIn('beatriz', 'fenwa/Amostras/Campos');
  await expect(page).toHaveTitle(/Campos/);
  await client.open(ROUTE);
  await page.getByRole('switch', { name: 'Editar' }).click();
  await box(page, 'Função').fill('Analista');
  await page.goBack();
  await stay();
  await expect(page).toHaveURL(/Exemplo$/);
  await client.open('fenwa/config');
  await stay();
  await expect(page).toHaveURL(/Exemplo$/);
  await expect(box(page, 'Função')).toHaveValue('Analista');
});

test('a failed read says what to do', async ({ client, page, hr }) => {
  hr.disturb('get_cartao', { status: 0, text: 'Em manutenção.' });
  await client.signIn('beatriz', ROUTE);
  await expect(page.locator('example-tab')).toContainText('Tentar de novo');
  await expect(client.message).toContainText('Em manutenção.');
});
