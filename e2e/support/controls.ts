import { expect, type Locator, type Page } from '@playwright/test';

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

/** A field that takes typing, with or without suggestions. */
export const box = (page: Page, name: string) =>
  page
    .getByRole('textbox', { name, exact: true })
    .or(page.getByRole('combobox', { name, exact: true }));

/** Until the tab shows, the controls of the former one can still be pressed. */
export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  // On a narrow screen it may lie under the row's arrows.
  await tab.dispatchEvent('click');
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}

export const saveButton = (page: Page) => page.locator('#float-action-button');

export const portal = (page: Page) => page.locator('#side-nav-content');
