import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { payrollOf, sampleIban } from '../hr-server/areas/record/payroll-data';
import { approve } from './support/approve';
import { box, button, saveButton } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const PAYROLL = 'fenwa/Colaborador/Processamento';
const DOCUMENTS = 'fenwa/Colaborador/Documentos';

const badge = (page: Page) => page.locator('view-mode-switch .pending');
const cards = (page: Page) => page.getByRole('article');
const payslips = (page: Page) => page.locator('payslip-rows li');

/** By keyboard, since on the phone most tabs are out of sight. */
async function openTab(page: Page, name: string) {
  const tab = page.getByRole('tab', { name, exact: true });
  // The previous screen has tabs too, so wait until the new one shows.
  await expect(tab).toBeAttached();
  await page.getByRole('tab', { selected: true }).press('Home');
  while (!(await tab.evaluate((it) => it === document.activeElement))) {
    await page.keyboard.press('ArrowRight');
  }
  await page.keyboard.press('Enter');
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}

async function downloaded(page: Page, ask: () => Promise<unknown>) {
  const [download] = await Promise.all([page.waitForEvent('download'), ask()]);
  const text = await readFile(await download.path(), 'latin1');
  expect(text).toMatch(/^%PDF/);
  return { name: download.suggestedFilename(), text };
}

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use({ ...device, services: name === 'phone' ? 'node' : 'oracle' });

    test('every tab shows its data, and is accessible', async ({ client, page }) => {
      test.slow();
      await client.signIn();
      const screens = {
        [PAYROLL]: {
          Remunerações: /2140,00\s+EUR\s*Vencimento base[^]*05-03-2018/,
          'Atributos Dinâmicos': /Apoio à infância\s*75,00 - Por filho/,
          'Entidades e Retenções': /Segurança Social[^]*11900001007/,
          'Estatuto Fiscal': /Casado[^]*Total Deficientes\s*0/,
          Pagamento: /PT50[^]*11-02-2019/,
          'Recibos e Declarações': /Vencimento de janeiro/,
        },
        [DOCUMENTS]: {
          Pessoais: /Carta de condução/,
          Agregado: /Leonor Exemplo Modelo\s*Cartão de Cidadão\s*Por aprovar/,
          Institucionais: /Regulamento interno/,
          Comprovativos: /Curso de primeiros socorros/,
          Declarações: /Seleccione uma declaração/,
        },
      };
      for (const [route, tabs] of Object.entries(screens)) {
        await client.open(route);
        for (const [tab, text] of Object.entries(tabs)) {
          await openTab(page, tab);
          await expect(page.getByRole('tabpanel', { name: tab })).toContainText(text);
          await client.expectAccessible();
        }
      }
    });

    test('a new bank account is sent with all else unchanged, and is pending until approved', async ({
      client,
      page,
      hr,
    }) => {
      const { record } = payrollOf(hr.acme, hr.acme.person('beatriz')!);
      const before = { ...record };
      const iban = sampleIban('123');
      await client.signIn('beatriz', PAYROLL);
      await openTab(page, 'Pagamento');
      await page.getByRole('switch').press('Space');
      await box(page, 'IBAN').fill('PT50123');
      await client.expectAccessible();
      await saveButton(page).press('Enter');
      await expect(client.message).toContainText('O IBAN não é válido');
      await box(page, 'IBAN').fill(iban);
      await saveButton(page).press('Enter');
      await expect(badge(page)).toBeVisible();
      await expect(page.locator('pagamento-view-mobile')).toContainText(iban);

      await openTab(page, 'Estatuto Fiscal');
      await expect(page.locator('estatuto-fiscal-view-mobile')).toBeVisible();
      await expect(badge(page)).toBeHidden();
      await approve(hr);
      expect(record).toEqual({ ...before, IBAN: iban, TX_FX_IRS: '' });
      await openTab(page, 'Pagamento');
      await expect(page.locator('pagamento-view-mobile')).toContainText(iban);
      await expect(badge(page)).toBeHidden();
    });
  });
}

test('a first tax status is proposed with no choice made for the user', async ({
  client,
  page,
  hr,
}) => {
  payrollOf(hr.acme, hr.acme.person('beatriz')!).record = {};
  await client.signIn('beatriz', PAYROLL);
  await openTab(page, 'Estatuto Fiscal');
  await page.getByRole('switch').click();
  await box(page, 'Estado Fiscal').click();
  await page.getByRole('option', { name: 'Casado', exact: true }).click();
  await expect(page.getByRole('radio', { name: 'Sim' })).not.toBeChecked();
  await client.expectAccessible();
  await saveButton(page).click();

  await expect(badge(page)).toBeVisible();
  expect(Object.fromEntries(hr.callsTo('set_prt_cad_venc')[0].params)).toMatchObject({
    pv_cad_nre: '1007',
    pv_est_civil_irs: 'C',
    pv_stat_defic: '',
    pv_adc: 'N',
  });
});

