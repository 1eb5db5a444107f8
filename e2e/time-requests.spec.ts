import type { Page } from '@playwright/test';
import { addDays, today } from '../hr-server/areas/time/days';
import { holidayBalance } from '../hr-server/areas/time/holiday-balance';
import { markingsOn } from '../hr-server/areas/time/markings';
import { planOf, workDayFrom } from '../hr-server/areas/time/schedules';
import { timeOf } from '../hr-server/areas/time/time-records';
import type { HrServer } from '../hr-server/server';
import { approve } from './support/approve';
import {
  CALENDAR,
  cellOf,
  openEvent,
  runAction,
  withoutTravelsAndExpenses,
} from './support/calendar';
import { pickByKeys } from './support/choices';
import { button } from './support/controls';
import { gate } from './support/gate';
import { DESKTOP, expect, PHONE, test, type Client } from './support/journey';

const SAMPLES = 'fenwa/Amostras/Pedidos';

const masked = (day: string) => day.split('-').reverse().join('-');
const workDay = (hr: HrServer, count: number, login = 'beatriz') =>
  workDayFrom(hr.acme, hr.acme.person(login)!, today(), count);
const dialog = (page: Page) => page.getByRole('dialog').last();
/** A field in the visible step of the dialog. */
const field = (page: Page, name: string) =>
  dialog(page)
    .getByRole('textbox', { name, exact: true })
    .or(dialog(page).getByRole('combobox', { name, exact: true }));

async function startRequest(page: Page, kind: string) {
  await page.locator('#float-action-menu').click();
  await page.getByRole('menuitem', { name: kind, exact: true }).click();
}

async function choose(page: Page, name: string, option: string) {
  await field(page, name).click();
  await page.getByRole('option', { name: option }).click();
}

async function fillDays(page: Page, first: string, last = first) {
  await field(page, 'Data de início').fill(masked(first));
  await field(page, 'Data de fim').fill(masked(last));
}

async function send({ page, message }: Client) {
  await button(dialog(page), 'Confirmar').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(message).toContainText('Pedido enviado');
}

