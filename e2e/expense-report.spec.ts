import type { Page } from '@playwright/test';
import { rmSync, writeFileSync } from 'node:fs';
import { openReportOf } from '../hr-server/areas/expenses/reports';
import type { HrServer } from '../hr-server/server';
import { reject, waitingFor } from './support/approve';
import { box, button, portal, saveButton } from './support/controls';
import { gate } from './support/gate';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { enterNativeShell } from './support/native-shell';

const REPORT = 'fenwa/Despesas/Relatorio';

const cards = (page: Page) => page.locator('despesa-card-mobile');
const openCard = (page: Page, text: string) =>
  page.locator('summary-card button').filter({ hasText: text }).click();
const step = (page: Page, name: string) =>
  page.locator('mat-step-header').filter({ hasText: name });
const linesOf = (hr: HrServer, code = '1007') => openReportOf(hr.acme, code)?.lines ?? [];
const labels = (page: Page) => page.locator('despesa-mobile mat-label');

async function choose(page: Page, field: string, option: string) {
  await box(page, field).fill(option.slice(0, 4));
  await page.getByRole('option', { name: option }).click();
}

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a first expense opens a report, by keyboard alone', async ({ client, page, hr }) => {
      await client.signIn('rui', REPORT);
      await expect(page.getByText('Não há despesas por submeter')).toBeVisible();
      await client.expectAccessible();
      await saveButton(page).press('Enter');

      await box(page, 'Tipo de pagamento').pressSequentially('Transf');
      await expect(page.getByRole('option')).toHaveText(['Transferência bancária']);
      await page.keyboard.press('Enter');
      await button(page, 'Transportes Táxi').press('Space');
      await expect(button(page, 'Transportes Táxi')).toHaveAttribute('aria-pressed', 'true');
      await box(page, 'Valor').pressSequentially('14,2');
      await client.expectAccessible();
      await saveButton(page).press('Enter');

      await expect(cards(page)).toHaveText([/14,20 EUR\s*Transportes\s*Táxi/]);
      expect(linesOf(hr, '1008')).toMatchObject([{ item: '35', division: '10' }]);
    });

    test('nothing typed is lost on the way to a submitted report', async ({ client, page, hr }) => {
      const waiting = waitingFor(hr, 'manuel');
      await client.signIn('beatriz', REPORT);
      await expect(cards(page)).toHaveCount(5);
      await client.expectAccessible();
      await button(page, 'Seguinte').click();
      await box(page, 'Motivo').fill('Feira de Londres');
      await box(page, 'IBAN').fill('PT50');
      await client.expectAccessible();
      await button(page, 'Seguinte').click();
      await choose(page, 'Adiantamentos a acertar', 'A-61');
      await page.keyboard.press('Escape');
      await button(page, 'Seguinte').click();

      await button(page, 'Adicionar').click();
      await expect(box(page, 'Zona')).toHaveValue('Lisboa');
      await choose(page, 'País', 'Espanha');
      await expect(box(page, 'Zona')).toHaveValue('');
      await choose(page, 'Zona', 'Madrid');
      await client.expectAccessible();
      await saveButton(page).click();
      await expect(page.locator('app-deslocacao-card-mobile')).toHaveText([/Londres/, /Madrid/]);

      await button(page, 'Confirmar').click();
      await client.expectAccessible();
      await button(page, 'CONFIRMAR').click();
      await expect(client.message).toContainText('A conta bancária não é válida.');
      await step(page, 'Pagamento').click();
      await expect(box(page, 'IBAN')).toHaveValue('PT50');
      await box(page, 'IBAN').fill('PT50000201231234567890154');
      await step(page, 'Deslocações').click();
      await button(page, 'Confirmar').click();
      await button(page, 'CONFIRMAR').click();

      await expect(page.getByText('Não há despesas por submeter')).toBeVisible();
      const { params } = hr.callsTo('set_header').at(-1)!;
      expect([params.get('pv_obs'), params.getAll('parr_advancement')]).toEqual([
        'Feira de Londres',
        ['61'],
      ]);
      expect(waitingFor(hr, 'manuel')).toBe(waiting + 1);
      await reject(hr);
      expect(linesOf(hr)).toHaveLength(5);
    });
  });
}

