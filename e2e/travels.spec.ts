import type { Page } from '@playwright/test';
import { sampleTravel } from '../hr-server/areas/expenses/sample-travels';
import { travelsOf } from '../hr-server/areas/expenses/travels';
import { fieldOverridesOf } from '../hr-server/data/field-rules';
import type { HrServer } from '../hr-server/server';
import { approve, waitingFor } from './support/approve';
import { choose, pickFromMenu } from './support/choices';
import { box, button, saveButton } from './support/controls';
import { gate } from './support/gate';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { enterNativeShell } from './support/native-shell';
import { SCAN } from './support/scan';

const TRAVELS = 'fenwa/Despesas/Viagens';

const cardOf = (page: Page, text: string) => page.locator('travel-card').filter({ hasText: text });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
const step = (page: Page, name: string) => page.locator('mat-step-header', { hasText: name });
const dialogButton = (page: Page, name: string) =>
  button(page.locator('mat-dialog-container'), name);
const stored = (hr: HrServer, reason: string) =>
  travelsOf(hr.acme)
    .all.filter((travel) => travel.reason === reason)
    .at(-1)!;

async function answer(page: Page, name: string) {
  await dialogButton(page, name).click();
  await expect(page.locator('mat-dialog-container')).toHaveCount(0);
}