test('one’s own payslips can always be downloaded, a colleague’s never', async ({
  client,
  page,
}) => {
  const year = new Date().getFullYear() - 1;
  const picker = page.locator('kel-colaborador');
  await client.signIn('manuel', PAYROLL);
  await expect(page.locator('remuneracoes-card').first()).toBeVisible();
  await picker.getByRole('combobox').fill('Rui');
  await page.getByRole('option', { name: /Rui/ }).click();
  await expect(cards(page).first()).toContainText('1475,00');
  await openTab(page, 'Recibos e Declarações');
  await expect(payslips(page).first()).toBeVisible();
  await expect(payslips(page).getByRole('button')).toHaveCount(0);

  await picker.getByRole('button').click();
  await page.keyboard.press('Escape');
  await expect(payslips(page).getByRole('button').first()).toBeVisible();
  await box(page, 'Ano').click();
  await page.getByRole('option', { name: String(year) }).click();
  const payslip = await downloaded(page, () => button(page, /mai Vencimento/).press('Enter'));
  expect(payslip.name).toBe(`${year}_5.pdf`);
  expect(payslip.text).toContain('Manuel');
  // On Android, a file replaces another one of the same name.
  const second = await downloaded(page, () => button(page, /Subsídio de Natal/).click());
  expect(second.name).toBe(`${year}_11_2.pdf`);
  const declaration = await downloaded(page, () => button(page, /Rendimentos de/).click());
  expect(declaration.name).toBe(`${year}_Declaração.pdf`);
});

test('a personal document, a regulation and a proof can be downloaded', async ({
  client,
  page,
}) => {
  await client.signIn('beatriz', DOCUMENTS);
  await button(page, /^Opções Carta de condução/).click();
  const licence = await downloaded(page, () => page.getByRole('menuitem').click());
  expect(licence.text).toContain('Carta de condução');

  await openTab(page, 'Institucionais');
  const rules = await downloaded(page, () => button(page, /Regulamento interno/).press('Enter'));
  expect(rules.name).toBe('regulamento-interno.pdf');

  await openTab(page, 'Comprovativos');
  const proof = await downloaded(page, () => button(page, /Contrato de trabalho/).click());
  expect(proof.text).toContain('Beatriz');
});

test('a declaration asks for what it needs and comes as a file', async ({ client, page, hr }) => {
  const picker = box(page, '1º Seleccione uma declaração');
  const pick = async (text: string) => {
    await picker.fill(text);
    await expect(page.getByRole('option')).toHaveCount(1);
    await page.keyboard.press('Enter');
  };
  await client.signIn('beatriz', DOCUMENTS);
  await openTab(page, 'Declarações');
  await pick('VÍNCULO');
  await expect(saveButton(page)).toHaveAccessibleName('Descarregar declaração');
  await expect(page.getByText('2º Preencha os campos')).toBeHidden();

  await pick('rendimentos');
  await expect(box(page, 'Finalidade')).toContainText('Crédito bancário');
  await expect(page.getByRole('img', { name: 'Por completar' })).toHaveCount(1);
  await expect(saveButton(page)).toBeHidden();
  await client.expectAccessible();
  await box(page, 'Entidade de destino').fill('Banco Exemplo');
  await page.getByRole('textbox', { name: 'Meses a incluir' }).fill('0');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await expect(box(page, 'Data de referência')).toBeFocused();
  await expect(page.getByRole('dialog')).toBeHidden();
  await box(page, 'Data de referência').dblclick();
  await expect(page.getByRole('dialog').locator(':focus')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(box(page, 'Data de referência')).toBeFocused();
  await box(page, 'Data de referência').fill('05-03-2024');

  const file = await downloaded(page, () => saveButton(page).press('Enter'));
  expect(file.name).toBe('Declaração de rendimentos.pdf');
  const [{ params }] = hr.callsTo('download_report');
  expect([...params].map(([, value]) => value).join('|')).toBe(
    'p_entidade|Banco Exemplo|p_fim|C|p_meses|0|p_data|05-03-2024|p_obs||1007|7',
  );

  await openTab(page, 'Pessoais');
  await expect(saveButton(page)).toBeHidden();
});
