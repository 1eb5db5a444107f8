import { expect, type Locator, type Page } from '@playwright/test';

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

/** A field that takes typing, with or without suggestions. */
export const box = (page: Page, name: string) =>
  page
    .getByRole('textbox', { name, exact: true })
    .or(page.getByRole('combobox', { name, exact: true }));

/** Opens a tab and waits for it. Otherwise a test might still click in the previous tab. */
export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  // On a narrow screen the tab may lie under an arrow button, which a real click would hit.
  await tab.dispatchEvent('click');
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}

export const saveButton = (page: Page) => page.locator('#float-action-button');

export const portal = (page: Page) => page.locator('#side-nav-content');
