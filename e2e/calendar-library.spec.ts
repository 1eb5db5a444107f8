import type { Locator, Page } from '@playwright/test';
import { expect, PHONE, test } from './support/journey';

const day = (page: Page, name: string) =>
  page.getByRole('gridcell', { name: new RegExp(`, ${name}`) });
const selectionText = (page: Page) => page.locator('output');

async function drag(page: Page, from: Locator, to: Locator) {
  await from.hover({ position: { x: 12, y: 30 } });
  await page.mouse.down();
  await to.hover({ position: { x: 12, y: 30 } });
  await page.mouse.up();
}

async function showMode(page: Page, from: string, to: string) {
  await page.getByRole('button', { name: from }).click();
  await page.getByRole('menuitem', { name: to }).click();
}

async function keys(page: Page, ...names: string[]) {
  for (const name of names) await page.keyboard.press(name);
}

test.beforeEach(async ({ client, page }) => {
  await page.clock.setFixedTime(new Date(2027, 2, 9, 13, 20));
  await client.signIn('beatriz', 'fenwa/Amostras/Calendario');
});

test('dragging the mouse selects a rectangle of cells, in any direction and in each view', async ({
  client,
  page,
}) => {
  await drag(page, day(page, '14 de março'), day(page, '6 de março'));
  await expect(selectionText(page)).toHaveText('Selecionado: 06/03 - 07/03; 13/03 - 14/03');
  await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(4);
  await client.expectAccessible();

  // A drag that begins on an event neither opens it nor selects days.
  await page.getByRole('button', { name: /Assistência a filho/ }).hover();
  await page.mouse.down();
  await day(page, '20 de março').hover();
  await page.mouse.up();
  await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(4);
  await expect(page.getByRole('dialog')).toBeHidden();

  await showMode(page, 'Mensal', 'Semanal');
  await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(0);
  // The last hour lies below the window, so the page scrolls in the middle of the drag.
  await drag(page, day(page, '10 de março.*14:00'), day(page, '11 de março.*23:00'));
  await expect(selectionText(page)).toHaveText(
    'Selecionado: 10/03 14:00 - 10/03 23:00; 11/03 14:00 - 11/03 23:00',
  );
  await client.expectAccessible();

  await showMode(page, 'Semanal', 'Anual');
  await drag(page, day(page, '18 de março'), day(page, '15 de março'));
  await expect(selectionText(page)).toHaveText('Selecionado: 15/03 - 18/03');
  await client.expectAccessible();
});

test('keys alone filter, open, select and come back to the same day', async ({ client, page }) => {
  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: 'Filtros' }).focus();
  await keys(page, 'Enter');
  await expect(page.getByRole('menuitemcheckbox', { name: 'Ausências' })).toBeFocused();
  await keys(page, 'ArrowDown', 'Space');
  await expect(page.getByRole('menuitemcheckbox', { name: 'Férias' })).not.toBeChecked();
  await expect(page.getByRole('button', { name: /^Férias/ })).toHaveCount(0);
  await client.expectAccessible();
  await keys(page, 'Escape', 'Tab');
  await expect(day(page, '9 de março de 2027, hoje')).toBeFocused();
  // Until the menu has closed, it would receive the arrow keys.
  await expect(page.getByRole('menu')).toHaveCount(0);

  await keys(
    page,
    'ArrowDown',
    'Home',
    'Shift+ArrowRight',
    'Shift+ArrowRight',
    'End',
    'Space',
    'Enter',
  );
  await expect(selectionText(page)).toHaveText('Selecionado: 15/03 - 17/03; 21/03 - 21/03');
  await keys(page, 'Escape');
  await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(0);

  // Withdraw the focused event: the focus must move to its day.
  await keys(page, 'ArrowUp', 'ArrowLeft', 'ArrowLeft');
  await keys(page, 'Tab', 'Tab');
  await expect(
    page.getByRole('button', { name: /Assistência a filho.*Por aprovar/ }),
  ).toBeFocused();
  await keys(page, 'Enter');
  await expect(dialog.getByRole('button', { name: 'Fechar' })).toBeFocused();
  await client.expectAccessible();
  await keys(page, 'Tab', 'Enter');
  await expect(page.getByRole('button', { name: /Assistência a filho/ })).toHaveCount(0);
  await expect(day(page, '12 de março')).toBeFocused();

  await showMode(page, 'Mensal', 'Semanal');
  await page.getByRole('button', { name: 'Filtros' }).focus();
  await keys(page, 'Tab', 'ArrowLeft');
  await keys(page, 'Tab');
  await expect(page.getByRole('button', { name: /Fecho do mês/ })).toBeFocused();

  await showMode(page, 'Semanal', 'Anual');
  await page.getByRole('button', { name: 'Filtros' }).focus();
  await keys(page, 'Tab');
  await expect(page.locator('mat-tooltip-component')).toHaveText('Tarefas +1, Despesas, Formação');
  await keys(page, 'ArrowDown');
  await keys(page, 'Tab', 'Tab', 'Enter');
  await expect(page.getByRole('heading', { name: 'Abril de 2027' })).toBeVisible();
  await expect(day(page, '1 de abril')).toBeFocused();
});

test.describe('on the phone', () => {
  test.use(PHONE);

  test('taps toggle days, and a swipe scrolls', async ({ client, page }) => {
    for (const name of ['14 de março', '6 de março', '13 de março', '7 de março', '6 de março']) {
      await day(page, name).tap({ position: { x: 20, y: 12 } });
    }
    await expect(selectionText(page)).toHaveText('Selecionado: 07/03 - 07/03; 13/03 - 14/03');
    await client.expectAccessible();

    const { x, y } = (await day(page, '21 de março').boundingBox())!;
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...up: number[]) =>
      devtools.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: up.map((by) => ({ x: x + 20, y: y + 20 - by })),
      });
    await touch('touchStart', 0);
    for (const by of [30, 90, 150]) await touch('touchMove', by);
    await touch('touchEnd');
    await expect
      .poll(async () => (await day(page, '21 de março').boundingBox())?.y)
      .toBeLessThan(y);
    await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(3);
  });
});
