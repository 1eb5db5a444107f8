import { expect, type Page } from '@playwright/test';
import { button } from './controls';

export const decideButton = (page: Page) => page.locator('#float-action-menu');

/** The cards of the inbox; with a number, those of one employee. */
export const requestCards = (page: Page, employee = '') =>
  page.locator('activityCard').filter({ hasText: new RegExp(`^\\s*person\\s*${employee}`) });

/** Opens the requests of one kind, such as "Férias", through the badge in the top bar. */
export async function openInbox(page: Page, model: string): Promise<void> {
  await page.getByRole('button', { name: /^(Aprovações pendentes|Pending approvals)/ }).click();
  await page
    .locator('atividades-mobile')
    .getByRole('button', { name: new RegExp(`^\\d+ ${model}$`) })
    .click();
  await expect(requestCards(page).first()).toBeVisible();
}

/** Opens the first request of that kind, or the first one that `employee` has made. */
export async function openRequest(page: Page, model: string, employee = ''): Promise<void> {
  await openInbox(page, model);
  await button(requestCards(page, employee).first(), /^(Consultar|View) /).click();
  await expect(page.locator('detalhe-generico-mobile h1')).toBeVisible();
}

/** Chooses an action from the floating button's menu, and confirms it. */
export async function decide(page: Page, action: string, comment = ''): Promise<void> {
  await decideButton(page).click();
  await page.getByRole('menuitem', { name: action }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('textbox').fill(comment);
  await button(dialog, /^Confirm(ar)?$/).click();
}
