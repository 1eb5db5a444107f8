import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { recordOf } from '../hr-server/areas/record/employee-records';
import { fieldOverridesOf } from '../hr-server/data/field-rules';
import { approve } from './support/approve';
import { openTab } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { gate } from './support/gate';

const ROUTE = 'fenwa/Colaborador/Pessoal';
const BADGE = 'Por aprovar';
const SAVE_MEMBER = 'set_prt_agregados';
const SAVE_SCHOOL = 'set_prt_cad_estab';
const scan = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: readFileSync('hr-server/data/sample-scan.png'),
});

/** What a user sees and does on the two tabs. */
function screenOf(page: Page) {
  const dialog = page.getByRole('dialog');
  const cards = page.getByRole('article');
  const card = (name: string) => page.getByRole('article', { name });
  const box = (name: string) => dialog.getByRole('textbox', { name });
  const choice = (name: string) => dialog.getByRole('combobox', { name });
  const button = (name: string) => dialog.getByRole('button', { name, exact: true });
  const tab = (name: string) => openTab(page, name);
  return {
    ...{ dialog, cards, card, box, choice, button, tab },
    add: page.locator('#float-action-button'),
    oldValues: dialog.locator('.kel-pending'),
    async reopen(name: string) {
      await tab('Endereços');
      await expect(page.locator('enderecos-view-mobile')).toBeVisible();
      await tab(name);
    },
    async act(name: string, entry: string) {
      await card(name).getByRole('button').click();
      await page.getByRole('menuitem', { name: entry }).click();
    },
    async choose(name: string, option: string) {
      await choice(name).click();
      await page.getByRole('option', { name: option, exact: true }).click();
      await expect(page.getByRole('listbox')).toBeHidden();
    },
    async confirm() {
      await button('Confirmar').click();
      await expect(dialog).toBeHidden();
    },
  };
}

