import type { Page } from '@playwright/test';
import { domainsOf } from '../hr-server/data/domains';
import { fieldOverridesOf } from '../hr-server/data/field-rules';
import type { HrServer } from '../hr-server/server';
import { approve } from './support/approve';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { box, openTab, saveButton } from './support/controls';
import { gate } from './support/gate';
import { attach } from './support/scan';

const RUIS_PENDING_ADDRESS = 'Rua do Moinho, 45';

const saveState = (page: Page) => page.locator('record-save-state');
const badge = (page: Page) => page.locator('view-mode-switch .pending');
const oldValues = (page: Page) => page.getByRole('button', { name: 'Valor anterior' });
const shown = (page: Page) => page.locator('identificacao-view-mobile, enderecos-view-mobile');
const edit = (page: Page) => page.getByRole('switch').click();

async function pick(page: Page, field: string, typed: string, option: string) {
  await box(page, field).last().fill(typed);
  await page.getByRole('option', { name: option, exact: true }).click();
}

/** Saves, waits until the change shows as pending, and returns what was sent. */
async function save(page: Page, hr: HrServer) {
  await saveButton(page).click();
  await expect(badge(page)).toBeVisible();
  const { params, files } = hr.callsTo('set_prt_').at(-1)!;
  return { ...Object.fromEntries(params), files: files.map((it) => `${it.field} ${it.name}`) };
}

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a new name is proposed, pending, and current once approved', async ({
      client,
      page,
      hr,
    }) => {
      await client.signIn();
      await expect(shown(page)).toContainText(/14-03-1988 \(\d+\sanos\)/);
      await expect(badge(page)).toBeHidden();
      await client.expectAccessible();

      await edit(page);
      await expect(saveState(page)).toBeEmpty();
      await box(page, 'Nome').fill('Beatriz Modelo Novo');
      await expect(saveState(page)).toHaveText('Para gravar, complete: Título Académico, Anexos');
      await expect(saveState(page).locator('p')).toBeInViewport();
      await box(page, 'Título Académico').pressSequentially('Engenheira');
      await page.keyboard.press('Enter');
      await expect(oldValues(page)).toHaveCount(0);
      await expect(saveButton(page)).toBeHidden();
      await attach(page, 'prova.png', '');
      await expect(page.locator('record-proof')).toContainText('Campo obrigatório');
      await expect(saveButton(page)).toBeHidden();
      await box(page, 'Descrição do Documento').fill('Certidão');
      expect(await save(page, hr)).toEqual({
        pv_id: '57',
        pv_nre: '1007',
        pv_cd_situacao: 'A',
        pv_dt_situacao: '05-03-2012',
        pv_nome_comp: 'Beatriz Modelo Novo',
        pv_nome_redz: 'Beatriz Modelo',
        pv_nome_abrv: 'B. Modelo',
        pv_sexo: 'F',
        pv_est_civil: 'C',
        pv_cd_motivo: '',
        pv_cd_hab_lit: '8',
        pv_cd_conc: '07',
        pv_cd_distr: '16',
        pv_cd_freg: '52',
        pv_cd_pais: 'PT',
        pv_nr_id_inter: '',
        pv_nr_cartao_pnt: '001007',
        pv_titulo: 'Engenheira',
        pv_sit_militar: '',
        pv_cd_pais_nacional: 'PT',
        pv_cod_ident_externa: '',
        pv_desc_file: 'Certidão',
        pv_show_birthday_day: 'S',
        pv_dt_nasc: '14-03-1988',
        pv_dt_est_civil: '07-06-2014',
        files: ['parr_file_just prova.png'],
      });
      await expect(client.message).toContainText('Pedido enviado.');
      await expect(shown(page)).toContainText(/Beatriz Modelo Novo.*Anexos \(1\).*Certidão/s);

      // The form opens with the pending change and its document, which don't count as new changes.
      await edit(page);
      await expect(badge(page)).toBeHidden();
      await expect(box(page, 'Descrição do Documento')).toBeEnabled();
      await oldValues(page).first().click();
      await expect(page.locator('.kel-mark-tip')).toHaveText('Beatriz Exemplo Amostra Modelo');
      await client.expectAccessible();
      await box(page, 'Nome Reduzido').fill('Bia');
      await expect(saveButton(page)).toBeVisible();
      await box(page, 'Nome Reduzido').fill('Beatriz Modelo');
      for (const name of ['Masculino', 'Feminino']) await page.getByRole('radio', { name }).check();
      await expect(saveButton(page)).toBeHidden();

      await box(page, 'Data de Nascimento').fill('15-03-1988');
      await attach(page, 'outra.png', 'Cartão de cidadão');
      expect(await save(page, hr)).toMatchObject({
        pv_dt_nasc: '15-03-1988',
        files: ['parr_file_just outra.png'],
      });
      await page.locator('#colaborador-documento-btn').click();
      await expect(page.getByRole('dialog')).toContainText('outra.png');
      await page.getByRole('button', { name: 'Fechar' }).click();

      await approve(hr);
      await page.reload();
      await expect(shown(page)).toContainText(/Beatriz Modelo Novo.*15-03-1988/s);
      await expect(shown(page)).not.toContainText('Descrição do Documento');
      await expect(badge(page)).toBeHidden();
    });

    test('a new address and its postal code leave all else as it was', async ({
      client,
      page,
      hr,
    }) => {
      await client.signIn();
      await openTab(page, 'Endereços');
      await expect(shown(page)).toContainText('Rua das Camélias, 14 2.º Esq.');
      await client.expectAccessible();

      await edit(page);
      await expect(oldValues(page)).toHaveCount(0);
      await expect(page.getByLabel('Senha do documento')).toHaveValue('abc1');
      await expect(box(page, 'Email').last()).toHaveAttribute('autocomplete', 'home email');
      await page.getByRole('radio', { name: 'Não' }).check();
      await expect(page.getByLabel('Senha do documento')).toBeHidden();
      // Looking into a box and leaving it changes nothing.
      for (const field of ['Código Postal', 'País']) {
        await box(page, field).first().click();
        await page.keyboard.press('Escape');
      }
      await box(page, 'Morada').last().fill('Avenida dos Descobrimentos Portugueses, 1024, 3.º');
      await box(page, 'Código Postal').last().fill('400');
      await pick(page, 'Código Postal', '4000', '4000-322 Porto');
      expect(hr.callsTo('postal_codes').map(({ params }) => params.get('pv_code'))).toEqual([
        '4000',
      ]);
      await attach(page);
      await box(page, 'Email').last().fill('beatriz@correio');
      await expect(saveButton(page)).toBeHidden();
      await box(page, 'Email').last().fill('beatriz@correio.example');
      await client.expectAccessible();

      expect(await save(page, hr)).toEqual({
        pv_id: '77',
        pv_cad_nre: '1007',
        pv_morada_1: 'Avenida dos Descobrimentos Portugueses, ',
        pv_morada_2: '1024, 3.º',
        pv_sc_postal_code_id: '17',
        pv_sc_countries_id: '1',
        pv_morada_corr_1: 'Apartado 27',
        pv_morada_corr_2: '',
        pv_sc_countries_id_corresp: '1',
        pv_sc_postal_code_id_corresp: '5',
        pv_mor_rec_1: '',
        pv_mor_rec_2: '',
        pv_sc_countries_id_recibo: '',
        pv_sc_postal_code_id_recibo: '',
        pv_tel_emprg: '210000000',
        pv_tel_res: '',
        pv_tel_fer: '960000107',
        pv_tel_emerg: '960000207',
        pv_contacto_emerg: 'Duarte Modelo',
        pv_telemovel: '910001007',
        pv_extensao: '307',
        pv_internet: 'beatriz@empresa.example',
        pv_email_pess: 'beatriz@correio.example',
        pv_desc_file: 'Certidão',
        pv_recibo_mail: 'N',
        pv_doc_password: 'abc1',
        files: ['parr_file_just prova.png'],
      });
      await expect(shown(page)).toContainText(/Portugueses, 1024, 3.º.*4000 322 Porto/s);
      await edit(page);
      // Address, postal code, payslip by e-mail, and the description.
      await expect(oldValues(page)).toHaveCount(4);
    });
  });
}

