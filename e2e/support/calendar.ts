import { expect, type Page } from '@playwright/test';
import { parametersOf } from '../../hr-server/data/parameters';
import type { HrServer } from '../../hr-server/server';

export const CALENDAR = 'fenwa/GestaoTempo/Calendario';

const inWords = (day: string) =>
  new Date(day).toLocaleDateString('pt-PT', { dateStyle: 'long', timeZone: 'UTC' });

/** The cell of a day such as "2026-03-09", in a Portuguese calendar. */
export const cellOf = (page: Page, day: string) =>
  page.getByRole('gridcell', { name: `, ${inWords(day)}` });

/**
 * Hides travels and expenses in the calendar. Depending on today's date, the sample ones could
 * leave no room for the tested event in its day's cell.
 */
export function withoutTravelsAndExpenses(hr: HrServer) {
  parametersOf(hr.acme).set('HUX_FENWA_EVENTS', 'HOLABSEXWBHRIHTTRARESTTSKDISPOGFOSESSSCH');
}

export async function calendarLoaded(page: Page) {
  await expect(page.getByRole('grid').first()).toBeVisible();
  await expect(page.locator('kel-ng-calendar').getByRole('progressbar')).toHaveCount(0);
}

/** Goes to the month of that day, and returns the day's cell. */
export async function goToDay(page: Page, day: string) {
  const month = inWords(day).replace(/^\d+ de /, '');
  const monthNumber = (iso: string) => Number(iso.slice(0, 4)) * 12 + Number(iso.slice(5, 7));
  await calendarLoaded(page);
  const title = (await page.getByRole('grid').getAttribute('aria-label')) ?? '';
  const [year] = /\d{4}/.exec(title) ?? [];
  const months = Array.from({ length: 12 }, (_, at) => `${year}-${`${at + 101}`.slice(1)}-01`);
  const shown = months.find((first) => title.toLowerCase().includes(inWords(first).split(' ')[2]));
  const steps = monthNumber(day) - monthNumber(shown ?? day);
  for (let step = 0; step < Math.abs(steps); step++) {
    await page.getByRole('button', { name: steps > 0 ? 'Mês Seguinte' : 'Mês Anterior' }).click();
  }
  await expect(page.getByRole('grid')).toHaveAccessibleName(new RegExp(month, 'i'));
  await calendarLoaded(page);
  return cellOf(page, day);
}

/** Opens an event's detail from the cell of its day. */
export async function openEvent(page: Page, day: string, name: string) {
  await (await goToDay(page, day)).getByRole('button', { name }).click();
}

export async function runAction(page: Page, name: string) {
  await page.getByRole('button', { name: 'Ações', exact: true }).click();
  await page.getByRole('menuitem', { name }).click();
}