test('one step back leaves the report, however many expenses were opened in it', async ({
  client,
  page,
}) => {
  await client.signIn('beatriz', 'fenwa/config');
  await client.open(REPORT);
  await openCard(page, 'Almoço');
  await button(page, 'Voltar').dblclick();
  await openCard(page, 'Hotel');
  await box(page, 'Motivo').fill('Revisto');
  await saveButton(page).click();
  await expect(cards(page)).toHaveCount(5);
  await page.goBack();
  await expect(page).toHaveURL(/fenwa\/config$/);
});

test('a stored line of any kind, changed in one field, keeps all others', async ({
  client,
  page,
  hr,
}) => {
  const before = structuredClone(linesOf(hr));
  const groups = ['Centro de custo', 'Projeto', 'Motivo'];
  const price = ['Data', 'Quantidade', 'Data da compra', 'Valor', 'Moeda', 'Câmbio'];
  const invoice = ['Número da fatura', 'NIF do fornecedor'];
  const exceeded = 'Motivo do valor excedido';
  const fieldsOf = {
    Almoço: [...price, ...invoice, 'Colaboradores', 'Convidados', ...groups, exceeded],
    Hotel: [...price, ...invoice, ...groups, exceeded],
    'Percurso habitual': ['Data', 'Itinerário', 'Matrícula', ...groups],
    'Percurso livre': ['Data', 'Quilómetros', 'Percurso', 'Matrícula', ...groups],
    Diária: ['Data de início', 'Data de fim', 'Hora de início', 'Hora de fim', ...groups],
  };
  await client.signIn('beatriz', REPORT);
  for (const [type, fields] of Object.entries(fieldsOf)) {
    await openCard(page, type);
    await expect(labels(page)).toHaveText(['Contexto', 'Tipo', ...fields]);
    await expect(page.locator('.kel-searching')).toHaveCount(0);
    await expect(saveButton(page)).toBeHidden();
    await box(page, 'Motivo').fill('Revisto');
    await saveButton(page).click();
  }
  await expect(cards(page)).toHaveCount(5);
  const comparable = ({ receipt, ...line }: (typeof before)[0]) => ({
    ...line,
    receipt: [receipt?.name, receipt?.content.length],
  });
  expect(linesOf(hr).map(comparable)).toEqual(
    before.map((line) => comparable({ ...line, notes: 'Revisto' })),
  );
});

test('a line opens without a receipt that can’t be fetched, and takes a new one', async ({
  client,
  page,
  hr,
}) => {
  const lunch = () => linesOf(hr).find(({ item }) => item === '31')!;
  hr.disturb(`despesas/recibos/${lunch().id}`, { http: 500 });
  await client.signIn('beatriz', REPORT);
  await openCard(page, 'Almoço');
  await expect(client.message).toContainText('erro 500');
  const receipt = { name: 'fatura.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-') };
  await page.locator('#upload-chooser').setInputFiles(receipt);
  await saveButton(page).click();
  await expect(cards(page)).toHaveCount(5);
  await expect(cards(page).filter({ hasText: 'Almoço' }).locator('img')).toHaveCount(0);
  expect(lunch().receipt?.name).toBe('fatura.pdf');
});

test('a receipt goes out as it was chosen, even if its file is gone by then', async ({
  client,
  page,
  hr,
}) => {
  const path = test.info().outputPath('fatura.pdf');
  writeFileSync(path, '%PDF-');
  await client.signIn('beatriz', REPORT);
  await openCard(page, 'Almoço');
  await page.locator('#upload-chooser').setInputFiles(path);
  await expect(page.locator('#upload')).toContainText('fatura.pdf');
  rmSync(path);
  await saveButton(page).click();
  await expect(cards(page)).toHaveCount(5);
  expect(String(linesOf(hr).find(({ item }) => item === '31')!.receipt?.content)).toBe('%PDF-');
});

