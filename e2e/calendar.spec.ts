import type { Page } from '@playwright/test';
import { addDays, today, weekday } from '../hr-server/areas/time/days';
import { workDayFrom } from '../hr-server/areas/time/schedules';
import { timeOf } from '../hr-server/areas/time/time-records';
import type { HrServer } from '../hr-server/server';
import { approve } from './support/approve';
import {
  CALENDAR,
  calendarLoaded,
  cellOf,
  goToDay,
  openEvent,
  runAction,
  withoutTravelsAndExpenses,
} from './support/calendar';
import { pickByKeys } from './support/choices';
import { box, button } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

// The sample events are placed relative to today, so the tests count days from today as well.
const workDay = (hr: HrServer, count: number) =>
  workDayFrom(hr.acme, hr.acme.person('beatriz')!, today(), count);
const masked = (day: string) => day.split('-').reverse().join('-');
const dialog = (page: Page) => page.getByRole('dialog').last();
const card = (page: Page, title: string) =>
  page.locator('kel-ng-ui-cardresume').filter({ hasText: title });

/** A Tuesday and a Wednesday of one month, both work days on which Beatriz has no holidays. */
function twoFreeDays(hr: HrServer): [string, string] {
  for (let count = 30; ; count++) {
    const [first, second] = [workDay(hr, count), workDay(hr, count + 1)];
    const inOneMonth = first.slice(0, 7) === second.slice(0, 7);
    if (weekday(first) === 1 && second === addDays(first, 1) && inOneMonth) return [first, second];
  }
}

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use({ ...device, services: name === 'phone' ? 'oracle' : 'node' });

    test('holidays for the selected days are requested, and pending until they are approved', async ({
      client,
      page,
      hr,
    }) => {
      const [first, last] = twoFreeDays(hr);
      const corner = { position: { x: 10, y: 10 } };
      await client.signIn('beatriz', CALENDAR);
      await goToDay(page, first);
      await expect(page.locator('#float-action-menu')).toBeVisible();
      await client.expectAccessible();
      const waiting = card(page, 'Pedidos de férias').locator('b');
      await expect(waiting).toHaveText(/\d/);
      const before = Number(await waiting.innerText());

      if (name === 'phone') {
        for (const day of [last, first]) await cellOf(page, day).tap(corner);
        await page.locator('#float-action-menu').tap();
      } else {
        await cellOf(page, last).hover(corner);
        await page.mouse.down();
        await cellOf(page, first).hover(corner);
        await page.mouse.up();
      }
      await page.getByRole('menuitem', { name: 'Férias' }).click();
      await expect(box(page, 'Data de início')).toHaveValue(masked(first));
      await expect(box(page, 'Data de fim')).toHaveValue(masked(last));
      await button(page, 'Confirmar').click();

      const holiday = cellOf(page, last).getByRole('button', { name: /^Férias/ });
      await expect(holiday).toHaveAccessibleName(/Por aprovar$/);
      await expect(waiting).toHaveText(String(before + 2));
      await expect(page.getByRole('gridcell', { selected: true })).toHaveCount(0);

      await approve(hr);
      await client.open('fenwa/config');
      await expect(page.getByRole('heading', { name: 'Configurações' })).toBeVisible();
      await client.open(CALENDAR);
      await expect(holiday).toHaveAccessibleName(/\d$/);
      await expect(waiting).toHaveText(String(before));
    });

    test('events open with their detail, history and day', async ({ client, page, hr }) => {
      await client.signIn('beatriz', CALENDAR);
      await openEvent(page, workDay(hr, -16), 'Atraso por justificar');
      await expect(dialog(page)).toContainText('Justificações rejeitadas');
      await client.expectAccessible();
      await button(page, 'Histórico').click();
      await expect(dialog(page)).toContainText('Falta a declaração de presença.');
      await page.keyboard.press('Escape');
      await expect(page.getByRole('dialog')).toHaveCount(1);
      await button(page, 'Fechar').click();

      await openEvent(page, workDay(hr, -14), 'Trabalho suplementar');
      await expect(dialog(page)).toContainText('01:30(DL - 01:30)');
      await runAction(page, 'Ver o dia');
      await expect(dialog(page)).toContainText('18:00 a 21:00 duração 03:00');
      await expect(button(dialog(page), 'Confirmar')).toHaveCount(0);
      await client.expectAccessible();
    });
  });
}

