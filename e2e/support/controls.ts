import type { Locator, Page } from '@playwright/test';

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

/** A field that takes typing, with or without suggestions. */
export const box = (page: Page, name: string) =>
  page
    .getByRole('textbox', { name, exact: true })
    .or(page.getByRole('combobox', { name, exact: true }));

export const saveButton = (page: Page) => page.locator('#float-action-button');

export const portal = (page: Page) => page.locator('#side-nav-content');
