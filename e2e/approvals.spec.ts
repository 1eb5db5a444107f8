import type { Page } from '@playwright/test';
import { approvalsOf } from '../hr-server/approvals';
import { recordOf } from '../hr-server/areas/record/employee-records';
import { waitingFor } from './support/approve';
import { pickByKeys } from './support/choices';
import { button } from './support/controls';
import { gate } from './support/gate';
import { decide, decideButton, openInbox, openRequest, requestCards } from './support/inbox';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { enterNativeShell } from './support/native-shell';

const ADDRESSES = 'Alteração de endereços';
const shownCards = (page: Page) => page.locator('detalhe-generico-mobile record-card');
const badge = (page: Page) => page.getByRole('button', { name: /^Aprovações pendentes/ });

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a manager decides on many requests at once', async ({ client, page, hr }) => {
      await client.signIn('manuel');
      await badge(page).click();
      await expect(page.getByRole('button', { name: /^\d+ Férias$/ })).toBeVisible();
      await client.expectAccessible();
      await openInbox(page, 'Férias');
      await expect(decideButton(page)).toBeHidden();
      await client.expectAccessible();

      // In two requests Manuel stands in for Alice. The server refuses to decide on one of them.
      const types = page.locator('counted-list button');
      await types.filter({ hasText: 'Alice' }).click();
      const marks = page.getByRole('checkbox');
      await expect(marks).toHaveCount(2);
      for (const mark of await marks.all()) await mark.check();
      await decide(page, 'Aprovar');
      await expect(client.message).toContainText('Erro na submissão');
      await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(2);

      await types.first().click();
      await expect(marks.first()).not.toBeChecked();
      const before = waitingFor(hr, 'manuel');
      await button(page, 'Selecionar tudo').click();
      await decide(page, 'Aprovar', 'Visto & conferido');
      await expect(client.message).toContainText('Decisão registada.');
      await expect(requestCards(page)).toHaveText([/Em fila de espera/]);
      const sent = hr.callsTo('set_wfm_actions')[1].params;
      expect(sent.get('pv_ins_comments')).toBe('Visto & conferido');
      const after = before - sent.getAll('parr_id_ins_act').length;
      expect(waitingFor(hr, 'manuel')).toBe(after);
      await expect(types).toHaveText([/^1Aprov/, /^2Aprov/]);
      await expect(badge(page)).toHaveAccessibleName(new RegExp(`: ${after}$`));
    });

    test('a manager reads a change with its history and proof, and approves it', async ({
      client,
      page,
      hr,
    }) => {
      const waiting = waitingFor(hr, 'manuel');
      const dialog = page.getByRole('dialog');
      await client.signIn('manuel');
      await openRequest(page, ADDRESSES, '1008');
      await expect(shownCards(page).first()).toContainText(/Largo da Fonte Velha.*Rua do Moinho/);
      await client.expectAccessible();

      await button(page, 'Histórico').click();
      await expect(dialog.getByRole('listitem')).toContainText([
        /\d\d-\d\d-\d{4} \d\d:\d\d.*Alterar.*Rui Maquete.*comprovativo.*Manuel Figurante/,
        /Submeter/,
      ]);
      await client.expectAccessible();
      await button(dialog, 'Fechar').click();
      await button(page, /^Anexos/).click();
      await expect(dialog).toContainText('fatura-agua.png');
      await button(dialog, 'Fechar').click();

      await decideButton(page).click();
      await page.getByRole('menuitem', { name: 'Rejeitar' }).click();
      await expect(dialog).toContainText('«Rejeitar»');
      await client.expectAccessible();
      await page.keyboard.press('Escape');
      await expect(dialog).toBeHidden();
      expect(hr.callsTo('set_wfm_actions')).toEqual([]);

      await decide(page, 'Aprovar');
      await expect(requestCards(page)).toHaveText([/1010/]);
      await expect(badge(page)).toHaveAccessibleName(new RegExp(`: ${waiting - 1}$`));
      expect(recordOf(hr.acme, hr.acme.person('rui')!).addresses['MORADA_1']).toContain('Moinho');
    });
  });
}

test.describe('in the app', () => {
  test.use(PHONE);

  test('one "back" leads from the requests to the screen before', async ({ client, page }) => {
    const shell = await enterNativeShell(page);
    const back = () => shell.emit('backButton');
    await client.signIn('manuel');
    await openRequest(page, ADDRESSES, '1008');
    await badge(page).click();
    await expect(page).toHaveURL(/FluxosTrabalho$/);
    await back();
    await decide(page, 'Aprovar');
    await button(requestCards(page, '1010'), /^Consultar/).click();
    await button(page, 'Voltar').click();
    await expect(requestCards(page)).toHaveText([/1010/]);

    await back();
    await expect(page).toHaveURL(/FluxosTrabalho$/);
    await back();
    await expect(page).toHaveURL(/Pessoal$/);
    expect(await shell.calls('App.minimizeApp')).toEqual([]);
  });
});

