import type { Page } from '@playwright/test';
import { box, button } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const FERIAS = 'fenwa/GestaoTempo/Ferias';
const day = (page: Page, name: RegExp) => page.getByRole('gridcell', { name });
const people = (page: Page) => page.getByRole('rowheader').getByRole('heading');
const tooltip = (page: Page) => page.locator('.mat-mdc-tooltip-show');

async function choose(page: Page, field: string, typed: string, option: RegExp) {
  await box(page, field).fill(typed);
  await page.getByRole('option', { name: option }).click();
}

for (const [width, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(width, () => {
    test.use({ ...device, services: width === 'phone' ? 'oracle' : 'node' });

    test('an employee reads who is away, also after a lost connection', async ({
      client,
      page,
      hr,
    }) => {
      await client.signIn('beatriz', FERIAS);
      await expect(people(page)).toHaveText([/Manuel/, /Rui/, /Emma/, /Tiago/]);
      expect(hr.callsTo('get_hol_all_employees')).toEqual([]);
      const twice = day(page, /^Manuel.*Ausências.*Há mais eventos/);
      await (width === 'phone' ? twice.tap() : twice.hover());
      await expect(tooltip(page)).toContainText('Há mais eventos neste dia.');
      await client.expectAccessible();

      hr.disturb('pay_tg_json.get_public_consult', { status: -1, text: 'Em baixo', times: 1 });
      await button(page, 'Semana seguinte').click();
      await expect(page.getByText('Não foi possível carregar os eventos.')).toBeVisible();
      await client.expectAccessible();
      await button(page, 'Tentar de novo').click();
      await expect(day(page, /^Tiago.*Férias.*Por aprovar/)).toHaveCount(3);

      await day(page, /^Emma/).first().focus();
      await page.keyboard.press('ArrowRight');
      await expect(day(page, /^Emma.*Férias/).nth(1)).toBeFocused();
      await expect(tooltip(page)).toContainText('Férias');

      await button(page, 'Tipos de evento').click();
      await page.getByRole('menuitemcheckbox', { name: 'Férias' }).click();
      await expect(page.getByRole('menu')).toBeVisible();
      await expect(page.locator('consult-cell .holiday')).toHaveCount(0);
    });

    test('each filter narrows whom one can add', async ({ client, page }) => {
      await client.signIn('beatriz', FERIAS);
      await button(page, 'Adicionar colaboradores').click();
      await choose(page, 'Colaborador', 'sof', /Sofia/);
      await expect(people(page).last()).toHaveText(/Sofia/);
      await button(page, 'Adicionar todos').click();
      await expect(people(page)).toHaveCount(7);

      for (const [field, typed, option, found] of [
        ['Área funcional', 'amb', /Ambiente/, [/Beatriz/, /Emma/]],
        ['Estabelecimento', 'set', /Setúbal/, [/Rui/]],
        ['Estrutura', 'geral', /Geral/, [/Alice/, /Sofia/]],
      ] as const) {
        await choose(page, field, typed, option);
        await expect(box(page, 'Colaborador')).toHaveValue('');
        await button(page, 'Remover todos').click();
        await button(page, 'Adicionar todos').click();
        await expect(people(page)).toHaveText([...found]);
      }
      await expect(box(page, 'Estabelecimento')).toHaveValue('');
      await client.expectAccessible();

      await choose(page, 'Colaborador', 'sof', /Sofia/);
      await box(page, 'Colaborador').fill('ali');
      await expect(page.getByRole('option')).toHaveText([/Alice/]);
    });
  });
}

test('availability is planned for the people and days dragged over', async ({ client, page }) => {
  await client.signIn('manuel', 'fenwa/Amostras/Equipa');
  await page.getByRole('radio', { name: 'Suplementar' }).click();
  // Choose the last year in the menu, which has no sample records in the way.
  await button(page, /^\d{4}$/).click();
  await page.getByRole('menuitem').last().click();
  await expect(page.getByRole('grid')).toHaveAttribute('aria-busy', 'false');
  await day(page, /^Emma/).nth(2).dragTo(day(page, /^Rui/).nth(1));
  await expect(page.getByRole('dialog')).toContainText(/Rui.*, Emma/);
  await page.getByRole('dialog').getByRole('textbox').last().fill('Piquete');
  await button(page, 'Confirmar').click();
  await expect(day(page, /Disp. criada/)).toHaveCount(4);

  await button(day(page, /^Emma/).nth(2), 'Disp. criada').click();
  await expect(page.locator('event-detail')).toContainText('Piquete');
});

test('a manager approves the week of the whole team at once', async ({ client, page }) => {
  await client.signIn('manuel', 'fenwa/Amostras/Equipa');
  await button(page, 'Semana seguinte').click();
  const waiting = day(page, /^Tiago.*Férias, Por aprovar/);
  await expect(waiting).toHaveCount(3);
  await client.expectAccessible();

  await button(page, 'Ações').click();
  await page.getByRole('menuitem', { name: 'Aprovar' }).click();
  await button(page.getByRole('dialog'), 'Confirmar').click();
  await expect(client.message).toContainText('Pedidos tratados');
  await expect(waiting).toHaveCount(0);
  // The name of a day's cell may also contain another event of that day.
  await expect(day(page, /^Tiago.*Férias/)).toHaveCount(3);
});
