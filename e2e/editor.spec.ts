import type { Page } from '@playwright/test';
import { expect, test } from './support/journey';

const partsOf = (page: Page) => {
  const editor = page.locator('kel-ng-ui-editor-wysiwyg').first();
  return {
    editor,
    area: editor.getByRole('textbox'),
    value: page.locator('#editor-value'),
    button: (name: string) => editor.getByRole('button', { name, exact: true }),
  };
};

test.beforeEach(({ client }) => client.signIn('beatriz', 'fenwa/Amostras/Editor'));

test('each button of the toolbar does its work', async ({ page, client }) => {
  const { editor, area, value, button } = partsOf(page);
  await button('Negrito').click();
  await expect(editor.getByRole('status')).toHaveText('Range out of Editor');
  await client.expectAccessible();

  await area.fill('abc');
  const steps: [button: string, markup: string | RegExp][] = [
    ['Negrito', '<b>abc</b>'],
    ['Itálico', /<i>/],
    ['Sublinhado', /<u>/],
    ['Rasurado', /<strike>/],
    ['Limpar a formatação', 'abc'],
    ['Anular', /<strike>/],
    ['Refazer', 'abc'],
    ['Centrar', /text-align: center/],
    ['Alinhar à direita', /text-align: right/],
    ['Justificar', /text-align: justify/],
    ['Alinhar à esquerda', /text-align: left/],
    ['Aumentar o avanço', /<blockquote/],
    ['Diminuir o avanço', /^(?!.*<blockquote)/],
    ['Lista com marcas', /<ul>/],
    ['Lista numerada', /<ol>/],
    ['Linha horizontal', /<hr/],
  ];
  for (const [name, markup] of steps) {
    await area.press('ControlOrMeta+a');
    await button(name).click();
    await expect(value, name).toHaveText(markup);
  }
});

test('after a line has become a list, typing goes on at the same place', async ({ page }) => {
  const { area, value, button } = partsOf(page);
  await area.fill('abc');
  await area.press('End');
  await button('Lista com marcas').click();
  await page.keyboard.type('d');
  await expect(value).toHaveText('<ul><li>abcd</li></ul>');
});

test('links are inserted and removed, and an unsafe one is refused', async ({ page, client }) => {
  const { editor, area, value, button } = partsOf(page);
  const dialog = page.getByRole('dialog');
  const link = async (address: string, page: 'same' | 'new') => {
    await button('Inserir ligação').click();
    await dialog.getByLabel('Endereço').fill(address);
    await dialog.getByLabel('Texto').fill('a < b');
    await dialog.getByRole('checkbox').setChecked(page === 'new');
    await dialog.getByRole('button', { name: 'Confirmar' }).click();
    await expect(dialog).toBeHidden();
  };

  await area.fill('abc');
  await area.press('ControlOrMeta+a');
  await link('javascript:alert(1)', 'same');
  await expect(editor.getByRole('status')).toHaveText('Invalid URL');
  await link('https://example.org/', 'same');
  await expect(value).toHaveText('<a href="https://example.org/">abc</a>');
  await button('Remover ligação').click();
  await expect(value).toHaveText('abc');

  await area.press('ArrowRight');
  await link('https://example.org/', 'new');
  await expect(value).toHaveText('abc<a href="https://example.org/" target="_blank">a &lt; b</a>');
  await button('Inserir ligação').click();
  await client.expectAccessible();
});

test('the keyboard alone formats, resizes and leaves; a pointer drags', async ({ page }) => {
  const { editor, area, value, button } = partsOf(page);
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  await expect(button('Negrito')).toBeVisible();
  await editor.locator('.editor').evaluate((container) => container.focus());
  await press('a', 'b', 'Shift+ArrowLeft', 'Shift+Tab', 'ArrowRight', 'Enter');
  await expect(value).toHaveText('a<i>b</i>');
  await expect(area).toBeFocused();

  await press('Tab', 'Tab', 'Tab', 'ArrowDown');
  await expect(area).toHaveCSS('height', '208px');
  await button('Diminuir a altura').press('Enter');
  await expect(area).toHaveCSS('height', '160px');

  await area.focus();
  await press('Shift+Tab', 'Shift+Tab');
  await expect(editor.locator(':focus')).toHaveCount(0);

  const handle = editor.getByRole('separator');
  await handle.hover({ position: { x: 20, y: 10 } });
  const { x = 0, y = 0 } = (await handle.boundingBox()) ?? {};
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 110, { steps: 4 });
  await page.mouse.up();
  await page.mouse.move(x, y + 200);
  await expect(area).toHaveCSS('height', '260px');
});