test('each level of the birthplace follows the one above it', async ({ client, page, hr }) => {
  await client.signIn('rui');
  await edit(page);
  await pick(page, 'Distrito', 'p', 'Porto');
  await expect(box(page, 'Concelho')).toHaveValue('');
  await expect(box(page, 'Freguesia')).toBeDisabled();
  await pick(page, 'Concelho', 'gaia', 'Vila Nova de Gaia');
  await pick(page, 'Freguesia', 'a', 'Avintes');
  await pick(page, 'Habilitações Literárias', 'd', 'Doutoramento');
  await attach(page);
  const birthplace = (pais: string, distr: string, conc: string, freg: string) => ({
    pv_cd_pais: pais,
    pv_cd_distr: distr,
    pv_cd_conc: conc,
    pv_cd_freg: freg,
    pv_cd_hab_lit: '9',
  });
  expect(await save(page, hr)).toMatchObject(birthplace('PT', '13', '17', '02'));

  await edit(page);
  await pick(page, 'País', 'e', 'Espanha');
  for (const level of ['Distrito', 'Concelho', 'Freguesia']) {
    await expect(box(page, level)).toBeDisabled();
    await expect(box(page, level)).toHaveValue('');
  }
  expect(await save(page, hr)).toMatchObject(birthplace('ES', '', '', ''));

  await edit(page);
  await pick(page, 'País', 'p', 'Portugal');
  await expect(box(page, 'Distrito')).toBeEnabled();
  await expect(box(page, 'Concelho')).toBeDisabled();
});