test('a request is withdrawn by keyboard, with a comment, after a first refusal', async ({
  client,
  page,
  hr,
}) => {
  const day = workDay(hr, 7);
  withoutTravelsAndExpenses(hr);
  await client.signIn('beatriz', CALENDAR);
  await (await goToDay(page, day)).focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toContainText('Por aprovar');
  const withdraw = async () => {
    await pickByKeys(button(page, 'Ações'), 'Retirar pedido');
    await expect(box(page, 'Observações (opcional)')).toBeFocused();
  };

  const refusal = { text: 'O mês está fechado.', data: { result: '0' } };
  hr.disturb('decide_event', { body: { status: '1', mensagem: [refusal] }, times: 1 });
  await withdraw();
  await page.keyboard.type('R&D = 100%');
  await button(page, 'Confirmar').press('Enter');
  await expect(client.message).toContainText('O mês está fechado.');
  await expect(button(page, 'Ações')).toBeFocused();

  const reads = hr.callsTo('get_events_list').length;
  await withdraw();
  await button(page, 'Confirmar').press('Enter');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(cellOf(page, day).getByRole('button', { name: /^Férias/ })).toHaveCount(0);
  await expect(cellOf(page, day)).toBeFocused();
  expect(hr.callsTo('get_events_list')).toHaveLength(reads + 1);
  const { process } = timeOf(hr.acme).holidays.all.find(({ status }) => status === 'CAN')!;
  expect(process?.steps.at(-1)?.comments).toBe('R&D = 100%');
});

test('week and year show the month’s events, and a failed read does not look like a free month', async ({
  client,
  page,
  hr,
}) => {
  const day = workDay(hr, -11);
  const appointment = page.getByRole('button', { name: /Consulta médica/ });
  hr.disturb('get_events_list', { status: 0, text: 'Sem acesso.', times: 1 });
  await client.signIn('beatriz', CALENDAR);
  await expect(page.getByText('Não foi possível carregar tudo')).toBeVisible();
  await client.expectAccessible();
  await button(page, 'Tentar de novo').click();
  await expect((await goToDay(page, day)).locator(appointment)).toBeVisible();

  await button(page, 'Mensal').click();
  await page.getByRole('menuitem', { name: 'Anual' }).click();
  await expect(cellOf(page, day)).toHaveAccessibleName(/Ausências/);
  await client.expectAccessible();

  const hours = { hourStart: '20:00', hourEnd: '00:00' };
  const employee = hr.acme.person('beatriz')!.code;
  timeOf(hr.acme).extraWork.add({ employee, start: today(), ...hours, type: 'T' });
  await button(page, 'Anual').click();
  await page.getByRole('menuitem', { name: 'Semanal' }).click();
  await page.getByRole('button', { name: 'Hoje' }).first().click();
  await calendarLoaded(page);
  await expect(page.getByRole('button', { name: /Trabalho suplementar.*20:00/ })).toBeVisible();

  await card(page, 'Descanso').getByRole('button').click();
  await expect(dialog(page)).toContainText(`${workDay(hr, -14)}Saldo00:30(DL - 30)`);
  await client.expectAccessible();
});

test('the dialogs that no screen opens: a day’s events, and an availability record', async ({
  client,
  page,
  hr,
}) => {
  // Add an event to today. At weekends there would be only one, which opens without the list.
  const employee = hr.acme.person('beatriz')!.code;
  timeOf(hr.acme).extraWork.add({
    employee,
    start: today(),
    hourStart: '20:00',
    hourEnd: '21:00',
    type: 'T',
  });
  await client.signIn('beatriz', 'fenwa/Amostras/Pedidos');
  await button(page, 'Registar disponibilidade').click();
  await page.locator('#obs').fill('Só de manhã');
  await client.expectAccessible();
  await button(page, 'Confirmar').click();
  await expect(client.message).toContainText('Disponibilidade registada.');
  expect(timeOf(hr.acme).availability.all.at(-1)).toMatchObject({ notes: 'Só de manhã' });

  await button(page, 'Eventos de hoje').click();
  await dialog(page)
    .getByRole('button', { name: /Disp\. Trabalho/ })
    .last()
    .click();
  await expect(dialog(page)).toContainText('Criado');
});