for (const [name, device] of Object.entries({ phone: PHONE, browser: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a travel is planned, closed, approved and rated', async ({ client, hr }) => {
      const { page } = client;
      const next = button(page, 'Seguinte');
      await client.signIn('beatriz', TRAVELS);
      await expect(cardOf(page, 'Lisboa - Porto')).toContainText('TMP');
      await client.expectAccessible();

      await saveButton(page).click();
      await expect(box(page, 'Centro de custo')).toHaveValue('Vendas');
      await box(page, 'Motivo').fill('Cimeira');
      await next.click();
      await expect(next).toBeDisabled();
      await button(page, 'Adicionar deslocação').click();
      await choose(page, 'Origem', 'Lisboa');
      await choose(page, 'Destino', 'Luanda');
      await box(page, 'Data de partida').fill('05-03-2031');
      await box(page, 'Data de chegada').fill('06-03-2031');
      await expect(dialogButton(page, 'Confirmar')).toBeDisabled();
      await box(page, 'Tipo').click();
      await page.getByRole('option', { name: 'Ida' }).click();
      await client.expectAccessible();
      await answer(page, 'Confirmar');
      await expect(page.locator('viagens-deslocacao-card-mobile')).toContainText('05-03-2031');
      await next.click();

      await button(page, 'Adicionar despesa').click();
      await choose(page, 'Tipo de despesa', 'Jantar');
      await box(page, 'Data').fill('05-03-2031');
      await choose(page, 'Empresa de faturação', 'Beta');
      await choose(page, 'Colegas', '1008 - Rui Maquete');
      await box(page, 'Observações').last().click();
      await client.expectAccessible();
      await answer(page, 'Confirmar');
      await client.expectAccessible();
      await next.click();

      await choose(page, 'Tipo de adiantamento', 'Viagem');
      await box(page, 'Valor').fill('300,50 €');
      await next.click();
      await page
        .locator('#upload-chooser')
        .setInputFiles({ name: 'convite.png', mimeType: 'image/png', buffer: SCAN });
      await expect(page.locator('kel-file-rows')).toBeVisible();
      await button(page, 'Confirmar').click();
      await expect(dialogButton(page, 'Cancelar')).toBeVisible();
      await page.keyboard.press('Escape');
      await expect(page.locator('mat-dialog-container')).toHaveCount(0);
      await button(page, 'Confirmar').click();
      await answer(page, 'Cancelar');

      const card = cardOf(page, 'Lisboa - Luanda');
      await expect(card).toContainText('300,50');
      expect(stored(hr, 'Cimeira')).toMatchObject({
        status: 'O',
        legs: [{ type: 'I', start: '2031-03-05', end: '2031-03-06' }],
        expenses: [{ item: '32', day: '2031-03-05', invoicedBy: 'BE', colleagues: ['1008'] }],
        advance: { currency: '44', iban: expect.stringMatching(/^PT50/) },
      });

      await pickFromMenu(card, 'Fechar e enviar para aprovação');
      await expect(page.getByText('Fechar a Viagem Lisboa - Luanda?')).toBeVisible();
      await answer(page, 'CONFIRMAR');
      await expect(card).toHaveCount(0);
      await approve(hr);

      await tab(page, 'Concluídas').click();
      await pickFromMenu(card, 'Classificar');
      await page.getByRole('radio', { name: '4 de 5' }).check();
      await client.expectAccessible();
      await answer(page, 'Confirmar');
      await expect(card.getByRole('img', { name: '4 de 5' })).toBeVisible();

      const download = page.waitForEvent('download');
      await pickFromMenu(card, 'Documentos');
      expect((await download).suggestedFilename()).toMatch(/^(Lisboa-Luanda|viagem-\d+)\.zip$/);

      await card.getByRole('button', { name: 'Consultar' }).click();
      await expect(page.getByText('300,50 €')).toBeVisible();
      await expect(page.locator('pedidos-card-mobile')).toContainText('Jantar');
      await expect(page.locator('kel-file-rows')).toBeVisible();
      await client.expectAccessible();
      await button(page, 'Voltar').click();
      await expect(tab(page, 'Concluídas')).toHaveAttribute('aria-selected', 'true');
    });

    test('a change keeps the rest of the travel, also after a refusal', async ({ client, hr }) => {
      const { page } = client;
      const { legs, expenses, documents, advance, project } = stored(hr, 'Visita à obra');
      await client.signIn('beatriz', TRAVELS);
      const card = cardOf(page, 'Lisboa - Porto');

      hr.disturb('documentos/1', { status: 0, times: 1 });
      await pickFromMenu(card, 'Editar');
      await expect(client.message).toBeVisible();
      await expect(card.getByRole('progressbar')).toBeHidden();
      await pickFromMenu(card, 'Editar');

      await step(page, 'Deslocações').click();
      await page.getByRole('button', { name: 'Remover Porto - Lisboa' }).click();
      await page.getByRole('button', { name: 'Editar Lisboa - Porto' }).click();
      await expect(box(page, 'Tipo')).toHaveText('Ida');
      await answer(page, 'Confirmar');
      await step(page, 'Despesas previstas').click();
      await page.getByRole('button', { name: 'Editar Hotel' }).click();
      await expect(box(page, 'Moeda').last()).toHaveValue('EUR');
      await expect(dialogButton(page, 'Confirmar')).toBeDisabled();
      await box(page, 'NIF').fill('123456789');
      const late = gate();
      hr.disturb('get_tesq_empresas_ac', { delay: late.delay });
      await box(page, 'Empresa de imputação').fill('Beta');
      await dialogButton(page, 'Confirmar').click();
      await expect(dialogButton(page, 'Confirmar')).toBeDisabled();
      late.open();
      await answer(page, 'Confirmar');

      await step(page, 'Documentos').click();
      hr.disturb('set_travel_header', { status: 0, text: 'Sem verba.', times: 1 });
      await button(page, 'Confirmar').click();
      await answer(page, 'Cancelar');
      await expect(client.message).toContainText('Sem verba.');
      await button(page, 'Confirmar').click();
      await answer(page, 'Confirmar');
      await expect(tab(page, 'Abertas')).toBeVisible();

      expect(stored(hr, 'Visita à obra')).toMatchObject({
        status: 'C',
        project,
        legs: [legs[0]],
        expenses: [{ ...expenses[0], nif: '123456789', chargedTo: 'BE' }, expenses[1]],
        advance: { id: advance?.id, value: 120, type: '5', currency: '44' },
        documents: documents.map(({ name, content }) => ({ name, content })),
      });
    });
  });
}

