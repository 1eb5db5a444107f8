import { expect, test } from './support/journey';

test('a user who looks something up in another window types on', async ({
  client,
  page,
  context,
}) => {
  await client.signIn('manuel', 'fenwa/Colaborador/Pessoal');
  // Browsers under test pretend that each page always has the focus.
  const browser = await context.newCDPSession(page);
  await browser.send('Emulation.setFocusEmulationEnabled', { enabled: false });
  const other = await context.newPage();
  await page.bringToFront();
  const expectToTypeOn = async (id: string, text: string, rest: string) => {
    const box = page.locator(id);
    await box.fill(text);
    await other.bringToFront();
    await page.bringToFront();
    await page.keyboard.type(rest);
    await expect(box).toHaveValue(text + rest);
  };

  await expectToTypeOn('#colaborador-ac', 'Ru', 'i');
  await client.open('fenwa/Amostras/Campos');
  await expectToTypeOn('#nome', 'Ana ', 'Reis');
  await expectToTypeOn('#quilometros', '12,', '50');
  await expectToTypeOn('#hora', '09:', '45');
  await expectToTypeOn('#nascimento', '05-02-19', '88');
  await expectToTypeOn('#participantes', 'Xyz', 'w');
});
