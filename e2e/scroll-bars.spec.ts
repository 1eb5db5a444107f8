import type { Locator } from '@playwright/test';
import { launchOptions } from '../tools/chromium';
import { DESKTOP, expect, test } from './support/journey';

// Browsers under test hide their scroll bars, but on most office PCs they always show.
const visibleBars = { ...launchOptions(), ignoreDefaultArgs: ['--hide-scrollbars'] };
test.use({ ...DESKTOP, launchOptions: visibleBars });

/** Clicks on the bar below its thumb, which scrolls by a page. */
async function scrollByBar(box: Locator) {
  const scrolled = () => box.evaluate(({ scrollTop }) => scrollTop);
  const [{ width, height }, before] = [(await box.boundingBox())!, await scrolled()];
  await box.click({ position: { x: width - 7, y: height - 30 } });
  await expect.poll(scrolled).toBeGreaterThan(before);
}

test('whoever presses a scroll bar goes on typing', async ({ client, page }) => {
  await client.signIn('beatriz', 'fenwa/Amostras/Campos');
  await page.locator('#hora').fill('1');
  await scrollByBar(page.getByRole('listbox').filter({ hasText: '01:00' }));
  await page.keyboard.type('7');
  await expect(page.locator('#hora')).toHaveValue('17:');
  await page.keyboard.press('Escape');
  await scrollByBar(page.getByRole('main'));
  await page.keyboard.type('45');
  await expect(page.locator('#hora')).toHaveValue('17:45');
});

test('after a click on a scroll bar, an arrow key chooses no other option', async ({
  client,
  page,
}) => {
  await client.signIn('beatriz', 'fenwa/Amostras/Campos');
  const option = page.getByRole('radio').first();
  await option.click();
  await scrollByBar(page.getByRole('main'));
  await page.keyboard.press('ArrowDown');
  await expect(option).toBeChecked();
});
