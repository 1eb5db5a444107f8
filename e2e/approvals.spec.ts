import { waitingFor } from './support/approve';
import { DESKTOP, expect, PHONE, test } from './support/journey';

for (const [name, device] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(name, () => {
    test.use(device);

    test('a manager reads a history, thinks again, is refused once, and approves', async ({
      client,
      page,
      hr,
    }) => {
      const waiting = waitingFor(hr, 'manuel');
      await client.signIn('manuel', 'fenwa/Amostras/Aprovacoes');
      const requests = page.getByRole('article');
      const move = page.getByRole('article', { name: 'Alteração de endereços' });
      const dialog = page.getByRole('dialog');
      await expect(requests).toHaveCount(waiting);
      await client.expectAccessible();

      await move.getByRole('button', { name: 'Histórico' }).click();
      await expect(dialog.getByRole('listitem')).toContainText([
        /\d\d-\d\d-\d{4} \d\d:\d\d.*Alterar.*Rui Maquete.*comprovativo.*Manuel Figurante/,
        /Submeter/,
      ]);
      await client.expectAccessible();
      await dialog.getByRole('button', { name: 'Fechar' }).click();

      await move.getByRole('button', { name: 'Rejeitar' }).click();
      await expect(dialog).toContainText('«Rejeitar»');
      await client.expectAccessible();
      await page.keyboard.press('Escape');
      await expect(dialog).toBeHidden();
      expect(hr.callsTo('set_wfm_actions')).toEqual([]);

      hr.disturb('set_wfm_actions', { status: 0, text: 'Processo bloqueado.', times: 1 });
      for (const outcome of ['Processo bloqueado.', 'Decisão registada.']) {
        await move.getByRole('button', { name: 'Aprovar' }).click();
        await dialog.getByRole('textbox', { name: 'Observações' }).fill('Visto & conferido');
        await dialog.getByRole('button', { name: 'Confirmar' }).click();
        await expect(client.message).toContainText(outcome);
      }
      await expect(requests).toHaveCount(waiting - 1);
      await expect(move).toBeHidden();
      expect(hr.callsTo('set_wfm_actions')[1].params.get('pv_ins_comments')).toBe(
        'Visto & conferido',
      );
    });
  });
}