test('a refusal is no success; the traveller withdraws a travel and deletes it', async ({
  client,
  hr,
}) => {
  const { page } = client;
  const waiting = waitingFor(hr, 'manuel');
  const card = cardOf(page, 'Congresso');
  await client.signIn('beatriz', TRAVELS);
  await tab(page, 'Fechadas').click();
  await expect(cardOf(page, 'Auditoria')).toContainText('Em processamento');
  await expect(card.locator('displacement-item')).toHaveCount(2);
  await expect(saveButton(page)).toBeHidden();

  hr.disturb('set_wfm_actions', { body: { status: 0, mensagem: [{ text: 'Já não.' }] }, times: 1 });
  await pickFromMenu(card, 'Anular');
  await answer(page, 'Confirmar');
  await expect(client.message).toContainText('Já não.');
  await expect(client.message).not.toContainText('check');

  await pickFromMenu(card, 'Anular');
  await box(page, 'Observações').fill('a&b=50%');
  await client.expectAccessible();
  await answer(page, 'Confirmar');
  await expect(client.message).toContainText('Submetido com sucesso');
  await expect(card).toHaveCount(0);
  expect(hr.callsTo('set_wfm_actions')[1].params.get('pv_ins_comments')).toBe('a&b=50%');
  expect(waitingFor(hr, 'manuel')).toBe(waiting - 1);

  await tab(page, 'Abertas').click();
  hr.disturb('del_exp_travel_header', { status: 0, text: 'Tem despesas.', times: 1 });
  await pickFromMenu(card, 'Eliminar');
  await answer(page, 'CONFIRMAR');
  await expect(client.message).toContainText('Tem despesas.');
  await expect(client.message).not.toContainText('check');
  await pickFromMenu(card, 'Eliminar');
  await answer(page, 'CONFIRMAR');
  await expect(card).toHaveCount(0);
});

test('blank rows do not show as cards, and a travel can be saved without its hidden steps', async ({
  client,
  hr,
}) => {
  const { page } = client;
  Object.assign(stored(hr, 'Feira'), { legs: [], expenses: [] });
  const hidden = { visible: false };
  fieldOverridesOf(hr.acme)['FenwaExpensesViagensFormMobile'] = {
    ...{ displacements: hidden, advancement: hidden, upload: hidden },
    value: { required: true },
  };
  await client.signIn('beatriz', TRAVELS);
  await pickFromMenu(cardOf(page, 'Feira'), 'Editar');
  await button(page, 'Seguinte').click();
  await expect(page.getByText('Para gravar, complete: Despesas previstas')).toBeVisible();
  await expect(button(page, 'Confirmar')).toBeDisabled();

  await button(page, 'Adicionar despesa').click();
  await choose(page, 'Tipo de despesa', 'Hotel');
  await box(page, 'Data').fill('05-03-2031');
  await answer(page, 'Confirmar');
  await button(page, 'Confirmar').click();
  await answer(page, 'Cancelar');
  await expect(client.message).toContainText('Viagem gravada.');
  const [{ params }] = hr.callsTo('set_travel_header');
  expect(params.getAll('parr_displ_id')).toEqual(['']);
  expect(params.getAll('parr_exp_line_id_exp_items')).toEqual(['34']);
});

