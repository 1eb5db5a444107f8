import { button } from './support/controls';
import { DESKTOP, expect, PHONE, test } from './support/journey';

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('scrolling loads more news, and an item opens with picture, text and attachments', async ({
      client,
      page,
    }) => {
      await client.signIn();
      await client.open('fenwa/Comunicacao');
      const cards = page.locator('app-noticias-card-mobile');
      await expect(cards).toHaveCount(name === 'phone' ? 4 : 12);
      await client.expectAccessible();
      await page.locator('main').evaluate((area) => area.scrollTo(0, area.scrollHeight));
      await expect(cards).toHaveCount(name === 'phone' ? 8 : 14);

      await page.getByRole('link', { name: 'O novo edifício abre no próximo mês' }).click();
      const item = page.getByRole('article');
      await expect(item.getByRole('table')).toContainText('Engenharia');
      await expect(item.locator('> img')).toHaveJSProperty('naturalWidth', 1080);
      await expect(item).toContainText(/Anexos.*guia-da-mudanca\.pdf.*planta\.png/);
      await client.expectAccessible();

      await button(page, 'Voltar').click();
      await expect(cards.first()).toBeVisible();
      await page.goForward();
      await expect(page).toHaveURL(/Comunicacao$/);
      await page.goBack();
      await expect(page).toHaveURL(/Pessoal$/);
    });
  });
}