test('a manager books holidays for a colleague by keyboard, and is told why others are refused', async ({
  client,
  page,
  hr,
}) => {
  const beatriz = hr.acme.person('beatriz')!;
  await client.signIn('manuel', CALENDAR);
  await expect(page.locator('#float-action-menu')).toBeVisible();
  const openHolidays = async () => {
    await pickByKeys(page.locator('#float-action-menu'), 'Férias');
    await expect(field(page, 'Data de início')).toBeVisible();
  };
  // A form that opens while the colleague is looked up would be about the manager. So it can't be
  // sent, and closes once the colleague is found.
  const search = gate();
  hr.disturb('get_manager_all', { delay: search.delay, times: 1 });
  await page.locator('#colaborador-ac').fill(beatriz.code);
  await page.keyboard.press('Tab');
  await openHolidays();
  await expect(dialog(page)).toContainText('A carregar: Colaborador');
  search.open();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect
    .poll(() => hr.callsTo('get_colab_info').at(-1)?.params.get('pv_cad_nre'))
    .toBe(beatriz.code);

  await openHolidays();
  await expect(dialog(page)).toContainText(`${beatriz.code} - Beatriz`);
  await page.keyboard.press('Escape');
  await expect(page.locator('#float-action-menu')).toBeFocused();
  await openHolidays();
  await page.keyboard.press('Tab');
  await expect(field(page, 'Data de início')).toBeFocused();
  await client.expectAccessible();

  for (const [first, last, reason] of [
    [15, 15, 'Já tem férias marcadas'],
    [20, 80, 'Saldo insuficiente'],
  ] as const) {
    await fillDays(page, workDay(hr, first), workDay(hr, last));
    await button(page, 'Confirmar').press('Enter');
    await expect(client.message.last()).toContainText(reason);
    await expect(field(page, 'Data de fim')).toHaveValue(masked(workDay(hr, last)));
  }
  // At any height of the window, the whole reason is visible and covers no button of the dialog.
  for (const height of [340, 500, 800]) {
    await page.setViewportSize({ width: 1280, height });
    const refusal = page.waitForResponse(/set_holidays/);
    await button(page, 'Confirmar').press('Enter');
    await refusal;
    await expect(button(page, 'Cancelar')).toBeEnabled();
    await expect(client.message).toBeInViewport({ ratio: 1 });
    const bar = (await client.message.boundingBox())!;
    const buttons = (await button(page, 'Confirmar').boundingBox())!;
    expect(bar.y >= buttons.y + buttons.height || bar.y + bar.height <= buttons.y).toBe(true);
  }
  const day = workDay(hr, 3);
  await fillDays(page, day);
  await button(page, 'Confirmar').press('Enter');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await approve(hr);
  expect(holidayBalance(hr.acme, beatriz, day.slice(0, 4)).approved).toContain(day);
});

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use({ ...device, services: name === 'phone' ? 'node' : 'oracle' });

    test('an absence with a document, extra work and missing markings reach the records', async ({
      client,
      page,
      hr,
    }) => {
      const beatriz = hr.acme.person('beatriz')!;
      const [day, past] = [workDay(hr, 2), workDay(hr, -2)];
      await client.signIn('beatriz', CALENDAR);

      await startRequest(page, 'Ausência');
      await choose(page, 'Motivo', 'Consulta médica');
      await fillDays(page, day);
      await field(page, 'Hora de início').fill('09:00');
      await field(page, 'Hora de fim').fill('10:15');
      await page.locator('#upload-chooser').setInputFiles({
        name: 'prova.pdf',
        mimeType: 'application/pdf',
        buffer: Buffer.from('%PDF'),
      });
      await field(page, 'Descrição do documento').fill('Declaração');
      await client.expectAccessible();
      await send(client);
      expect(timeOf(hr.acme).absences.of(beatriz, day, day)).toMatchObject([
        {
          code: '30',
          hourEnd: '10:15',
          process: { documents: [{ name: 'prova.pdf', description: 'Declaração' }] },
        },
      ]);

      await startRequest(page, 'Trabalho suplementar');
      await fillDays(page, day);
      await field(page, 'Hora de início').fill('22:15');
      await field(page, 'Hora de fim').fill('23:45');
      await expect(field(page, 'Prémio de chamada')).toHaveText('Sim');
      await choose(page, 'Tipo de planeamento', 'Emergência');
      await choose(page, 'Com deslocação', 'Sim');
      await client.expectAccessible();
      await send(client);
      expect(timeOf(hr.acme).extraWork.of(beatriz, day, day)).toMatchObject([
        { type: 'T', callPremium: true, displacement: 'Y' },
      ]);

      await startRequest(page, 'Marcações em falta');
      await expect(button(page, 'Adicionar marcação')).toBeDisabled();
      await field(page, 'Data').fill(masked(past));
      await field(page, 'Hora').fill('18:05');
      await choose(page, 'Sentido', 'Saída');
      await button(page, 'Adicionar marcação').click();
      await expect(field(page, 'Data').nth(1)).toBeFocused();
      await field(page, 'Data').nth(1).fill(masked(past));
      await field(page, 'Hora').nth(1).fill('19:05');
      await client.expectAccessible();
      await send(client);
      await approve(hr);
      expect(markingsOn(hr.acme, beatriz, past).slice(-2)).toMatchObject([
        { hour: '18:05', type: 'S' },
        { hour: '19:05', type: 'E' },
      ]);
    });
  });
}

