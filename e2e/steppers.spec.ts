import { DESKTOP, expect, PHONE, test } from './support/journey';

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a form is filled step by step, on the page and in both dialogs', async ({
      client,
      page,
    }) => {
      const button = (name: string) => page.getByRole('button', { name, exact: true });
      const place = page.getByRole('textbox', { name: 'Local' });
      await client.signIn('beatriz', 'fenwa/Amostras/Passos');

      await expect(button('Seguinte')).toBeDisabled();
      await page.getByRole('textbox', { name: 'Destino' }).fill('Porto');
      await button('Seguinte').press('Enter');
      await expect(page.getByText('Passo 2 de 2')).toBeVisible();
      await expect(page.locator('mat-step-header').last()).toBeFocused();
      await expect(button('Juntar paragem')).toBeDisabled();
      await place.fill('Leiria');
      await button('Juntar paragem').click();
      await expect(button('Confirmar')).toBeDisabled();
      await place.nth(1).fill('Aveiro');
      await client.expectAccessible();
      await button('Confirmar').click();

      await button('Paragens na última 2').click();
      await expect(page.getByRole('textbox', { name: 'Destino' })).toBeEmpty();

      const dialog = page.getByRole('dialog');
      await button('Viagem numa janela').click();
      await dialog.getByRole('textbox', { name: 'Destino' }).fill('Faro');
      await dialog.getByRole('button', { name: 'Seguinte' }).click();
      await place.fill('Beja');
      await client.expectAccessible();
      await button('Confirmar').click();
      await expect(dialog).toBeHidden();

      await button('Pedido por dias').click();
      await expect(dialog.getByRole('heading')).toHaveText('Adicionar pedido');
      await dialog.getByRole('tab', { name: 'Dia 2' }).click();
      await expect(dialog.getByRole('tab', { name: 'Dia 1' })).toContainText('Por completar');
      await place.fill('Braga');
      await client.expectAccessible();
      await button('Fechar').click();
      await button('CANCELAR').click();
      await expect(button('Enviar pedido')).toBeDisabled();
      await dialog.getByRole('tab', { name: 'Dia 1' }).click();
      await expect(place).toBeEmpty();
      await place.fill('Viseu');
      await button('Enviar pedido').click();
      await expect(dialog).toBeHidden();
    });
  });
}