test('a new receipt shows on its card, even if it’s as long as the former one', async ({
  client,
  page,
  hr,
}) => {
  const { receipt } = linesOf(hr).find(({ item }) => item === '31')!;
  const address = (content: Buffer) => `data:image/png;base64,${content.toString('base64')}`;
  const picture = cards(page).locator('img');
  await client.signIn('beatriz', REPORT);
  await expect(picture).toHaveAttribute('src', address(receipt!.content));

  const content = Buffer.concat([receipt!.content.subarray(0, -1), Buffer.of(0)]);
  Object.assign(receipt!, { name: 'segunda-via.png', content });
  await openCard(page, 'Almoço');
  await button(page, 'Voltar').click();
  await expect(picture).toHaveAttribute('src', address(content));
});

test('a long report stays where a line was opened, saved or removed', async ({
  client,
  page,
  hr,
}) => {
  const lines = linesOf(hr);
  for (let id = 900; id < 960; id++) lines.push({ ...lines[0], id: String(id) });
  await client.signIn('beatriz', REPORT);
  const last = cards(page).last();
  const place = () => portal(page).evaluate(({ scrollTop }) => scrollTop);
  await last.scrollIntoViewIfNeeded();
  const before = await place();
  expect(before).toBeGreaterThan(500);
  await last.locator('summary-card button').first().click();
  await box(page, 'Motivo').fill('Revisto');
  await saveButton(page).click();
  await expect.poll(place).toBe(before);
  await last.getByRole('button', { name: /^Remover/ }).click();
  await button(page, 'CONFIRMAR').click();
  await expect(cards(page)).toHaveCount(64);
  await expect.poll(place).toBeGreaterThan(before - 200);
});

test('a refused removal is no success, and the line comes back', async ({ client, page, hr }) => {
  await client.signIn('beatriz', REPORT);
  hr.disturb('del_expenses', { status: 0, text: 'A despesa está bloqueada.', times: 1 });
  for (const [message, count] of [
    ['A despesa está bloqueada.', 5],
    ['Registo removido.', 4],
  ] as const) {
    await button(page, /^Remover Hotel/).click();
    await button(page, 'CONFIRMAR').click();
    await expect(client.message).toHaveText(new RegExp(message));
    await expect(cards(page)).toHaveCount(count);
  }

  const lost = { status: 0, id: 401, message: ['Missing authentication'] };
  hr.disturb('del_expenses', { body: lost, times: 1 });
  await button(page, /^Remover Almoço/).click();
  await button(page, 'CONFIRMAR').click();
  await expect(page.locator('#loginDialog')).toContainText('A sessão terminou');
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a message does not cover the button for the next step', async ({ client, page, hr }) => {
    const next = button(page, 'Seguinte');
    await client.signIn('beatriz', REPORT);
    // At 740 px the page scrolls. At 1100 px it has free space at the end.
    for (const height of [740, 1100]) {
      const text = `Recusado a ${height}.`;
      hr.disturb('del_expenses', { status: 0, text, times: 1 });
      await page.setViewportSize({ width: 360, height });
      await button(page, /^Remover Hotel/).click();
      await button(page, 'CONFIRMAR').click();
      await expect(client.message).toContainText(text);
      await next.scrollIntoViewIfNeeded();
      const bar = (await client.message.boundingBox())!;
      const way = (await next.boundingBox())!;
      expect(bar.y + bar.height <= way.y || bar.y >= way.y + way.height).toBe(true);
    }
  });
});