test.describe('in the app', () => {
  test.use(PHONE);

  test('"back" closes what lies on top, and then asks about the travel', async ({
    client,
    page,
  }) => {
    const shell = await enterNativeShell(page);
    const back = () => shell.emit('backButton');
    const [leg, question] = [page.getByRole('dialog'), page.getByRole('alertdialog')];
    await client.signIn('beatriz', TRAVELS);
    await page.locator('#toolbar-primary-nav-toggle').click();
    await expect(page.locator('.mat-drawer-shown')).toBeVisible();
    await back();
    await expect(page.locator('.mat-drawer-shown')).toHaveCount(0);

    await saveButton(page).click();
    await box(page, 'Motivo').fill('Cimeira');
    await button(page, 'Seguinte').click();
    await button(page, 'Adicionar deslocação').click();
    await choose(page, 'Origem', 'Lisboa');
    await box(page, 'Destino').fill('Por');
    await expect(page.getByRole('option', { name: 'Porto' })).toBeVisible();
    await back();
    await expect(page.getByRole('option')).toHaveCount(0);
    await button(leg, /calend/i)
      .first()
      .click();
    await expect(page.locator('mat-calendar')).toBeVisible();
    await back();
    await expect(page.locator('mat-calendar')).toHaveCount(0);
    await back();
    await answer(page, 'CONFIRMAR');
    await expect(page).toHaveURL(/viagen$/);

    await back();
    await expect(question).toContainText('Sair sem gravar?');
    await back();
    await expect(question).toHaveCount(0);
    await expect(page).toHaveURL(/viagen$/);
    await expect(button(page, 'Adicionar deslocação')).toBeVisible();
  });
});

test('a travel can be planned although the projects could not be loaded', async ({
  client,
  hr,
}) => {
  const { page } = client;
  await client.signIn('beatriz', TRAVELS);
  hr.disturb('get_struct_groups_in_type', { http: 502 });
  await saveButton(page).click();
  await box(page, 'Motivo').fill('Cimeira');
  await button(page, 'Seguinte').click();
  await expect(button(page, 'Adicionar deslocação')).toBeVisible();
});

test('a late list of one colleague does not show under the next one', async ({ client, hr }) => {
  const { page } = client;
  const pick = async (name: string) => {
    await page.locator('kel-colaborador input').fill(name);
    await page.getByRole('option', { name }).click();
  };
  await client.signIn('manuel', TRAVELS);
  await tab(page, 'Fechadas').click();
  await expect(page.getByText('Sem dados para mostrar')).toBeVisible();

  const late = gate();
  hr.disturb('get_travel_header', { delay: late.delay, times: 1 });
  await pick('Beatriz');
  await expect
    .poll(() => hr.callsTo('get_travel_header').at(-1)?.params.get('pv_cad_nre'))
    .toBe('1007');
  await pick('Rui');
  await expect(cardOf(page, 'Barcelona')).toBeVisible();
  late.open();

  await page.getByRole('button', { name: 'Consultar' }).click();
  await expect(page.locator('deslocacoes-card-mobile').first()).toContainText('Lisboa-Barcelona');
  await expect(page.locator('kel-colaborador input')).toBeHidden();
});

test('“back” leads to the same travel far down the list, before and after its legs load', async ({
  client,
  page,
  hr,
}) => {
  const beatriz = hr.acme.person('beatriz')!;
  for (let trip = 1; trip <= 20; trip++) {
    sampleTravel(hr.acme, beatriz, ['12', `Visita ${trip}.`, trip], { status: 'C' });
  }
  await client.signIn('beatriz', TRAVELS);
  await tab(page, 'Fechadas').click();
  await button(page, 'Mostrar mais').click();
  const card = cardOf(page, 'Visita 1.');
  const legs = card.locator('displacement-item');
  await expect(legs).toHaveCount(2);
  await card.scrollIntoViewIfNeeded();
  const before = await card.boundingBox();

  const answers = gate();
  await card.getByRole('button', { name: /^Consultar/ }).click();
  await expect(page).toHaveURL(/detail$/);
  hr.disturb('get_travel_displacements', { delay: answers.delay });
  await button(page, 'Voltar').click();
  await expect.poll(() => card.boundingBox()).toEqual(before);
  answers.open();
  await expect(legs).toHaveCount(2);
  expect(await card.boundingBox()).toEqual(before);
});
