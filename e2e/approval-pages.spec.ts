import type { Page } from '@playwright/test';
import { reportsOf } from '../hr-server/areas/expenses/reports';
import { timeOf } from '../hr-server/areas/time/time-records';
import { box, button } from './support/controls';
import { gate } from './support/gate';
import { decide, decideButton, openRequest } from './support/inbox';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const TIAGO = '1010';

/** The kind of request, the employee's number, the page's selector, and what the page must show. */
type Request = [string, string, string, RegExp];

const TIME: Request[] = [
  ['Ausências', TIAGO, 'detalhe-ausencia', /Tiago.*Data de fim.*Consulta médica/],
  ['Tarefas', TIAGO, 'detalhe-tarefas', /imputáveis\s*02:00.*Projeto\s*Novo armazém/],
  ['Marcações', TIAGO, 'detalhe-marcacao', /Sentido\s*Saída.*18:40/],
  ['Troca de horário', TIAGO, 'detalhe-troca-horario', /Horário semanal.*Entrada flexível/],
  ['Trabalho suplementar', TIAGO, 'detalhe-trabalhoSuplementar', /Pico.*ENTRADA.*Consulta médica/],
  ['Disponibilidades', TIAGO, 'app-detalhe-dispo-mobile', /Prevenção do armazém.*23:00/],
];

const OTHERS: Request[] = [
  [
    'Relatório de despesas',
    TIAGO,
    'detalhe-despesas-mobile',
    /Feira.*1\s247,30.*rejeitada\s*Não.*74,00 EUR/,
  ],
  ['Adiantamentos', '1007', 'detalhe-adiantamentos', /Beatriz.*A-63.*EUR/],
  ['Viagens', '1008', 'detalhe-viagens', /Início.*Motivo/],
  ['Candidaturas a formação', '1009', 'detalhe-formacao-mobile', /socorros.*Sofia.*Suporte básico/],
  ['Renovação de contrato', '', 'app-detalhe-renovacao-contrato', /A termo certo/],
];

async function chooseFromMenu(page: Page, card: string, entry: string): Promise<void> {
  await button(page.locator(card).first(), /^Opções/).click();
  await page.getByRole('menuitem', { name: entry }).click();
}

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    for (const [kind, requests] of Object.entries({ time: TIME, other: OTHERS })) {
      test(`each ${kind} request shows what it asks for`, async ({ client, page }) => {
        test.slow();
        await client.signIn('manuel');
        for (const [model, employee, selector, shown] of requests) {
          await openRequest(page, model, employee);
          await expect(page.locator(selector)).toContainText(shown);
          await client.expectAccessible();
        }
      });
    }
  });
}

test('a list that could not be read says so, and its request stays', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('manuel');
  for (const [model, employee, call, stays] of [
    ['Férias', TIAGO, 'get_hol_abs_between_dates', 'holidayCard'],
    ['Trabalho suplementar', TIAGO, 'get_marks', 'extraworkCard'],
    ['Trabalho suplementar', TIAGO, 'get_absents_list', 'marking-days'],
    ['Candidaturas a formação', '1009', 'inst_session', '.trainers'],
    ['Disponibilidades', TIAGO, 'getDispRecords', 'h1'],
  ]) {
    const mend = hr.disturb(call, { drop: true });
    await openRequest(page, model, employee);
    const screen = page.locator('detalhe-generico-mobile');
    await expect(screen.getByRole('alert')).toContainText('Não foi possível contactar o servidor');
    await expect(screen.locator(stays)).toBeVisible();
    mend();
  }
});

test('nobody can decide on a request before it has loaded', async ({ client, page, hr }) => {
  const read = gate();
  hr.disturb('prt_enderecos_json', { delay: read.delay, http: 500, times: 1 });
  await client.signIn('manuel');
  await openRequest(page, 'Alteração de endereços', '1008');
  await expect(page.locator('kel-ng-ui-preloader')).toBeVisible();
  await expect(decideButton(page)).toBeHidden();
  read.open();
  await expect(page.locator('detail-state')).toContainText('Não foi possível carregar');
  await expect(decideButton(page)).toBeHidden();
  await button(page, 'Tentar de novo').click();
  await expect(decideButton(page)).toBeVisible();
});

