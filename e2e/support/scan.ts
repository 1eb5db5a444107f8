import { readFileSync } from 'node:fs';
import { expect, type Page } from '@playwright/test';

export const SCAN = readFileSync('hr-server/data/sample-scan.png');

/** Attaches a document to the form, as proof for a change of the record. */
export async function attach(page: Page, name = 'prova.png', description = 'Certidão') {
  await page.locator('record-proof .upload-trigger').click();
  await page
    .locator('input[type=file]')
    .setInputFiles({ name, mimeType: 'image/png', buffer: SCAN });
  await expect(page.getByRole('dialog')).toContainText(name);
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Fechar|Close/ })
    .click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.locator('record-proof input').fill(description);
}
