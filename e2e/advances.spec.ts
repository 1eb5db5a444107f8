import type { Page } from '@playwright/test';
import { expenseSettingsOf } from '../hr-server/areas/expenses/answers';
import { fieldOverridesOf } from '../hr-server/data/field-rules';
import { waitingFor } from './support/approve';
import { box, button, saveButton } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { choose, pickFromMenu } from './support/choices';

const cards = (page: Page) => page.locator('advancement-card');

async function fillRequest(page: Page, type: string) {
  await choose(page, 'Tipo de adiantamento', type);
  await box(page, 'Data de início').fill('05-03-2031');
  await page.getByRole('textbox', { name: 'Valor' }).fill('75.5');
  await box(page, 'Motivo').fill('Feira');
}

for (const [name, device] of Object.entries({ phone: PHONE, browser: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('an advance is asked for, refused once, printed and withdrawn', async ({ client, hr }) => {
      const { page } = client;
      const waiting = waitingFor(hr, 'manuel');
      await client.signIn('beatriz', 'fenwa/Despesas/Adiantamento');
      await expect(cards(page).first()).toContainText('Viagem 150,50 €');
      await client.expectAccessible();

      await saveButton(page).click();
      await expect(box(page, 'Moeda')).toHaveValue('EUR');
      await expect(box(page, 'IBAN')).toBeHidden();
      await expect(saveButton(page)).toBeHidden();
      await fillRequest(page, 'Viagem');
      await expect(box(page, 'IBAN')).toHaveValue(/^PT50/);
      await choose(page, 'País', 'PT-Portugal');
      await choose(page, 'Ajuda de custo', 'Diária no país');
      await client.expectAccessible();

      hr.disturb('set_expenses_advancement', { status: 0, text: 'Sem verba.', times: 1 });
      await saveButton(page).click();
      await expect(client.message).toContainText('Sem verba.');
      await expect(box(page, 'Motivo')).toHaveValue('Feira');
      await saveButton(page).click();
      const card = cards(page).filter({ hasText: '75,50 €' });
      await expect(card.locator('.wfm-status.pending')).toHaveText('Por aprovar');
      expect(waitingFor(hr, 'manuel')).toBe(waiting + 1);
      expect(Object.fromEntries(hr.callsTo('set_expenses_advancement')[1].params)).toMatchObject({
        pv_division: '10',
        pv_value: '75.5',
        pv_exp_param_item_id: '51',
        pv_date_adv: '05-03-2031',
      });

      const download = page.waitForEvent('download');
      await pickFromMenu(card, 'Imprimir');
      expect((await download).suggestedFilename()).toMatch(/^A-\d+\.pdf$/);

      await pickFromMenu(card, 'Cancelar pedido');
      await box(page, 'Motivo').fill('Já não vou');
      await client.expectAccessible();
      await button(page, 'Cancelar pedido').click();
      await expect(client.message).toContainText('Pedido cancelado.');
      await expect(cards(page)).toHaveCount(3);
      expect(waitingFor(hr, 'manuel')).toBe(waiting);
    });
  });
}

test('a required bank field that the type hides does not block the request', async ({
  client,
  hr,
}) => {
  const { page } = client;
  fieldOverridesOf(hr.acme)['FenwaExpenses_Advancement_Form'] = { bicSwift: { minLength: '11' } };
  expenseSettingsOf(hr.acme).show_ac_auto = 'N';
  await client.signIn('beatriz', 'fenwa/Despesas/Adiantamento/AdiantamentoForm');
  await fillRequest(page, 'Viagem');
  await expect(page.locator('record-save-state')).toContainText('BIC/SWIFT');
  await expect(box(page, 'País')).toBeHidden();
  await choose(page, 'Tipo de adiantamento', 'Caixa');
  await saveButton(page).click();
  await expect(cards(page).first()).toContainText('Caixa 75,50 €');
});

test('fields that the organisation has locked are shown, and sent', async ({ client, hr }) => {
  const { page } = client;
  const locked = { editable: false };
  const rules = { iban: locked, division: locked, coin: locked };
  fieldOverridesOf(hr.acme)['FenwaExpenses_Advancement_Form'] = rules;
  await client.signIn('beatriz', 'fenwa/Despesas/Adiantamento/AdiantamentoForm');
  await fillRequest(page, 'Viagem');
  const shown = page.locator('view-field');
  await expect(shown).toHaveText([/^IBAN\s*PT50/, /EUR$/, /Lisboa$/]);
  await saveButton(page).click();
  await expect(cards(page).first()).toContainText('Viagem 75,50 €');
  const { params } = hr.callsTo('set_expenses_advancement').at(-1)!;
  const sent = ['pv_iban', 'pv_currency', 'pv_division'].map((name) => params.get(name));
  expect(sent).toEqual([expect.stringMatching(/^PT50/), '44', '10']);
});

test('a failed read does not look like an empty list or an old server', async ({ client, hr }) => {
  const { page } = client;
  const reopen = async () => {
    await client.open('fenwa/profile');
    await expect(page.locator('app-adiantamento-mobile')).toHaveCount(0);
    await client.open('fenwa/Despesas/Adiantamento');
  };
  await client.signIn();
  for (const procedure of ['get_configs_app', 'get_advanc_ongoing']) {
    const mend = hr.disturb(procedure, { http: 500 });
    await reopen();
    await expect(page.locator('load-state [role=alert]')).toBeVisible();
    await expect(saveButton(page)).toBeHidden();
    mend();
  }
  expenseSettingsOf(hr.acme).version = 101399;
  await reopen();
  await expect(page.getByText('O servidor ainda não permite adiantamentos')).toBeVisible();
  await expect(saveButton(page)).toBeHidden();
});
