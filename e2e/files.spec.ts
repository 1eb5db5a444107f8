import type { Locator } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { DESKTOP, expect, PHONE, test } from './support/journey';
import { button } from './support/controls';
import { SCAN } from './support/scan';

const png = (name: string, buffer: Buffer = SCAN) => ({ name, mimeType: 'image/png', buffer });
const file = (name: string, mimeType: string, content: string) => ({
  name,
  mimeType,
  buffer: Buffer.from(content),
});

/** Chooses a file by keyboard: everything on this page must work without a mouse. */
async function choose(trigger: Locator, chosen: ReturnType<typeof png>) {
  const chooser = trigger.page().waitForEvent('filechooser');
  await trigger.press('Enter');
  await (await chooser).setFiles(chosen);
}

async function download(row: Locator) {
  const started = row.page().waitForEvent('download');
  await button(row, 'Descarregar').press('Enter');
  return readFileSync(await (await started).path());
}

/** The type and size in pixels of the picture that a row previews. */
function pictureOf(row: Locator) {
  return row.locator('.preview').evaluate(async (preview: HTMLElement) => {
    const image = new Image();
    image.src = preview.style.backgroundImage.slice(5, -2);
    await image.decode();
    return { type: image.src.split(';')[0], width: image.width, height: image.height };
  });
}