for (const { viewport } of [DESKTOP, PHONE]) {
  test.describe(`in a browser ${viewport.width} px wide`, () => {
    test.use({ viewport });
    test.slow();

    test('a member is added with its documents, amended while pending, and approved', async ({
      client,
      page,
      hr,
    }) => {
      const { dialog, cards, card, box, choice, button, ...user } = screenOf(page);
      await client.signIn('beatriz', ROUTE);
      await user.tab('Agregados');
      await expect(cards).toHaveCount(3);
      await user.add.click();
      await box('Nome').fill('Inês Modelo');
      await box('Data de Nascimento').fill('03-02-2020');
      await expect(button('Confirmar')).toBeDisabled();
      await button('Confirmar').press('Enter');
      await expect(choice('Grau de Parentesco')).toBeFocused();
      await user.choose('Grau de Parentesco', 'Filho');
      await expect(button('Confirmar')).toBeEnabled();
      await user.choose('IRS', 'Sim');
      await expect(choice('Tipo Pag.')).toBeHidden();
      await user.choose('Estado Sub. Escolar', 'Ativo');
      await user.choose('Tipo Pag.', 'Anual');

      const choosers = dialog.locator('input[type=file]');
      await expect(box('Descrição do Documento')).toBeDisabled();
      const photo = { ...scan('foto.png'), buffer: Buffer.alloc(3_000_000) };
      await choosers.first().setInputFiles(photo);
      await expect(dialog.getByText(/^foto.png.*demasiado grande/)).toBeInViewport({ ratio: 1 });
      await choosers.first().setInputFiles(scan('cedula.png'));
      await choosers.last().setInputFiles(scan('matricula.png'));
      await expect(button('Confirmar')).toBeDisabled();
      await box('Descrição do Documento').fill('Cédula');
      await expect(dialog).toContainText('matricula.png');
      await client.expectAccessible();
      await user.confirm();

      const [{ params, files }] = hr.callsTo(SAVE_MEMBER);
      expect(Object.fromEntries([...params].filter(([, value]) => value))).toEqual({
        pv_nome_agregado: 'Inês Modelo',
        pv_cad_nre: '1007',
        pv_sexo: 'F',
        pv_grau_parent: 'F',
        pv_afecta_irs: 'S',
        pv_dt_nasc: '03-02-2020',
        pv_desc_file: 'Cédula',
        pv_status_sesc: 'A',
        pv_tp_pag_sesc: 'A',
      });
      expect(files).toMatchObject([
        { field: 'parr_file_just', name: 'cedula.png' },
        { field: 'parr_file_sesc', name: 'matricula.png' },
      ]);
      await expect(cards.first()).toContainText(
        new RegExp(`Inês Modelo.*Filho.*${BADGE}.*03-02-2020 \\(`),
      );
      await client.expectAccessible();

      // A pending addition has no old values. It can't be saved until its documents have loaded.
      const documents = gate();
      hr.disturb('get_wfm_proc_documents', { delay: documents.delay, times: 1 });
      await user.act('Inês', 'Editar');
      await box('Nome').fill('Inês Exemplo Modelo');
      await expect(button('Confirmar')).toBeDisabled();
      documents.open();
      await expect(box('Descrição do Documento')).toHaveValue('Cédula');
      await box('Descrição do Documento').fill('Cédula e matrícula');
      await expect(user.oldValues).toHaveCount(0);
      await expect(dialog.getByText('cedula.png')).toHaveCount(1);
      await choosers.first().setInputFiles(scan('cartao.png'));
      await expect(dialog).toContainText('cartao.png');
      await user.confirm();
      expect(hr.callsTo(SAVE_MEMBER)[1].files).toMatchObject([
        { field: 'parr_file_just', name: 'cartao.png' },
      ]);

      await user.act('Inês Exemplo', 'Editar');
      await expect(dialog).toContainText('cartao.png');
      await button('Cancelar').click();
      await expect(dialog).toBeHidden();

      await approve(hr);
      await user.reopen('Agregados');
      await expect(cards).toHaveCount(4);
      await expect(card('Inês Exemplo')).not.toContainText(BADGE);
    });

    test('schools are added and changed, pending and then approved', async ({
      client,
      page,
      hr,
    }) => {
      const { cards, card, box, choice, button, ...user } = screenOf(page);
      const sent = () => hr.callsTo(SAVE_SCHOOL).at(-1)?.params.toString();
      await client.signIn('beatriz', ROUTE);
      await user.tab('Estabelecimentos');
      await expect(cards).toHaveCount(2);
      await user.add.click();
      await choice('Estabelecimento').fill('terras');
      await expect(page.getByRole('option')).toHaveText(['Sem resultados']);
      await choice('Estabelecimento').fill('univ');
      await expect(page.getByRole('option')).toHaveCount(2);
      await page.getByRole('option', { name: 'Terras do Sul' }).click();
      await box('Data de Início').fill('15-09-2020');
      await client.expectAccessible();
      await user.confirm();
      expect(sent()).toBe(
        'pv_id=&pv_initial_id=&pv_nre=1007&pv_estab_ensino_id=44&pv_dt_ini=15-09-2020',
      );
      await expect(cards.first()).toContainText(new RegExp(`Terras do Sul.*${BADGE}`));

      await user.act('Vale Sereno', 'Editar');
      await box('Data de Fim').fill('30-06-2001');
      await box('Data de Fim').blur();
      await expect(page.getByRole('dialog')).toContainText('A data não pode ser anterior');
      await box('Data de Fim').fill('30-06-2007');
      await user.confirm();
      expect(sent()).toBe(
        'pv_id=&pv_initial_id=71&pv_nre=1007&pv_estab_ensino_id=40&pv_dt_ini=15-09-2003&pv_dt_fim=30-06-2007',
      );
      await expect(card('Vale Sereno')).toContainText(BADGE);
      await client.expectAccessible();

      await user.act('Vale Sereno', 'Editar');
      await expect(user.oldValues).toHaveText([/Data de Fim/]);
      await box('Data de Fim').fill('31-07-2007');
      await user.confirm();
      expect(sent()).toMatch(/^pv_id=\d+&pv_initial_id=71&/);
      expect(hr.callsTo('pay_cad_param_json.get_estab_ensino')).toHaveLength(1);

      await approve(hr);
      await user.reopen('Estabelecimentos');
      await expect(card('Vale Sereno')).toContainText('31-07-2007');
      await expect(cards).toHaveCount(3);
      await expect(page.getByText(BADGE)).toHaveCount(0);
    });
  });
}

