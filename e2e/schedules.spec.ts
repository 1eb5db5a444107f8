import type { Locator, Page } from '@playwright/test';
import { readSheet } from 'read-excel-file/node';
import { today } from '../hr-server/areas/time/days';
import { person } from '../hr-server/data/people';
import { workDayFrom } from '../hr-server/areas/time/schedules';
import { CALENDAR, calendarLoaded, goToDay } from './support/calendar';
import { choose } from './support/choices';
import { box, button } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const WEEK = 'fenwa/GestaoTempo/Horario';
const names = (page: Page) => page.locator('[role=rowheader] h3');
const daysOf = (page: Page, who: string) =>
  page.getByRole('gridcell', { name: new RegExp(`^${who}`) });

for (const [width, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(width, () => {
    test.use({ ...device, services: width === 'phone' ? 'oracle' : 'node' });

    test('a manager changes a day, and the week shows it', async ({ client, page, hr }) => {
      await client.signIn('manuel', WEEK);
      await expect(names(page)).toHaveText([/Manuel/, /Beatriz/, /Rui/, /Emma/, /Tiago/]);
      await client.expectAccessible();

      const day = daysOf(page, 'Beatriz').nth(2);
      await day.click();
      await expect(page.getByRole('dialog')).toContainText('1007 - Beatriz');
      await button(page, 'Alterar horário').click();
      await expect(page.getByRole('dialog').last()).toContainText('1007 - Beatriz');
      await expect(box(page, 'Novo horário')).toHaveValue('');
      await page.getByRole('combobox', { name: 'Tipo de horário' }).click();
      await page.getByRole('option', { name: 'Turnos' }).click();
      await box(page, 'Novo horário').fill('noite');
      await page.getByRole('option', { name: '13 - Turno da noite' }).click();
      await expect(page.locator('schedule-periods')).toHaveText(/1º período\s*22:00\s*06:00/);
      await client.expectAccessible();

      hr.disturb('set_schedule_change', { status: 0, text: 'Período fechado.', times: 1 });
      await button(page, 'Confirmar').click();
      await expect(client.message).toContainText('Período fechado.');
      await button(page, 'Confirmar').click();
      await expect(day).toHaveAccessibleName(/N1 - Noite, 22:00 - 06:00$/);
      await expect(day).toBeFocused();
      await expect(page.getByRole('dialog')).toHaveCount(0);
      expect(hr.callsTo('set_schedule_change')).toHaveLength(2);
    });
  });
}

test.describe('on a desktop', () => {
  test.use(DESKTOP);

  test('people are added, moved and removed by keyboard, and a double click removes only one', async ({
    client,
    page,
  }) => {
    await client.signIn('manuel', WEEK);
    await button(page, 'Procurar e adicionar colaboradores').click();
    await box(page, 'Colaborador').fill('SOF');
    await expect(page.getByRole('option')).toHaveText([/Sofia/]);
    await page.keyboard.press('Enter');
    await expect(names(page).last()).toHaveText(/Sofia/);
    await client.expectAccessible();

    await button(page, 'Procurar e adicionar colaboradores').focus();
    await page.keyboard.press('Tab');
    await expect(daysOf(page, 'Manuel').first()).toBeFocused();
    await page.keyboard.press('ArrowLeft');
    await expect(button(page, /^Mover Manuel/)).toHaveAttribute('tabindex', '0');
    await page.keyboard.press('Tab');
    await page.keyboard.press('ArrowDown');
    await expect(names(page).nth(1)).toHaveText(/Manuel/);
    await expect(button(page, /^Mover Manuel/)).toBeFocused();
    await page.keyboard.press('Enter');
    await page.getByRole('menuitem', { name: 'Mover para baixo' }).click();
    await expect(names(page).nth(2)).toHaveText(/Manuel/);
    await button(page, /^Remover Manuel/).press('Enter');
    await expect(button(page, /^Remover Emma/)).toBeFocused();
    await button(page, /^Remover Beatriz/).dblclick();
    await expect(names(page)).toHaveText([/Rui/, /Emma/, /Tiago/, /Sofia/]);
  });

  test('a large team shows more rows on scrolling, and to the arrow keys', async ({
    client,
    page,
    hr,
  }) => {
    for (let id = 2000; id < 2100; id++) {
      hr.acme.people.push(person(id, `p${id}`, `Pessoa ${id}`, { manager: '1003' }));
    }
    await client.signIn('manuel', WEEK);
    await expect(names(page)).toHaveCount(30);
    await daysOf(page, 'Pessoa 2024').first().focus();
    for (let row = 0; row < 3; row++) await page.keyboard.press('ArrowDown');
    await expect(daysOf(page, 'Pessoa 2027').first()).toBeFocused();
    await client.expectAccessible();

    const handle = (await button(page, /^Mover Pessoa 2027/).boundingBox())!;
    await page.mouse.move(handle.x + 5, handle.y + 5);
    await page.mouse.down();
    await page.mouse.move(handle.x + 5, handle.y - 200, { steps: 5 });
    const drawn = await names(page).count();
    await page.locator('main').evaluate((area) => area.scrollTo(0, area.scrollHeight));
    await expect.poll(() => names(page).count()).toBeGreaterThan(drawn);
    await page.mouse.up();
    const tops = () =>
      names(page).evaluateAll((all) => all.map((name) => name.getBoundingClientRect().top));
    await expect
      .poll(async () => (await tops()).every((top, at, all) => !at || top > all[at - 1]))
      .toBe(true);
  });

  test('a tooltip does not get in the way of other days', async ({ client, page }) => {
    await client.signIn('manuel', WEEK);
    const tooltip = page.locator('.mat-mdc-tooltip-show');
    const [upper, lower] = [daysOf(page, 'Beatriz').first(), daysOf(page, 'Rui').first()];
    const hoursOf = async (day: Locator) =>
      (await day.getAttribute('aria-label'))!.split(/ de \d{4}, /)[1].replaceAll(', ', ' ');

    await lower.hover();
    await expect(tooltip).toHaveText(await hoursOf(lower));
    const { x, y, width, height } = (await tooltip.boundingBox())!;
    await page.mouse.move(x + width / 2, y + height / 2);
    await upper.hover();
    await expect(tooltip).toHaveText(await hoursOf(upper));
    await lower.hover();
    await expect(tooltip).toHaveText(await hoursOf(lower));
    await upper.click();
    await expect(page.getByRole('dialog')).toBeVisible();
  });

  test('an employee sees their own week, and no way to change it', async ({ client, page }) => {
    await client.signIn('emma', WEEK);
    await expect(names(page)).toHaveText([/Emma/]);
    await page.getByRole('gridcell', { name: /D2/ }).first().press('Enter');
    await expect(page.locator('hux-ng-schedule-detail h3')).toHaveText([
      '08:00',
      '12:00',
      '13:00',
      '17:00',
    ]);
    await expect(page.locator('hux-ng-schedule-detail button')).toHaveCount(0);
    await client.expectAccessible();
  });

  test('a day’s schedule is changed from the calendar', async ({ client, page, hr }) => {
    await client.signIn('manuel', CALENDAR);
    await calendarLoaded(page);
    await button(page, 'Filtros').click();
    const filter = page.getByRole('menuitemcheckbox', { name: /Horário/ });
    if (!(await filter.isChecked())) await filter.click();
    await page.keyboard.press('Escape');
    const day = await goToDay(page, workDayFrom(hr.acme, hr.acme.person('manuel')!, today(), 1));
    await day.getByRole('button', { name: /Normal/ }).click();
    await button(page, 'Alterar horário').click();
    await expect(page.getByLabel('Máximo de marcações')).toHaveValue('4');
    await choose(page, 'Novo horário', '35 - Semana 35h');
    await button(page, 'Confirmar').click();
    await expect(day.getByRole('button', { name: /Jornada contínua/ })).toBeVisible();
  });

  test('the month is downloaded, and shifts are planned in the year', async ({ client, page }) => {
    // It takes long to create the picture of the month.
    test.slow();
    await client.signIn('manuel', 'fenwa/Amostras/Turnos');
    await expect(names(page)).toHaveCount(5);
    async function downloaded(entry: string) {
      const download = page.waitForEvent('download');
      await button(page, 'Descarregar').click();
      await page.getByRole('menuitem', { name: entry }).click();
      return download;
    }
    expect(await readSheet(await (await downloaded('folha de cálculo')).path())).toHaveLength(6);
    expect((await downloaded('imagem')).suggestedFilename()).toMatch(/^HorárioEquipa_\d{8}\.jpeg$/);

    await page.getByRole('radio', { name: 'Planear turnos' }).click();
    await button(page, 'Filtros').click();
    await choose(page, 'Horário', '11 - Turno da manhã');
    const march = (day: number) =>
      page.getByRole('gridcell', { name: new RegExp(`^${day} Março`) });
    await expect(march(5)).toContainText('M1');
    await client.expectAccessible();
    await march(5).dragTo(march(9));
    await expect(box(page, 'Horário diário')).toHaveValue('M1 - Manhã');
    await choose(page, 'Horário diário', 'N1 - Noite');
    await button(page, 'Confirmar').click();
    await expect(march(7)).toContainText('N1');
    await expect(march(10)).toContainText('M1');
  });
});
