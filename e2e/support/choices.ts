import { expect, type Locator, type Page } from '@playwright/test';
import { box } from './controls';

/** Types the start of an option into a look-up, and takes that option. */
export async function choose(page: Page, field: string, option: string): Promise<void> {
  await box(page, field).fill(option.split('-').at(-1)!.trim().slice(0, 4));
  await page.getByRole('option', { name: option, exact: true }).click();
}

export async function pickFromMenu(card: Locator, entry: string): Promise<void> {
  await card.getByRole('button', { name: /^(Opções|Options)/ }).click();
  await card.page().getByRole('menuitem', { name: entry, exact: true }).click();
}

/** Opens a menu from its button and takes an entry, by keyboard alone. */
export async function pickByKeys(opener: Locator, entry: string): Promise<void> {
  await expect(opener).toBeEnabled();
  await opener.press('Enter');
  const menu = opener.page().getByRole('menu');
  // Wait until the menu has the focus. Otherwise it would take the focus after the choice.
  await expect(menu.locator(':focus')).toBeVisible();
  await menu.getByRole('menuitem', { name: entry, exact: true }).press('Enter');
}