test('a member is changed and another removed; the server refuses a third', async ({
  client,
  page,
  hr,
}) => {
  const { dialog, cards, card, box, choice, button, ...user } = screenOf(page);
  await client.signIn('beatriz', ROUTE);
  await user.tab('Agregados');
  await user.act('Leonor', 'Remover');
  await expect(dialog).toContainText(/Remover Leonor.*Deseja remover.*também serão removidos/);
  await client.expectAccessible();
  await button('Remover').click();
  await expect(client.message).toContainText('subsídio escolar ativo');
  await expect(card('Leonor')).not.toContainText(BADGE);
  await expect(user.add).toBeVisible();
  await expect(card('Leonor').getByRole('button')).toBeFocused();

  await user.act('Leonor', 'Editar');
  await expect(dialog.getByRole('heading')).toBeFocused();
  await box('Nome').fill('Leonor');
  await expect(button('Confirmar')).toBeEnabled();
  await box('Nome').fill('Leonor Exemplo Modelo');
  await expect(button('Confirmar')).toBeDisabled();
  await user.choose('IRS', 'Não');
  await expect(choice('Sub. Escolar')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancelar' }).click();
  await user.confirm();
  expect(Object.fromEntries(hr.callsTo(SAVE_MEMBER)[0].params)).toMatchObject({
    pv_cd_agregado: '2',
    pv_afecta_irs: 'N',
    pv_status_sesc: '',
    pv_tp_pag_sesc: '',
    // The view file hides these two fields, so their stored values are sent.
    pv_nv_escolar: '2',
    pv_tp_segurado: 'C',
  });
  await expect(card('Leonor')).toContainText(BADGE);
  await user.act('Leonor', 'Editar');
  await expect(user.oldValues).toHaveText([/IRS/]);
  await button('Cancelar').click();

  const removal = gate();
  hr.disturb('del_prt_agregado', { delay: removal.delay, times: 1 });
  await user.act('Tomás', 'Remover');
  await button('Remover').click();
  await expect(button('Remover')).toBeDisabled();
  await page.keyboard.press('Escape');
  removal.open();
  await expect(card('Tomás')).toContainText(BADGE);
  await expect(card('Tomás').getByRole('button')).toBeFocused();

  await approve(hr);
  await user.reopen('Agregados');
  await expect(cards).toHaveText([/Duarte/, /Leonor.*IRS\s*Não/]);
  await expect(page.getByText(BADGE)).toHaveCount(0);
});

test("a manager adds to a colleague's household, under that colleague's field rules", async ({
  client,
  page,
  hr,
}) => {
  const { dialog, card, box, choice, button, ...user } = screenOf(page);
  const shown = { visible: true, editable: true, employees: ['1008'] };
  Object.assign(fieldOverridesOf(hr.acme)['FenwaColaborador_agregados'], {
    tipoSegurado: shown,
    nivelEscolar: shown,
    statusSesc: { required: true },
  });
  await client.signIn('manuel', ROUTE);
  await user.tab('Agregados');
  await expect(card('Helena')).toBeVisible();
  await page.locator('#colaborador-ac').fill('prototipo');
  await page.getByRole('option', { name: '1008 - Rui' }).click();
  await expect(page.getByRole('heading', { name: 'Sem dados' })).toBeVisible();
  await client.expectAccessible();

  await user.add.click();
  await box('Nome').fill('Vasco Maquete');
  await box('Data de Nascimento').fill('01-01-2010');
  await user.choose('Grau de Parentesco', 'Filho');
  await user.choose('Tipo Segurado', 'Descendente');
  await choice('Nível Escolar').fill('s');
  await expect(page.getByRole('option')).toHaveText(['Secundário', 'Superior']);
  await page.getByRole('option').first().click();
  // The school allowance is required, but the form only asks for it if "IRS" is "Sim".
  await expect(button('Confirmar')).toBeEnabled();
  await user.choose('IRS', 'Sim');
  await expect(button('Confirmar')).toBeDisabled();
  await user.choose('IRS', 'Não');
  await dialog.locator('input[type=file]').first().setInputFiles(scan('engano.png'));
  await box('Descrição do Documento').fill('Engano');
  await dialog.getByRole('button', { name: 'Remover ficheiro' }).click();
  await user.confirm();
  const [{ params, files }] = hr.callsTo(SAVE_MEMBER);
  expect(Object.fromEntries(params)).toMatchObject({ pv_cad_nre: '1008', pv_desc_file: '' });
  expect(files).toEqual([]);

  await user.act('Vasco', 'Remover');
  await dialog.getByRole('button', { name: 'Cancelar' }).click();
  await expect(card('Vasco')).toContainText(/Secundário.*Descendente/);
});

test('a school without an establishment can be edited', async ({ client, page, hr }) => {
  const { cards, ...user } = screenOf(page);
  const [school] = recordOf(hr.acme, hr.acme.person('1007')!).schools;
  school['ESTAB_ENSINO_ID'] = '';
  await client.signIn('beatriz', ROUTE);
  await user.tab('Estabelecimentos');
  await cards.first().getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  await user.choose('Estabelecimento', 'Universidade do Litoral Norte');
  await user.confirm();
  expect(hr.callsTo(SAVE_SCHOOL)[0].params.get('pv_initial_id')).toBe(school['ID']);
});

test('when a call fails or is late, the user is told and nothing is lost', async ({
  client,
  page,
  hr,
}) => {
  test.slow();
  const { dialog, cards, card, box, choice, button, ...user } = screenOf(page);
  const refuse = (part: string, status = -1) =>
    hr.disturb(part, { status, text: 'Em manutenção.', times: 1 });
  await client.signIn('beatriz', ROUTE);

  for (const [tab, read] of [
    ['Agregados', 'get_prt_agregados'],
    ['Agregados', 'get_agregados'],
    ['Estabelecimentos', 'get_prt_estab_ensino'],
    ['Estabelecimentos', 'pay_cad_ident_json.get_estab_ensino'],
  ]) {
    refuse(read);
    await user.reopen(tab);
    await expect(page.locator('load-state')).toContainText(
      /Não foi possível carregar.*Tentar de novo/,
    );
    await expect(cards).toHaveCount(0);
  }

  // If the household arrives after the user has left its tab, the next tab must not get its button.
  const household = gate();
  hr.disturb('get_agregados', { delay: household.delay, times: 1 });
  const asked = page.waitForRequest(/get_agregados/);
  await user.tab('Agregados');
  const late = await asked;
  await user.tab('Endereços');
  await expect(page.locator('enderecos-view-mobile')).toBeVisible();
  household.open();
  await late.response();
  await client.expectAccessible();
  await expect(user.add).toBeHidden();

  await user.tab('Estabelecimentos');
  refuse('pay_cad_param_json.get_estab_ensino');
  await user.add.click();
  await expect(dialog).toContainText('Não foi possível carregar a lista');
  await box('Data de Início').fill('15-09-2020');
  await expect(button('Confirmar')).toBeDisabled();
  await button('Tentar de novo').click();
  await user.choose('Estabelecimento', 'Universidade das Terras do Sul');
  await user.confirm();
  await user.act('Litoral', 'Editar');
  await expect(choice('Estabelecimento')).toHaveValue('Universidade do Litoral Norte');
  await box('Data de Fim').fill('01-08-2011');
  hr.disturb(SAVE_SCHOOL, { status: 0, text: 'Período fechado.', times: 1 });
  await button('Confirmar').click();
  await expect(client.message).toContainText('Período fechado.');
  hr.disturb(SAVE_SCHOOL, { body: { status: 1, mensagem: [] }, times: 1 });
  await button('Confirmar').click();
  await expect(client.message).toContainText('possível confirmar se ficou registado');
  await user.confirm();
  await expect(card('Litoral')).toContainText('01-08-2011');

  await user.tab('Agregados');
  refuse('get_niveis_escolaridade', 0);
  refuse('get_tipo_segurados');
  await user.act('Leonor', 'Editar');
  await box('Nome').fill('Leonor Modelo');
  hr.disturb(SAVE_MEMBER, { status: 0, text: 'Pedidos suspensos.', times: 1 });
  await button('Confirmar').click();
  await expect(client.message).toContainText('Pedidos suspensos.');
  const save = gate();
  hr.disturb(SAVE_MEMBER, { delay: save.delay, times: 1 });
  await button('Confirmar').click();
  await expect(dialog.getByRole('progressbar')).toBeVisible();
  await page.keyboard.press('Escape');
  save.open();
  await expect(card('Leonor Modelo')).toContainText(BADGE);
  expect(hr.callsTo(SAVE_MEMBER).map(({ params }) => params.get('pv_nv_escolar'))).toEqual([
    '2',
    '2',
  ]);

  // If the pending documents can't be read, a save without a new file would remove them. So the form
  // requires one.
  refuse('get_wfm_proc_documents');
  await user.act('Leonor Modelo', 'Editar');
  await box('Nome').fill('Leonor');
  await expect(dialog).toContainText('Não foi possível carregar os anexos');
  await expect(button('Confirmar')).toBeDisabled();
  await dialog.locator('input[type=file]').first().setInputFiles(scan('cedula.png'));
  await expect(dialog).not.toContainText('Não foi possível carregar');
  await box('Descrição do Documento').fill('Cédula');
  await user.confirm();
});

test.describe('with a "node" server', () => {
  test.use({ services: 'node' });

  test('an English user adds a member, and can take a document back', async ({ client, page }) => {
    const { dialog, card, box, button, ...user } = screenOf(page);
    await client.signIn('emma', ROUTE);
    await user.tab('Family');
    await user.add.click();
    await box('Name').fill('Oliver Sample');
    await box('Date of birth').fill('01-01-1990');
    await user.choose('Relationship', 'Spouse');
    await dialog.locator('input[type=file]').first().setInputFiles(scan('passport.png'));
    await expect(button('Confirm')).toBeDisabled();
    await dialog.getByRole('button', { name: /^Remove/ }).click();
    await button('Confirm').click();
    await expect(card('Oliver')).toContainText(/Spouse.*Awaiting approval/);
    await user.tab('Educational');
    await expect(card('Terras do Sul')).toContainText('Start Date');
  });
});

test.describe('in the phone app', () => {
  test.use(PHONE);

  test('both tabs are read-only', async ({ client, page }) => {
    const { cards, card, add, tab } = screenOf(page);
    await client.signIn('beatriz', ROUTE);
    for (const [name, shown] of [
      ['Agregados', 'Leonor'],
      ['Estabelecimentos', 'Litoral'],
    ]) {
      await tab(name);
      await expect(card(shown)).toBeVisible();
      await expect(cards.getByRole('button')).toHaveCount(0);
      await expect(add).toBeHidden();
      await client.expectAccessible();
    }
  });
});