test("the organisation's rules decide tabs, switch and fields", async ({ client, page, hr }) => {
  const rules = fieldOverridesOf(hr.acme);
  rules['FenwaColaborador_pessoal'] = { tab4: { visible: false } };
  rules['FenwaColaborador_identificacao']['distrito'] = { editable: false };
  rules['FenwaColaborador_enderecos'] = {};
  await client.signIn('rui');
  await expect(page.getByRole('tab', { name: 'Estabelecimentos Ensino' })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Agregados' })).toBeHidden();

  await edit(page);
  const district = page.locator('form view-field', { hasText: 'Distrito' });
  await expect(district).toContainText('Lisboa');
  await pick(page, 'País', 'f', 'França');
  await expect(district).toBeHidden();
  await attach(page);
  expect(await save(page, hr)).toMatchObject({
    pv_cd_pais: 'FR',
    pv_cd_distr: '',
    pv_cd_conc: '',
  });

  await openTab(page, 'Endereços');
  await expect(shown(page)).toContainText(RUIS_PENDING_ADDRESS);
  await expect(page.getByRole('switch')).toBeHidden();
});

test("a manager changes a colleague's record, and stays on the tab", async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('manuel');
  await openTab(page, 'Endereços');
  await expect(shown(page)).toContainText('Travessa do Relógio');
  await page.locator('#colaborador-ac').fill('prototipo');
  await page.getByRole('option', { name: '1008 - Rui' }).click();
  await expect(shown(page)).toContainText(RUIS_PENDING_ADDRESS);

  await edit(page);
  await page.locator('#enderecos-form-telemovel').fill('930000000');
  await pick(page, 'País', 'b', 'Brasil');
  await attach(page);
  expect(await save(page, hr)).toMatchObject({
    pv_cad_nre: '1008',
    pv_telemovel: '930000000',
    pv_sc_countries_id: '6',
  });
});