for (const device of [PHONE, DESKTOP]) {
  test.describe(`files at ${device.viewport.width} px`, () => {
    test.use(device);
    test.slow();
    test.beforeEach(({ client }) => client.signIn('beatriz', 'fenwa/Amostras/Ficheiros'));

    test('two files with the same name are both kept, and files of a wrong type or size refused', async ({
      client,
      page,
    }) => {
      const large = file('grande.pdf', 'application/pdf', 'x'.repeat(2_000_000));
      const sheet = file('contas.csv', 'text/csv', '1;2');
      const [uploader, phone] = [page.locator('#several'), page.locator('#phone')];
      const zone = button(uploader, /Clique ou arraste/);
      await expect(zone).toContainText('.png, .jpeg, .pdf');

      for (const [list, trigger] of [
        [uploader, zone],
        [phone, button(phone, 'Escolher um ficheiro')],
      ]) {
        await choose(trigger, file('nota.pdf', 'application/pdf', 'primeira'));
        await choose(trigger, file('nota.pdf', 'application/pdf', 'segunda'));
        await choose(trigger, png('comprovativo-de-morada-de-dezembro.png'));
        const rows = list.getByRole('listitem');
        await expect(rows).toHaveCount(3);
        expect(String(await download(rows.nth(1)))).toBe('segunda');
        await button(rows.nth(1), 'Remover ficheiro').press('Enter');
        await expect(trigger).toBeFocused();
        expect(String(await download(rows.first()))).toBe('primeira');
      }

      await choose(zone, large);
      await choose(zone, large);
      await zone.dispatchEvent('drop', {
        dataTransfer: await page.evaluateHandle(() => {
          const transfer = new DataTransfer();
          transfer.items.add(new File(['1;2'], 'contas.csv', { type: 'text/csv' }));
          transfer.items.add(new File(['%'], 'largado.pdf', { type: 'application/pdf' }));
          return transfer;
        }),
      });
      const wrongType = 'Tipo de ficheiro não aceite. Use: *.png, *.jpeg, *.pdf';
      const tooLarge = 'grande.pdf - 2 MB - O ficheiro é demasiado grande. Máximo: 1024 KB';
      await expect(uploader.getByRole('alert')).toHaveText([tooLarge, tooLarge, wrongType]);
      await expect(zone).toContainText('Ficheiros na lista: 3');
      await client.expectAccessible();
      await button(uploader, 'Fechar o aviso').first().press('Enter');
      await button(uploader, 'Fechar o aviso').first().dblclick();
      await expect(uploader.getByRole('alert')).toHaveText([wrongType]);

      await choose(button(phone, 'Escolher um ficheiro'), sheet);
      await expect(client.message).toContainText(wrongType);
      await choose(button(phone, 'Tirar uma fotografia'), file('foto.jpg', 'image/jpeg', 'jpeg'));
      await expect(phone.getByRole('listitem')).toHaveText([/nota/, /comprovativo/, /foto\.jpg/]);
      await button(phone, 'Remover ficheiro').first().dblclick();
      await expect(phone.getByRole('listitem')).toHaveText([/comprovativo/, /foto\.jpg/]);
      await phone.scrollIntoViewIfNeeded();
    });

    test('an image is cropped, and a photo takes its place', async ({ client, page }) => {
      const uploader = page.locator('#single');
      const row = uploader.getByRole('listitem');
      const dialog = page.getByRole('dialog');
      const confirm = button(dialog, 'Confirmar');
      await choose(
        button(uploader, /Clique ou arraste/),
        png('retrato.png', await page.screenshot()),
      );

      await button(row, 'Recortar ficheiro').press('Enter');
      await expect(confirm).toBeEnabled();
      await client.expectAccessible();
      await dialog.getByRole('application').press('Shift+ArrowLeft');
      await dialog.getByRole('slider').press('ArrowRight');
      await confirm.press('Enter');
      await expect(button(row, 'Recortar ficheiro')).toBeFocused();
      await expect(row).toContainText('retrato.png');
      expect(await pictureOf(row)).toEqual({ type: 'data:image/jpeg', width: 256, height: 256 });

      await button(uploader, 'Tirar uma fotografia').press('Enter');
      const shot = button(dialog, /fotografia/);
      await expect(shot).toBeEnabled();
      await expect(button(dialog, 'Mudar de câmara')).toBeDisabled();
      const stream = await dialog
        .locator('video')
        .evaluateHandle((video: HTMLVideoElement) => video.srcObject as MediaStream);
      for (const enabled of [true, false, true]) {
        await shot.press('Enter');
        await expect(confirm).toBeEnabled({ enabled });
      }
      await client.expectAccessible();
      await confirm.press('Enter');
      await expect(row).toHaveText([/imgTmp\.jpeg/]);
      const photo = await pictureOf(row);
      expect(photo.width).toBe(photo.height);
      await expect.poll(() => stream.evaluate(({ active }) => active)).toBe(false);
    });

    test('attach buttons show the documents of a request, and take new ones', async ({
      client,
      page,
    }) => {
      const dialog = page.getByRole('dialog', { name: 'Anexos' });
      const rows = dialog.getByRole('listitem');
      expect(await download(page.locator('#read').getByRole('listitem'))).toEqual(SCAN);

      for (const id of ['#read-phone', '#read-browser']) {
        await page.locator(id).press('Enter');
        await expect(dialog.getByRole('img', { name: 'certidao.png' })).toBeVisible();
        // If anything further down had the focus, the dialog would scroll past the picture.
        await expect(dialog.getByRole('heading')).toBeFocused();
        await expect(dialog.locator('mat-dialog-content')).toHaveJSProperty('scrollTop', 0);
        await expect(rows.getByRole('button')).toHaveText(['cloud_download']);
        await client.expectAccessible();
        await page.keyboard.press('Escape');
        await expect(page.locator(id)).toBeFocused();
        await expect(dialog).toHaveCount(0);
      }

      await page.locator('#attach').press('Enter');
      await expect(dialog).toContainText('Campo obrigatório');
      await choose(button(dialog, 'Escolher um ficheiro'), png('fatura.png'));
      await expect(rows).toHaveCount(1);
      await client.expectAccessible();
      await page.keyboard.press('Escape');
      await expect(page.locator('#attach')).toContainText('Anexos (1)');
      await expect(dialog).toHaveCount(0);

      await page.locator('#amend').press('Enter');
      await button(rows, 'Recortar ficheiro').press('Enter');
      await expect(button(dialog, 'Confirmar')).toBeEnabled();
      await expect(button(dialog, 'Fechar')).toBeHidden();
      await button(dialog, 'Confirmar').press('Enter');
      await expect(button(rows, 'Recortar ficheiro')).toBeFocused();
      // Cropping reduces wide pictures to a set width. The scan is narrower, and isn't enlarged.
      expect(await pictureOf(rows)).toMatchObject({ width: 210, height: 118 });
      await button(dialog, 'Fechar').press('Enter');
      await expect(dialog).toHaveCount(0);

      const tile = page.locator('#tile');
      await expect(tile).toHaveClass(/no-file/);
      await tile.getByRole('button').press('Enter');
      await choose(button(dialog, /Clique ou arraste/), png('capa.png'));
      await button(dialog, 'Fechar').press('Enter');
      await expect(tile).toHaveCSS('background-image', /data:image\/png/);
    });
  });
}
