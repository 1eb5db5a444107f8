import type { Locator, Page } from '@playwright/test';
import { readSheet } from 'read-excel-file/node';
import { pickByKeys } from './support/choices';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const TABLE = 'fenwa/Amostras/Tabela';

const count = (within: Page | Locator) => within.locator('kel-grid-footer .count');
const headers = (page: Page) => page.locator('th .name');
const cells = (within: Page | Locator) => within.locator('tbody tr').first().locator('.cell');
const chip = (page: Page, name: string) => page.getByRole('group', { name, exact: true });
const field = (within: Page | Locator, name: string) =>
  within.getByLabel(name, { exact: true }).and(within.locator('input, mat-select'));

async function choose(select: Locator, name: string) {
  await select.click();
  await select.page().getByRole('option', { name, exact: true }).click();
  await expect(select.page().getByRole('option')).toHaveCount(0);
}

async function enter(box: Locator, text: string) {
  await box.fill(text);
  await box.press('Enter');
}

async function pick(opener: Locator, item: string) {
  await pickByKeys(opener, item);
  await expect(opener.page().getByRole('menu')).toHaveCount(0);
}

async function exported(page: Page, entry = 'Exportar') {
  const download = page.waitForEvent('download');
  await pick(page.locator('#datatable-settings-bttn'), entry);
  return readSheet(await (await download).path());
}

for (const services of ['oracle', 'node'] as const) {
  test.describe(services, () => {
    test.use({ ...DESKTOP, services });

    test('each column type filters, and rows, count and export agree', async ({ client, page }) => {
      await client.signIn('beatriz', TABLE);
      await expect(count(page)).toContainText('1 - 10 de 929');
      await expect(field(page, 'Filtrar Meio')).toHaveText('Transferência');

      await enter(field(page, 'Filtrar Descrição'), 'cabo');
      await choose(field(page, 'Condição para Valor'), '== igual');
      await enter(field(page, 'Filtrar Valor'), '12.5');
      await enter(field(page, 'Filtrar Data'), '-');
      await choose(field(page, 'Filtrar Categoria'), 'Informática');
      await choose(field(page, 'Filtrar Pago'), 'Não');
      await enter(field(page, 'Filtrar Hora'), '08:00');
      await page.getByRole('button', { name: 'Ref.', exact: true }).click();
      await page.getByRole('button', { name: 'Ref.', exact: true }).click();
      await expect(count(page)).toContainText('1 - 5 de 5');
      const firstRow = ['C-1057', 'Cabo de rede', '12,50', /\d\d-\d\d-\d{4}/, '08:00'];
      await expect(cells(page)).toHaveText([...firstRow, 'Informática', 'Não', 'Cartão']);

      await page.locator('#datatable-filter-bttn').click();
      await expect(field(chip(page, 'Hora'), 'Hora')).toHaveValue('08:00');
      await choose(field(page, 'Adicione um filtro'), 'Ref.');
      await choose(field(chip(page, 'Ref.'), 'Condição para Ref.'), '!= não está contido em');
      await enter(field(chip(page, 'Ref.'), 'Ref.'), 'C-1057,C-9999');
      await expect(count(page)).toContainText('1 - 4 de 4');
      await chip(page, 'Data').getByLabel('Visibilidade').click();
      await expect(headers(page)).toHaveCount(7);
      await client.expectAccessible();

      const [titles, ...rows] = await exported(page);
      expect(titles).toEqual(await headers(page).allTextContents());
      await expect(page.locator('tbody tr .cell:nth-child(4)')).toHaveText(
        rows.map(([ref]) => String(ref)),
      );
      expect(rows[0].slice(1, 3)).toEqual(['Cabo de rede', 12.5]);
    });

    test('the layout and saved filters are restored, for this user only', async ({
      client,
      page,
      hr,
    }) => {
      await client.signIn('manuel', TABLE);
      await choose(field(page, 'Filtrar Categoria'), 'Escritório');
      await page.locator('#datatable-filter-bttn').click();
      await expect(page.locator('kel-grid-drawer')).toHaveClass(/open/);
      await pick(page.getByLabel('Mais', { exact: true }), 'Novo');
      await client.expectAccessible();
      await enter(page.getByRole('dialog').getByLabel('Nome'), 'Só <b>papel</b>');
      await expect(client.message).toContainText('Submetido com sucesso');
      await expect(page.getByLabel('Mais', { exact: true })).toBeFocused();
      const filtered = await count(page).textContent();

      const menu = page.getByLabel('Opções da coluna Ref.');
      await pick(menu, 'Mover para a direita');
      await expect(menu).toBeFocused();
      await pick(page.locator('#datatable-settings-bttn'), 'Alta Densidade');
      const saved = page.waitForResponse(
        (reply) =>
          /prefs/i.test(reply.url()) && !!reply.request().postData()?.includes('VALOR asc'),
      );
      await page.getByRole('button', { name: 'Valor', exact: true }).click();
      await saved;

      await page.reload();
      await expect(headers(page).first()).toHaveText('Descrição');
      await expect(page.locator('[aria-sort=ascending]')).toContainText('Valor');
      await expect(page.locator('kel-grid-table')).not.toHaveClass(/low-density/);
      await page.locator('#datatable-filter-bttn').click();
      await choose(field(page, 'Adicionar template'), 'Só <b>papel</b>');
      await expect(count(page)).toHaveText(filtered!);
      await expect(field(chip(page, 'Categoria'), 'Categoria')).toHaveText('Escritório');

      await page.locator('#colaborador-ac').fill('emma');
      await page.getByRole('option', { name: '1009 - Emma' }).click();
      await expect(page.getByText('Sem resultados')).toBeVisible();

      hr.acme.sessions.clear();
      await page.goto('about:blank');
      await client.signIn('rui', TABLE);
      await expect(headers(page).first()).toHaveText('Ref.');
    });
  });
}