test.describe('with a "node" server', () => {
  test.use({ services: 'node' });

  test('a record is corrected in English, with the other domain of marital statuses', async ({
    client,
    page,
    hr,
  }) => {
    const domains = domainsOf(hr.acme);
    domains.set('ESTADO_CIVIL_GRH', domains.get('ESTADO_CIVIL_GHUX')!);
    domains.delete('ESTADO_CIVIL_GHUX');
    await client.signIn('emma');
    await edit(page);
    await page.locator('#identificacao-form-estadoCivil').click();
    await page.getByRole('option', { name: 'Married' }).click();
    await attach(page);
    expect(await save(page, hr)).toMatchObject({ pv_est_civil: 'C', pv_cd_pais: 'GB' });
    await expect(shown(page)).toContainText(/Marital status\s*Married.*Country\s*United Kingdom/s);
    await openTab(page, 'Addresses');
    await expect(shown(page)).toContainText('Professional Contacts');
  });
});

test('a late read shows the spinner, a failed one what to do', async ({ client, page, hr }) => {
  await client.signIn();
  await expect(shown(page)).toBeVisible();

  // The client requests the record before the view and the pending change have arrived.
  const late = gate();
  for (const path of ['get_specs_json', 'get_prt_enderecos'])
    hr.disturb(path, { ...late, times: 1 });
  await openTab(page, 'Endereços');
  await expect.poll(() => hr.callsTo('get_enderecos').length).toBe(1);
  await expect(page.getByRole('progressbar')).toBeVisible();
  late.open();
  await expect(shown(page)).toContainText('Apartado 27');

  const ownText = 'Não foi possível carregar a identificação.';
  const builtIn = /inconsistência nos dados do colaborador\s+1007 na secção Endereços/;
  for (const [tab, path, text] of [
    ['Identificação', 'get_prt_cadastro', ownText],
    ['Endereços', 'get_prt_enderecos', builtIn],
    ['Identificação', 'get_cadastro', ownText],
    ['Endereços', 'get_enderecos', builtIn],
  ] as const) {
    hr.disturb(path, { status: 0, text: `Sem ${path}.`, times: 1 });
    await openTab(page, tab);
    await expect(page.locator('load-state')).toContainText(text);
    await expect(client.message).toContainText(`Sem ${path}.`);
  }
  await client.expectAccessible();
  await openTab(page, 'Identificação');
  await expect(shown(page)).toContainText('Beatriz Exemplo');
});

test('failed lists and a refused or late save lose nothing', async ({ client, page, hr }) => {
  const refuseOnce = (path: string) =>
    hr.disturb(path, { status: 0, text: `Sem ${path}.`, times: 1 });
  await client.signIn('rui');
  await edit(page);
  for (const [field, path, option] of [
    ['Habilitações Literárias', 'habs_liters', 'Mestrado'],
    ['País', 'countries', 'Portugal'],
    ['Distrito', 'distritos', 'Faro'],
    ['Concelho', 'concelhos', 'Loulé'],
    ['Freguesia', 'freguesias', 'Almancil'],
  ]) {
    refuseOnce(path);
    await box(page, field).fill(option[0]);
    await expect(client.message).toContainText(`Sem ${path}.`);
    await pick(page, field, option.slice(0, 2), option);
  }
  await attach(page);

  for (const [how, text] of [
    [
      { body: { status: '1', mensagem: [{ status: 0, text: 'Período fechado.' }] } },
      'Período fechado.',
    ],
    [{ status: 0, text: 'Em manutenção.' }, 'Em manutenção.'],
  ] as const) {
    hr.disturb('set_prt_cadastros', { ...how, times: 1 });
    await saveButton(page).click();
    await expect(client.message).toContainText(text);
    await expect(box(page, 'Freguesia')).toHaveValue('Almancil');
  }
  const late = gate();
  hr.disturb('set_prt_cadastros', late);
  refuseOnce('proc_documents');
  await saveButton(page).click();
  await expect(saveButton(page)).toBeHidden();
  await expect(saveState(page)).toHaveText('A gravar…');
  late.open();
  await expect(shown(page)).toContainText(/Mestrado.*Faro.*Loulé.*Almancil/s);
  await expect(client.message).toContainText('Sem proc_documents.');

  await openTab(page, 'Endereços');
  await edit(page);
  refuseOnce('postal_codes');
  await box(page, 'Código Postal').last().fill('2801');
  await expect(client.message).toContainText('Sem postal_codes.');
  await pick(page, 'Código Postal', '28013', '28013 Madrid');
  await attach(page);
  refuseOnce('set_prt_enderecos');
  await saveButton(page).click();
  await expect(client.message).toContainText('Sem set_prt_enderecos.');
  expect(await save(page, hr)).toMatchObject({
    pv_sc_postal_code_id: '23',
    files: ['parr_file_just prova.png'],
  });
});