test('each kind of change shows what would change, and never a password', async ({
  client,
  page,
}) => {
  await client.signIn('manuel');
  const pages: [model: string, employee: string, cards: RegExp[]][] = [
    ['Alteração de identificação', '1009', [/Licenciatura.*Mestrado/]],
    ['Alteração do agregado', '1010', [/Inês.*Outro/, /Inês.*Cônjuge.*Por aprovar/]],
    [
      'Estabelecimento de ensino',
      '1010',
      [/Serra Alta(?!.*Por aprovar)/, /Serra Alta.*Por aprovar/],
    ],
    ['Estabelecimento de ensino', '1008', [/Serra Alta.*Por aprovar/]],
    ['Alteração de documento', '1007', [/Leonor(?!.*Por aprovar)/, /Leonor.*Por aprovar/]],
    ['Estatuto fiscal e pagamento', '1008', [/IBAN.*PT50.*PT50/]],
    [ADDRESSES, '1010', [/•{8}.*•{8}/, /Morada\s+Residência/]],
  ];
  for (const [model, employee, cards] of pages) {
    await openRequest(page, model, employee);
    await expect(shownCards(page)).toContainText(cards);
    await client.expectAccessible();
  }
  expect(await page.content()).not.toContain('clara26');
});

test('an activity shows its error, and a step of the history all who may decide', async ({
  client,
  page,
  hr,
}) => {
  const dialog = page.getByRole('dialog');
  const diploma = approvalsOf(hr.acme).processes.find(({ id }) => id === 502)!;
  diploma.assignees.push(hr.acme.person('alice')!, hr.acme.person('sofia')!);
  diploma.error = ['Sem saldo.', 'No balance.'];
  await client.signIn('manuel');
  await openInbox(page, 'Alteração de identificação');
  await button(page, /^Atividade em erro 1009/).click();
  await expect(dialog).toContainText(/Atividade em erro.*Sem saldo/);
  await client.expectAccessible();
  await button(dialog, 'Fechar').click();

  await button(page, /^Consultar/).click();
  await button(page, 'Atribuído a (3)').click();
  await expect(dialog.getByRole('listitem')).toContainText(['Manuel', 'Alice', 'Sofia']);
  await client.expectAccessible();
});

test('the keyboard alone rejects several requests, and then one', async ({ client, page, hr }) => {
  const reject = async () => {
    await pickByKeys(decideButton(page), 'Rejeitar');
    await expect(page.getByRole('dialog').getByRole('textbox')).toBeFocused();
    for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  };
  const waiting = waitingFor(hr, 'manuel');
  await client.signIn('manuel');
  await openInbox(page, 'Alteração do agregado');
  for (const mark of await page.getByRole('checkbox').all()) await mark.press('Space');
  await reject();
  await expect(page.locator('.kel-no-data')).toBeVisible();
  await expect(page.locator('main')).toBeFocused();

  await openInbox(page, ADDRESSES);
  await button(requestCards(page, '1008'), /^Consultar/).press('Enter');
  await reject();
  await expect(requestCards(page)).toHaveCount(1);
  expect(waitingFor(hr, 'manuel')).toBe(waiting - 3);
  expect(recordOf(hr.acme, hr.acme.person('tiago')!).household).toHaveLength(1);
});

test('neither the back button nor a slow server puts a decision under the wrong request', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('manuel');
  await openRequest(page, 'Alteração de identificação');
  const earlier = page.url();
  await openRequest(page, ADDRESSES, '1008');
  await page.goto(earlier);
  await expect(page).toHaveURL(/Atividades$/);

  const slow = gate();
  hr.disturb('set_wfm_actions', { delay: slow.delay });
  await button(requestCards(page, '1008'), /^Consultar/).click();
  await decide(page, 'Aprovar');
  await expect(decideButton(page)).toBeHidden();
  await openRequest(page, ADDRESSES, '1008');
  await expect(page.getByText('A enviar a decisão…')).toBeVisible();
  await expect(decideButton(page)).toBeHidden();

  await client.open('fenwa/config');
  await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
  const left = waitingFor(hr, 'manuel') - 1;
  slow.open();
  await expect(badge(page)).toHaveAccessibleName(new RegExp(`: ${left}$`));
  await expect(page).toHaveURL(/config$/);
});