test('a mouse moves and resizes columns, and a row’s action reloads the list', async ({
  client,
  page,
  hr,
}) => {
  hr.acme.uiConfig['datatablePrefs'] = false;
  await client.signIn('beatriz', TABLE);
  const ref = page.getByRole('columnheader', { name: 'Ref.' });
  async function drag(from: Locator, by: number) {
    await from.hover();
    const { x, y, width, height } = (await from.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + width / 2 + by, y + height / 2, { steps: 10 });
    await page.mouse.up();
  }
  await drag(ref.locator('.grip'), 50);
  await expect(ref).toHaveCSS('width', '150px');
  await drag(ref.locator('.name'), 220);
  await expect(headers(page).nth(1)).toHaveText('Ref.');
  await expect(page.locator('[aria-sort]')).toHaveCount(0);

  await page.getByLabel('Última página').press('Enter');
  await expect(count(page)).toContainText('921 - 929 de 929');
  await expect(page.getByLabel('Última página')).toBeFocused();
  await pick(page.getByLabel('Ações da linha 2,'), 'Reler a lista');
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(count(page)).toContainText('1 - 10 de 929');
  expect(hr.callsTo('prefs')).toEqual([]);
});

test.describe('on a phone, in English', () => {
  test.use(PHONE);

  test('local rows sort and filter, and an endless list loads each page once', async ({
    client,
    page,
    hr,
  }) => {
    hr.acme.person('manuel')!.lang = 'EN';
    await client.signIn('manuel', 'fenwa/Amostras/TabelaLocal');
    const local = page.locator('#local-grid');
    await local.getByRole('button', { name: 'Team', exact: true }).click();
    await local.getByRole('button', { name: 'Balance', exact: true }).click();
    await choose(field(local, 'Condition for Balance'), '> greater than');
    await field(local, 'Filter Balance').fill('999.5');
    await expect(count(local)).not.toContainText('of 10000');
    await expect(cells(local)).toHaveText([/./, /./, 'Armazém', /^(999,[5-9]|1\s00\d,)/, /./]);

    await choose(field(local, 'Results'), '2500');
    await expect(count(local)).toContainText('1 - 2500');
    await local.getByRole('region').evaluate((frame) => frame.scrollTo(0, 1e6));
    await local.locator('[data-index="2498"]').press('ArrowDown');
    await page.keyboard.press('Space');
    await expect(local.locator('[aria-selected=true]')).toHaveAttribute('data-index', '2499');
    expect(await local.locator('tbody tr').count()).toBeLessThan(50);

    const endless = page.locator('#endless-grid');
    await expect(async () => {
      await endless.getByRole('region').evaluate((frame) => frame.scrollTo(0, 1e6));
      await expect(endless.getByText('C-0035')).toBeVisible({ timeout: 500 });
    }).toPass();
    await expect(endless.locator('tbody tr')).toHaveCount(35);
    const pages = hr.callsTo('get_compras').map(({ params }) => params.get('pv_nr_page'));
    expect(pages).toEqual(['1', '2', '3', '4']);
    const content = page.locator('#side-nav-content');
    expect(await content.evaluate((one) => one.scrollWidth - one.clientWidth)).toBe(0);
    await client.expectAccessible();
  });
});

test('an error that was just reported is found, read and deleted', async ({ client, page, hr }) => {
  hr.disturb('get_compras', { status: -1, text: 'ORA-00942: <b>sem tabela</b>', times: 1 });
  await client.signIn('alice', TABLE);
  await expect(page.getByText('Não foi possível carregar a lista.')).toBeVisible();
  await expect(client.message).toContainText('77');

  await client.open('fenwa/Amostras/Erros');
  await enter(field(page, 'Filtrar Mensagem'), 'ora-');
  await expect(count(page)).toContainText('de 8');
  expect((await exported(page))[1][0]).toBe(77);
  const firstMenu = page.getByLabel('Ações da linha 1,');
  await pick(firstMenu, 'Ver');
  await expect(page.getByRole('dialog', { name: '<b>sem tabela</b>' })).toBeVisible();
  await expect(page.locator('#error_stack')).toContainText('get_compras');
  await client.expectAccessible();
  await page.keyboard.press('Escape');
  await expect(firstMenu).toBeFocused();

  await pick(page.getByLabel('Ações da linha 8,'), 'Apagar');
  await expect(count(page)).toContainText('de 7');
  await expect(page.getByLabel('Ações da linha 7,')).toBeFocused();
  await page.getByLabel('Selecionar a linha 1,').check();
  await expect(page.locator('#datatable-actions-bttn')).toBeDisabled();
  await page.getByLabel('Selecionar a linha 2,').check();
  await pick(page.locator('#datatable-actions-bttn'), 'Apagar');
  await expect(count(page)).toContainText('de 5');
  await expect(page.getByRole('region', { name: 'Erros da aplicação' })).toBeFocused();
  await pick(firstMenu, 'Apagar todos deste tipo');
  await expect(page.getByText('Sem resultados')).toBeVisible();
  await expect(client.message).toContainText('Apagado com sucesso.');
});

test('the error list is closed to those without the right', async ({ client, page, hr }) => {
  await client.signIn('beatriz', 'fenwa/Amostras/Erros');
  await expect(page).toHaveURL(/fenwa\/noAccess$/);
  expect(hr.callsTo('/grid')).toEqual([]);
});