test('refused rules and value lists, and late look-ups, lose nothing', async ({
  client,
  page,
  hr,
}) => {
  const people = gate();
  hr.disturb('all_employees', people);
  await client.signIn('rui');
  await expect(shown(page)).toBeVisible();
  hr.disturb('get_specs_json', { status: 0, text: 'Sem regras.', times: 1 });
  await openTab(page, 'Endereços');
  await expect(client.message).toContainText('Sem regras.');
  await expect(shown(page)).toContainText(RUIS_PENDING_ADDRESS);
  await expect(page.getByRole('switch')).toBeHidden();

  await openTab(page, 'Identificação');
  hr.disturb('domains/', { status: 0, text: 'Sem valores.' });
  await edit(page);
  await expect(client.message).toContainText('Sem valores.');
  await box(page, 'Nome').fill('Rui Novo');
  people.open();
  await expect(page.locator('#colaborador-ac')).toHaveValue(/^1008/);

  const list = gate();
  hr.disturb('habs_liters', list);
  await box(page, 'Habilitações Literárias').fill('dout');
  await expect(page.locator('.kel-searching')).toBeVisible();
  list.open();
  await page.getByRole('option', { name: 'Doutoramento' }).click();
  await expect(page.locator('.kel-searching')).toBeHidden();
  await attach(page);

  // Edit mode is left while the save is under way.
  const reply = gate();
  hr.disturb('set_prt_cadastros', reply);
  await saveButton(page).click();
  await edit(page);
  await expect(page.locator('load-state')).toBeVisible();
  reply.open();
  await expect(badge(page)).toBeVisible();
  await expect(shown(page)).toContainText(/Rui Novo.*Solteiro.*Masculino.*Doutoramento/s);
});

test('a pending change is not saved again without its documents', async ({ client, page, hr }) => {
  fieldOverridesOf(hr.acme)['FenwaColaborador_enderecos']['upload'] = { required: false };
  await client.signIn('rui');
  await expect(shown(page)).toBeVisible();
  hr.disturb('proc_documents', { status: 0, text: 'Sem documentos.', times: 2 });
  await openTab(page, 'Endereços');
  await expect(client.message).toContainText('Sem documentos.');
  await expect(shown(page)).toContainText('Comprovativo de morada');
  await edit(page);
  await box(page, 'Extensão').fill('1');
  await expect(saveState(page)).toContainText('Anexos');
  await expect(saveButton(page)).toBeHidden();

  await expect.poll(() => hr.callsTo('proc_documents').length).toBe(2);
  await edit(page);
  await page.getByRole('alertdialog').getByRole('button', { name: 'Confirmar' }).click();
  await edit(page);
  await box(page, 'Extensão').fill('1');
  expect(await save(page, hr)).toMatchObject({
    pv_desc_file: 'Comprovativo de morada',
    files: [expect.stringContaining('parr_file_just')],
  });
});