test('the approver amends extra work before deciding on it', async ({ client, page, hr }) => {
  const work = timeOf(hr.acme).extraWork.all.find(({ grounds }) => grounds === 'Pico de trabalho')!;
  const { groundsDay } = work;
  await client.signIn('manuel');
  await openRequest(page, 'Trabalho suplementar', TIAGO);

  await chooseFromMenu(page, 'extraworkCard', 'Editar fundamentação');
  await box(page, 'Fundamentação').fill('Inventário anual');
  await client.expectAccessible();
  await button(page, 'Confirmar').click();
  await expect(page.locator('extraworkCard')).toContainText('Inventário anual');

  const change = gate();
  hr.disturb('change_premio_chamada', { delay: change.delay });
  await chooseFromMenu(page, 'extraworkCard', 'Inativar prémio de chamada');
  await button(page, 'CONFIRMAR').click();
  await expect(page.getByText('A alterar o pedido…')).toBeVisible();
  await expect(decideButton(page)).toBeHidden();
  change.open();
  await expect(client.message).toContainText('Prémio de chamada alterado.');

  await decide(page, 'Aprovar');
  await expect
    .poll(() => work)
    .toMatchObject({ status: 'APR', callPremium: false, planType: 'E', groundsDay });
});

test('one availability record is rejected, and the rest approved', async ({ client, page, hr }) => {
  const { availability } = timeOf(hr.acme);
  const sample = availability.all.find(({ group }) => group)!;
  for (let more = 0; more < 28; more++) availability.add(sample);
  await client.signIn('manuel');
  await openRequest(page, 'Disponibilidades', TIAGO);
  await expect(page.locator('app-disponibilidade-card')).toHaveCount(30);
  await page.locator('main').evaluate((area) => area.scrollTo(0, area.scrollHeight));
  await expect(page.locator('app-disponibilidade-card')).toHaveCount(31);
  await chooseFromMenu(page, 'app-disponibilidade-card', 'Rejeitar este registo');
  await button(page, 'Confirmar').click();
  const card = page.locator('app-disponibilidade-card').first();
  await expect(card).toContainText('Recusado');
  await expect(card.getByRole('button')).toHaveCount(0);

  await decide(page, 'Aprovar');
  const statuses = () => availability.all.flatMap(({ group, status }) => (group ? status : []));
  await expect.poll(statuses).toEqual(['REJ', ...Array<string>(30).fill('APR')]);
});

test('the rejected lines of a report are saved before its approval is sent', async ({
  client,
  page,
  hr,
}) => {
  await client.signIn('manuel');
  await openRequest(page, 'Relatório de despesas', TIAGO);
  const rejection = gate();
  hr.disturb('reject_lines_sub', { delay: rejection.delay });
  await decide(page, 'Aprovar', 'Sem fatura & sem recibo');
  await expect(decideButton(page)).toBeHidden();
  expect(hr.callsTo('set_wfm_actions')).toEqual([]);

  rejection.open();
  await expect(client.message).toContainText('Submetido com sucesso');
  await expect(page.locator('atividades-mobile')).toBeVisible();
  expect(reportsOf(hr.acme).all.find(({ employee }) => employee === TIAGO)).toMatchObject({
    status: 'APR',
    lines: [
      { rejected: undefined },
      { rejected: undefined },
      { rejected: 'Sem fatura & sem recibo' },
    ],
  });
});

test('a travel and the trainers open in read-only dialogs', async ({ client, page }) => {
  await client.signIn('manuel');
  const dialog = page.getByRole('dialog');
  await openRequest(page, 'Viagens', '1008');
  await chooseFromMenu(page, 'travel-card', 'Ver viagem');
  await expect(dialog.getByRole('heading', { name: 'Ver Viagem' })).toBeVisible();
  await expect(dialog.locator('record-card').first()).toBeVisible();
  await expect(dialog.getByRole('textbox')).toHaveCount(0);
  await client.expectAccessible();
  await button(dialog, 'Fechar').click();

  await openRequest(page, 'Candidaturas a formação');
  await button(page, 'Ver todos os formadores').click();
  await expect(dialog.getByRole('listitem')).toHaveCount(3);
});
