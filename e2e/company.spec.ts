import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { box, button, openTab, portal } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const AREA = 'fenwa/Colaborador';

/** The tabs of each screen, with something that each tab shows about Beatriz. */
const TABS = {
  Empresarial: {
    Gerais: /05-03-2012 \(\d+\sanos\).*Manuel Esboço Figurante/s,
    'Centro de Custo': 'Projetos e inovação',
    Colocação: 'Ambiente e qualidade',
    Vínculo: /Sem termo.*Em vigor.*A termo certo(?!.*Em vigor)/s,
  },
  Profissional: {
    'Descrição de Funções': 'Técnica de ambiente',
    'Classificações Internas': 'Técnico superior II',
    'Classificações Oficiais': 'Acordo de empresa',
    Equipas: 'Equipa de primeiros socorros',
  },
};

const cards = (page: Page) => page.getByRole('article');

for (const [device, options] of [
  ['phone', { ...PHONE, services: 'node' }],
  ['desktop', DESKTOP],
] as const) {
  test.describe(device, () => {
    test.use(options);

    test('every tab shows its job data, and the phone app offers no actions', async ({
      client,
      page,
    }) => {
      await client.signIn();
      for (const [screen, tabs] of Object.entries(TABS)) {
        await client.open(`${AREA}/${screen}`);
        for (const [tab, shown] of Object.entries(tabs)) {
          await openTab(page, tab);
          await expect(portal(page)).toContainText(shown);
          if (device === 'phone') await expect(cards(page).getByRole('button')).toHaveCount(0);
          await client.expectAccessible();
        }
      }
    });
  });
}

test('a manager sees each colleague’s cost centres, read once', async ({ client, page, hr }) => {
  await client.signIn('manuel', `${AREA}/Empresarial`);
  await openTab(page, 'Centro de Custo');
  await expect(cards(page)).toContainText('Serviços centrais');
  for (const [name, shown] of [
    ['Rui', cards(page).filter({ hasText: 'Armazém e frota' })],
    ['Tiago', page.locator('.kel-no-data')],
  ] as const) {
    // The box keeps the focus after the first choice. Typing must replace the name even so.
    await page.locator('#colaborador-ac').click();
    await page.keyboard.type(name);
    await page.getByRole('option', { name }).click();
    await expect(shown).toBeVisible();
  }
  const asked = hr.callsTo('get_info_custos').map(({ params }) => params.get('pv_cad_nre'));
  expect(asked).toEqual(['1003', '1008', '1010']);
});

test('a second change of a placement keeps the first one, and the dates nobody changed', async ({
  client,
  page,
  hr,
}) => {
  const dialog = page.getByRole('dialog', { name: 'Editar Colocação' });
  async function edit(index: number) {
    await cards(page).nth(index).getByRole('button').click();
    await page.getByRole('menuitem', { name: 'Editar' }).click();
  }
  await client.signIn('rui', `${AREA}/Empresarial`);
  await openTab(page, 'Colocação');

  await edit(0);
  await expect(button(dialog, 'Confirmar')).toBeDisabled();
  await box(page, 'Área Funcional').fill('fin');
  await page.getByRole('option', { name: 'Finanças' }).click();
  await client.expectAccessible();
  hr.disturb('chg_sub_estab', { status: 0, text: 'Período fechado', times: 1 });
  await button(dialog, 'Confirmar').click();
  await expect(client.message).toContainText('Período fechado');
  await expect(portal(page)).not.toContainText('Finanças');
  await button(dialog, 'Confirmar').click();
  await expect(dialog).toBeHidden();
  await expect(cards(page).filter({ hasText: 'Finanças' })).toHaveCount(2);

  await edit(1);
  await box(page, 'Data de Colocação').fill('02-05-2020');
  await button(dialog, 'Confirmar').click();
  await expect(cards(page).filter({ hasText: '02-05-2020' })).toHaveCount(2);
  expect([...hr.callsTo('chg_sub_estab')[2].params]).toEqual([
    ['pv_id', '308'],
    ['pv_cad_nre', '1008'],
    ['pv_cd_sub_estab', 'B1'],
    ['pv_dt_sub_estab', '02-05-2020'],
    ['pv_cd_areaf', '10'],
    ['pv_dt_areaf', '26-10-2015'],
  ]);
});

test('a job description is shown in steps, and its document can be downloaded', async ({
  client,
  page,
}) => {
  await client.signIn('beatriz', `${AREA}/Profissional/FuncoesInternasDesc`);
  await button(page, 'Consultar Técnica de ambiente').click();
  await expect(portal(page).locator('b', { hasText: 'obrigações ambientais' })).toBeVisible();
  await expect(page.locator('#colaborador-ac')).toBeHidden();
  await page.locator('[data-tour-step=stepper-next]').click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Auditorias' })).toBeVisible();
  await client.expectAccessible();

  const download = page.waitForEvent('download');
  await button(page, 'Download').click();
  expect(readFileSync(await (await download).path(), 'latin1')).toMatch(/^%PDF/);
  await button(portal(page), 'Voltar').click();
  await expect(cards(page)).toHaveCount(2);
});

test('birthdays come in pages of ten, today’s first', async ({ client, page, hr }) => {
  await client.signIn('manuel', `${AREA}/Aniversarios`);
  await expect(cards(page)).toHaveCount(10);
  const today = new Date().toLocaleDateString('sv').split('-').reverse().join('-');
  await expect(cards(page).first()).toContainText(today);
  await expect(page.locator('#colaborador-ac')).toBeHidden();
  await client.expectAccessible();
  await page.locator('.mat-mdc-paginator-navigation-next').click();
  await expect(page.getByRole('article', { name: 'L. Figurino' })).toBeVisible();
  expect(hr.callsTo('get_birthdays')).toHaveLength(1);
});

test.describe('on a phone that four cards do not fill', () => {
  test.use(PHONE);

  test('more birthdays come by themselves, and then with each scroll to the end', async ({
    client,
    page,
  }) => {
    await client.signIn('beatriz', `${AREA}/Aniversarios`);
    await expect(cards(page)).toHaveCount(8);
    await portal(page).evaluate((area) =>
      area.scrollTo(0, area.scrollHeight - area.clientHeight - 1),
    );
    await expect(cards(page)).toHaveCount(12);
    await client.expectAccessible();
  });
});
