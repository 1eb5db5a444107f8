import type { Page } from '@playwright/test';
import { asHours, today } from '../hr-server/areas/time/days';
import { dayWithoutExit, markingsOn } from '../hr-server/areas/time/markings';
import { timeOf } from '../hr-server/areas/time/time-records';
import { CALENDAR, openEvent, runAction, withoutTravelsAndExpenses } from './support/calendar';
import { box, button } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const inMask = (day: string) => day.split('-').reverse().join('-');
const clockButton = (page: Page) => page.locator('clock-button').getByRole('button');
const news = (page: Page) => page.locator('clock-button').getByRole('status');

for (const [width, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(width, () => {
    test.use({ ...device, services: width === 'phone' ? 'oracle' : 'node' });

    test('one key clocks in, and a refused mark does not count', async ({ client, page, hr }) => {
      await client.signIn('beatriz', 'fenwa/GestaoTempo/MarcacaoPonto');
      await expect(clockButton(page)).toHaveText(/Entrada|Saída/);
      const offered = (await clockButton(page).innerText()).trim();

      hr.disturb('set_mark_json', { status: 0, text: 'Relógio em manutenção.', times: 1 });
      await clockButton(page).press('Enter');
      await expect(client.message).toContainText('Relógio em manutenção.');
      await expect(news(page)).toContainText('não ficou registada');
      await expect(clockButton(page)).toHaveText(offered);

      await page.keyboard.press('Enter');
      await page.keyboard.press('Enter');
      await expect(news(page)).toContainText(`${offered} registada.`);
      const next = offered === 'Entrada' ? 'Saída' : 'Entrada';
      await expect(clockButton(page)).toHaveText(next);
      await expect(clockButton(page)).toBeDisabled();
      await expect(clockButton(page)).toBeFocused();
      const stored = markingsOn(hr.acme, hr.acme.person('beatriz')!, today());
      await expect(page.locator('assiduidadeMarcacoes li')).toHaveCount(stored.length);
      await expect(page.locator('assiduidadeMarcacoes li').last()).toContainText(offered);
      expect(hr.callsTo('set_mark_json')).toHaveLength(2);
      await client.expectAccessible();

      await client.open('fenwa/GestaoTempo/Marcacoes');
      await expect(page.locator('marcacoes-mobile h2')).toHaveCount(5);
      await expect(page.locator('marcacoes-mobile section').first().locator('li')).toHaveCount(
        stored.length,
      );
      await client.expectAccessible();

      await client.open('fenwa/GestaoTempo/MarcacaoPonto');
      await expect(clockButton(page)).toHaveText(next);
    });

    test('a forgotten exit is added on its day, and counts there', async ({ client, page, hr }) => {
      const beatriz = hr.acme.person('beatriz')!;
      const start = dayWithoutExit(hr.acme, beatriz)!;
      const day = inMask(start);
      async function workedThatDay() {
        await client.open('fenwa/GestaoTempo/Assiduidade');
        await box(page, 'Início').fill(day);
        await box(page, 'Fim').fill(day);
        await button(page, 'Pesquisar').click();
        await expect(page.locator('details tbody tr')).toHaveCount(1);
        await page.getByText('Valores por dia').click();
        const worked = await page.getByRole('cell').nth(1).innerText();
        await expect(page.locator('.sums li').nth(1)).toContainText(worked);
        return worked;
      }

      await client.signIn();
      expect((await workedThatDay()) < asHours(5 * 60)).toBe(true);
      await client.expectAccessible();

      // The form that corrects markings opens from an event of the same day, so add one.
      const task = { task: '7', minutes: 60, qualifiers: [] };
      const { tasks } = timeOf(hr.acme);
      tasks.add({ employee: beatriz.code, start, description: ['Obras', 'Works'], ...task });
      withoutTravelsAndExpenses(hr);
      await client.open(CALENDAR);
      await openEvent(page, start, 'Obras');
      await runAction(page, 'Corrigir marcações');
      await button(page, 'Adicionar marcação').click();
      const added = page.getByRole('group', { name: 'Marcação 4' });
      await expect(added.getByRole('combobox', { name: 'Tipo' })).toHaveText('Saída');
      // The new marking has a time already. Typing replaces it, whether or not the box was clicked.
      if (width === 'phone') await added.getByRole('combobox', { name: 'Hora' }).click();
      await page.keyboard.type('1805');
      await client.expectAccessible();
      await button(page, 'Confirmar').click();
      await expect(client.message).toContainText('submetido com sucesso');
      await expect(page.getByRole('dialog')).toHaveCount(0);

      expect((await workedThatDay()) > asHours(7 * 60)).toBe(true);
    });
  });
}