test('three periods go out in one request: hour bank, tasks and a schedule swap', async ({
  client,
  page,
  hr,
}) => {
  const beatriz = hr.acme.person('beatriz')!;
  const { extraWork, tasks } = timeOf(hr.acme);
  const eachStep = async (fill: () => Promise<void>) => {
    for (const step of ['1º período', '2º período', '3º período']) {
      await page.getByRole('tab', { name: step }).click();
      await expect(page.getByRole('tabpanel', { name: step })).toBeVisible();
      await fill();
    }
    await client.expectAccessible();
    await send(client);
  };
  await client.signIn('beatriz', SAMPLES);

  await button(page, 'Crédito no banco de horas').click();
  await eachStep(() => expect(field(page, 'Hora de fim')).toHaveValue('20:00'));
  expect(extraWork.of(beatriz, today())).toMatchObject(Array(3).fill({ type: 'B', reason: '8' }));

  await button(page, 'Tarefa').click();
  await eachStep(async () => {
    await choose(page, 'Tarefa', 'Obras');
    await choose(page, 'Cliente', 'Moagens');
    await expect(field(page, 'Fase')).toHaveText('Estrutura');
  });
  expect(tasks.of(beatriz, today()).map(({ qualifiers }) => qualifiers[1].value)).toEqual(
    Array(3).fill('Silo norte'),
  );

  await button(page, 'Troca de horário').click();
  await eachStep(async () => {
    await choose(page, 'Tipo de horário', 'Turnos');
    await choose(page, 'Novo horário', 'Turno da noite');
  });
  await approve(hr);
  const [{ start }] = tasks.of(beatriz, today());
  expect(
    [0, 1, 2].map((after) => planOf(hr.acme, beatriz, addDays(start, after)).schedule.code),
  ).toEqual(['13', '40', '13']);
  expect(
    ['set_extrawork', 'set_tasks', 'set_escalas'].map((call) => hr.callsTo(call).length),
  ).toEqual([1, 1, 1]);
});

test('an absence can use up a day of holiday', async ({ client, page, hr }) => {
  const beatriz = hr.acme.person('beatriz')!;
  const day = workDay(hr, 15);
  const balance = () => holidayBalance(hr.acme, beatriz, day.slice(0, 4));
  const { remaining } = balance();
  await client.signIn('beatriz', CALENDAR);

  await startRequest(page, 'Ausência');
  await choose(page, 'Tipo de ausência', 'Por conta de férias');
  await choose(page, 'Motivo', 'Falta');
  await choose(page, 'Dias de férias a usar', masked(day));
  await page.keyboard.press('Escape');
  await fillDays(page, workDay(hr, 2));
  await send(client);
  await approve(hr);
  expect(balance().approved).not.toContain(day);
  expect(balance().remaining).toBe(remaining);
});

test('an absence is justified, and a day of holiday swapped', async ({ client, page, hr }) => {
  const beatriz = hr.acme.person('beatriz')!;
  withoutTravelsAndExpenses(hr);
  await client.signIn('beatriz', CALENDAR);

  await openEvent(page, workDay(hr, -6), 'Falta por justificar');
  await runAction(page, 'Justificar');
  await choose(page, 'Motivo', 'Doença');
  await expect(field(page, 'Data de fim')).toHaveValue(masked(workDay(hr, -6)));
  await button(page, 'Confirmar').click();
  await expect(dialog(page)).toContainText('Falta por justificar');
  await client.expectAccessible();
  await send(client);

  await openEvent(page, workDay(hr, 15), 'Férias');
  await runAction(page, 'Trocar dias');
  await expect(button(page, 'Confirmar')).toBeDisabled();
  await page.locator('#diaSubstituicao0').fill(masked(workDay(hr, 25)));
  await client.expectAccessible();
  await send(client);
  await expect(cellOf(page, workDay(hr, 15)).locator(':scope:focus-within')).toHaveCount(1);

  await approve(hr);
  const { absences, holidays } = timeOf(hr.acme);
  expect(absences.of(beatriz, workDay(hr, -6), workDay(hr, -6))).toMatchObject([
    { code: '40', status: 'APR' },
  ]);
  expect(holidays.approved(beatriz, workDay(hr, 25), workDay(hr, 25))).toMatchObject([
    { replaces: [workDay(hr, 15)] },
  ]);
});