test('a step cannot be left while its card loads, and the last step leads back to a missing card', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('beatriz', REPORT);
  await button(page, 'Seguinte').click();
  const late = gate();
  hr.disturb('get_expenses_cards', { delay: late.delay, times: 1 });
  await choose(page, 'Tipo de pagamento', 'Cartão de crédito');
  await step(page, 'Despesas').click();
  await expect(page.getByText('A carregar: Cartão')).toBeVisible();
  late.open();
  await expect(box(page, 'Cartão')).toHaveValue('•••• 1234');
  await button(page, 'Seguinte').click();
  await button(page, 'Seguinte').click();
  await button(page, 'Adicionar').click();
  const mend = hr.disturb('get_expenses_cards', { http: 500 });
  await saveButton(page).click();

  await expect(button(page, 'Confirmar')).toBeDisabled();
  await button(page, 'Para gravar, complete: Pagamento').click();
  mend();
  await choose(page, 'Cartão', '•••• 1234');
  await step(page, 'Deslocações').click();
  await button(page, 'Confirmar').click();
  await button(page, 'CONFIRMAR').click();
  await expect(page.getByText('Não há despesas por submeter')).toBeVisible();
  expect(hr.callsTo('set_header')[0].params.get('pv_pay_exp_card_id')).toBe('8');
});

test('returned expenses are not submitted before the employee has seen them', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('emma', REPORT);
  await button(page, 'Next').click();
  await box(page, 'Reason').fill('Workshop');
  await button(page, 'Next').click();
  await button(page, 'Next').click();
  await reject(hr, 'emma', 'PAY_PRO_EXPENSES');
  await button(page, 'Confirm').click();
  await button(page, 'CONFIRM').click();
  await expect(client.message).toContainText('Expenses have been returned to this report.');
  await expect(cards(page)).toHaveCount(5);
});

test('a manager sees the report of the colleague picked last', async ({ client, page, hr }) => {
  await client.signIn('manuel', REPORT);
  await expect(saveButton(page)).toBeVisible();
  const late = gate();
  hr.disturb('get_current_header', { delay: late.delay, times: 1 });
  await choose(page, 'Colaborador', 'Beatriz');
  await expect.poll(() => hr.callsTo('get_current_header').length).toBe(2);
  await choose(page, 'Colaborador', 'Emma');
  await expect(cards(page)).toHaveCount(2);
  late.open();

  await openCard(page, 'Comboio');
  await expect(box(page, 'Colaborador')).toBeHidden();
  await expect(page.getByText('1009 - Emma')).toBeVisible();
  await box(page, 'Valor').fill('30');
  await saveButton(page).click();
  await expect(cards(page)).toHaveText([/31,90 EUR/, /60,00 EUR/]);
});

test.describe('in the app, in English, with a "node" server', () => {
  test.use({ ...PHONE, services: 'node' });

  test('a scanned invoice can still be saved after a lost connection', async ({
    client,
    page,
    hr,
  }) => {
    const shell = await enterNativeShell(page);
    await client.signIn('emma', REPORT);
    await button(page, 'Add').click();
    await button(page, 'Meals Dinner').click();
    await button(page, 'Scan a QR code').click();
    await expect(button(page, 'Cancel')).toBeFocused();
    await expect(box(page, 'Context')).toBeHidden();
    const rawValue = 'A:500000000*B:999999990*F:20250305*G:FT A/17*O:23.40';
    await shell.emit('barcodesScanned', { barcodes: [{ rawValue }] });
    await expect(box(page, 'Date')).toHaveValue('05-03-2025');

    const mend = hr.disturb('set_expenses_mobile', { drop: true });
    await saveButton(page).click();
    await expect(client.message).toContainText('could not be reached');
    mend();
    await saveButton(page).click();
    await expect(cards(page)).toHaveCount(3);
    expect(linesOf(hr, '1009').at(-1)).toMatchObject({
      start: '2025-03-05',
      cost: 23.4,
      nif: '500000000',
      invoice: 'FT A/17',
    });
  });
});
