import type { Page } from '@playwright/test';
import { DESKTOP, expect, PHONE, test } from './support/journey';

const ROUTE = 'fenwa/Amostras/Campos';
const PEOPLE = 'get_manager_all_employees_json';

/** The sample page lists what each control holds: records in braces, and "✎" once it is dirty. */
async function expectHeld(page: Page, values: Record<string, string | RegExp>) {
  for (const [key, value] of Object.entries(values)) {
    await expect(page.locator(`[data-held=${key}]`)).toHaveText(value);
  }
}

const option = (page: Page, name: string) => page.getByRole('option', { name, exact: true });

const hasInk = (page: Page) =>
  page.locator('canvas#assinatura').evaluate((canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    return data.some((channel) => channel > 0);
  });

async function sign(page: Page, press: 'tap' | 'click') {
  await page.locator('#assinatura').hover({ position: { x: 30, y: 60 } });
  const { x, y } = (await page.locator('#assinatura').boundingBox())!;
  if (press === 'click') {
    await page.mouse.down();
    await page.mouse.move(x + 150, y + 90, { steps: 5 });
    return page.mouse.up();
  }
  const screen = await page.context().newCDPSession(page);
  // Prevent a fling: the browser would use the next tap only to stop it.
  await screen.send('Input.synthesizeScrollGesture', {
    x: x + 30,
    y: y + 120,
    xDistance: 60,
    yDistance: -90,
    gestureSourceType: 'touch',
    preventFling: true,
  });
}

/**
 * Changes the colour by keyboard, as locators can't reach the browser's own colour picker. Tries
 * again until it works, because the picker ignores keys while it loads.
 */
async function lightenColour(page: Page) {
  await expect(page.locator('input[type=color]:open')).toBeAttached();
  await expect(async () => {
    await page.keyboard.press('ArrowUp');
    await expect(page.locator('#cor')).not.toHaveValue('#7a3e6b', { timeout: 500 });
  }).toPass();
  await page.keyboard.press('Enter');
  await expect(page.locator('input[type=color]:open')).not.toBeAttached();
}

// Some of these tests fill in all kinds of fields.
test.slow();

for (const [name, device, press] of [
  ['by finger', PHONE, 'tap'],
  ['by mouse', DESKTOP, 'click'],
] as const) {
  test.describe(name, () => {
    test.use(device);

    test('every kind is filled in and read back', async ({ client, page }) => {
      await client.signIn('manuel', ROUTE);
      await expectHeld(page, { parentesco: '{F}', pagamento: '{M}', participantes: '{1008}' });

      await page.locator('#nome').fill('a'.repeat(41));
      await page.locator('#notas')[press]();
      await expect(page.locator('mat-error')).toHaveText(/41 \/ 40.*Máximo de caracteres: 40/);
      await page.locator('#nome').fill('Ana');
      await expect(page.getByText('3 / 40')).toBeVisible();
      await page.locator('#quilometros').fill('12.5');
      await page.locator('#notas').fill('a\nb\nc');
      await page.getByRole('button', { name: 'Abrir calendário' }).first()[press]();
      await expect(page.getByRole('button', { name: 'MAR 1988' })).toBeVisible();
      await client.expectAccessible();
      await page.getByRole('button', { name: '20 de março de 1988' })[press]();
      await expect(page.locator('mat-calendar')).toBeHidden();
      await page.getByRole('button', { name: 'Abrir calendário' }).last()[press]();
      await page.getByRole('button', { name: '2021', exact: true })[press]();
      await page.getByRole('button', { name: 'março 2021' })[press]();
      await expect(page.locator('mat-calendar')).toBeHidden();
      await page.locator('#hora').fill('17');
      await option(page, '17:30')[press]();
      await page.locator('#cor')[press]();
      await lightenColour(page);
      await page.locator('#turno')[press]();
      await option(page, 'Noite')[press]();
      await page.getByText('Escritório')[press]();
      await page.locator('#responsavel').fill('rui');
      await option(page, 'Rui Protótipo Maquete')[press]();
      await page.locator('app-sample-fields').getByRole('button', { name: 'Limpar' })[press]();
      await expectHeld(page, { responsavel: '✎' });
      await page.locator('#responsavel').fill('rui');
      await option(page, 'Rui Protótipo Maquete')[press]();
      await page.locator('#responsavel')[press]();
      await page.keyboard.press('Tab');
      // The name is still selected from before. The client must not take that for a selection by
      // dragging, but select the name again, so that typing replaces it.
      await page.locator('#responsavel')[press]();
      await page.keyboard.type('emm');
      await option(page, 'Emma Sample Placeholder')[press]();
      await page.locator('#participantes')[press]();
      await option(page, 'Tiago Fictício Molde')[press]();
      await page.locator('#parentesco')[press]();
      await option(page, 'Cônjuge')[press]();
      await page.getByText('Masculino')[press]();
      await page.locator('#pagamento').fill('anu');
      await option(page, 'A - Anual')[press]();
      await page.getByText('Aceito as condições')[press]();
      // A tap on what now takes the chip's place would count as the rest of a double tap.
      await page.getByRole('button', { name: 'Remover F - Filho' })[press]();
      await sign(page, press);
      const pdf = { name: 'a.pdf', mimeType: 'application/pdf', buffer: Buffer.from('a') };
      await page.locator('#upload input[type=file]').setInputFiles(pdf);
      await expect(page.getByRole('main').getByText('a.pdf', { exact: true })).toBeVisible();
      await page.locator('#attachBtn')[press]();
      await page.getByRole('dialog').locator('input[type=file]').setInputFiles(pdf);
      await page.getByRole('dialog').getByRole('button', { name: 'Fechar' })[press]();

      await expectHeld(page, {
        quilometros: '12.5 ✎',
        nascimento: '1988-03-20 ✎',
        mes: '2021-03-01 ✎',
        hora: '17:30 ✎',
        cor: /^#\w{6} ✎$/,
        local: '{escritorio} ✎',
        participantes: '{1008}, {1010} ✎',
        dependentes: '{E} ✎',
        aceito: 'false ✎',
        assinatura: /^data:image\/png.* ✎$/,
        upload: '{a.pdf} ✎',
        attachBtn: '{a.pdf} ✎',
      });

      await option(page, 'Ler')[press]();
      for (const [id, text] of Object.entries({
        nome: 'Ana',
        nascimento: '20-03-1988',
        turno: 'Noite',
        responsavel: 'Emma Sample Placeholder',
        participantes: 'Rui Protótipo Maquete, Tiago Fictício Molde',
        parentesco: 'Cônjuge',
        genero: 'Masculino',
        pagamento: 'Anual',
      })) {
        await expect(page.locator(`#${id}`)).toHaveText(text);
      }
      await expect.poll(() => hasInk(page)).toBe(true);
      await expect(page.getByRole('button', { name: 'Apagar' })).toBeHidden();
      await client.expectAccessible();
    });

    test('old values and errors show at their fields, and a signature can be erased', async ({
      client,
      page,
    }) => {
      await client.signIn('manuel', ROUTE);
      const heightOf = (id: string) =>
        page.locator(`kel-ng-ui-field:has(#${id})`).evaluate((field) => field.clientHeight);
      const heights = () => Promise.all(['nome', 'notas', 'hora', 'turno', 'local'].map(heightOf));
      const before = await heights();

      await option(page, 'Pendente')[press]();
      const select = page.locator('kel-select-box').first();
      // Chromium up to version 143 moves the mouse to this corner with each tap. Tooltips are first
      // rendered there, and must not close when they move away from the mouse.
      await page.mouse.move(0, 0);
      await select.getByRole('button', { name: 'Valor anterior' })[press]();
      await expect(page.locator('.kel-mark-tip')).toHaveText('O valor antes do pedido');
      await expect(option(page, 'Noite')).toBeHidden();
      await client.expectAccessible();
      await expect(page.locator('.kel-mark-tip')).toBeVisible();

      await sign(page, press);
      const width = await page.locator('#assinatura').getAttribute('width');
      await page.setViewportSize({ ...device.viewport, width: device.viewport.width - 20 });
      await expect(page.locator('#assinatura')).not.toHaveAttribute('width', width!);
      await expect.poll(() => hasInk(page)).toBe(true);
      await page.setViewportSize(device.viewport);
      await page.getByRole('button', { name: 'Apagar' })[press]();
      await expectHeld(page, { assinatura: '✎' });
      expect(await hasInk(page)).toBe(false);

      await option(page, 'Errado')[press]();
      await expect(page.getByText('Campo obrigatório')).toHaveCount(16);
      await expect(page.locator('#assinatura')).toHaveClass('required');
      expect(await heights()).toEqual(before);
      await client.expectAccessible();
    });
  });
}

test('suggestions follow their box when the page scrolls', async ({ client, page }) => {
  await client.signIn('manuel', ROUTE);
  await page.locator('#responsavel').click();
  const way = async () => {
    const [list, box] = [page.locator('.mat-mdc-autocomplete-panel'), page.locator('#responsavel')];
    return (await list.boundingBox())!.y - (await box.boundingBox())!.y;
  };
  const before = await way();
  await page.locator('main').evaluate((main) => main.scrollBy(0, 60));
  await expect.poll(way).toBe(before);
});

test('a text box and an open list fit after the menu gave way to a narrow window', async ({
  client,
  page,
}) => {
  await client.signIn('manuel', ROUTE);
  const notes = () => page.locator('#notas').evaluate((box) => box.clientHeight);
  const before = await notes();
  await page.locator('#turno').click();
  await page.setViewportSize({ width: 390, height: 844 });
  await expect(page.locator('mat-sidenav.second-level')).toHaveCount(0);

  const [list, field] = ['.mat-mdc-select-panel', 'mat-form-field:has(#turno)'];
  const left = async (part: string) => (await page.locator(part).boundingBox())!.x;
  await expect.poll(async () => (await left(list)) - (await left(field))).toBe(0);
  await expect.poll(notes).toBe(before);
});

test.describe('with motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('typing while the calendar opens closes it, and stays in the date box', async ({
    client,
    page,
  }) => {
    await client.signIn('manuel', ROUTE);
    // Type before the calendar has the focus, and then while it is opening.
    for (const unfolds of [false, true]) {
      await page
        .getByRole('button', { name: 'Abrir calendário' })
        .first()
        .evaluate(async (toggle: HTMLElement, later) => {
          toggle.click();
          if (later) {
            await new Promise((go) =>
              document.addEventListener('animationstart', go, { once: true }),
            );
          }
          toggle.dispatchEvent(new KeyboardEvent('keydown', { key: '0', bubbles: true }));
        }, unfolds);
      await expect(page.locator('mat-calendar')).toHaveCount(0);
      await expect(page.locator('#nascimento')).toBeFocused();
    }
  });
});

test('the keyboard alone fills in and clears fields, and wrong values are refused', async ({
  client,
  page,
}) => {
  await client.signIn('manuel', ROUTE);
  await expectHeld(page, { parentesco: '{F}' });
  const { keyboard } = page;
  /** Tabs on until the element has the focus. A box then has its text selected. */
  const tabTo = (selector: string) =>
    expect(async () => {
      await keyboard.press('Tab');
      expect(await page.evaluate((s) => document.activeElement?.matches(s), selector)).toBe(true);
    }).toPass({ intervals: [0], timeout: 10_000 });

  await page.locator('#nome').focus();
  await keyboard.press('ControlOrMeta+a');
  await keyboard.press('Delete');
  await keyboard.press('Tab');
  await expect(page.getByText('Campo obrigatório')).toBeVisible();
  await expect(page.locator('.kel-mark-tip')).toHaveText('Como no documento de identificação.');

  await tabTo('#quilometros');
  await keyboard.type('12,5');
  await tabTo('#nascimento');
  await keyboard.type('31021990');
  await keyboard.press('Tab');
  await expect(page.getByText('Escreva a data como DD-MM-AAAA')).toBeVisible();
  await expect(page.locator('#nascimento')).toHaveValue('31-02-1990');
  await keyboard.press('Shift+Tab');
  await keyboard.type('5-3-1990');
  await tabTo('#mes');
  await keyboard.type('202005');
  await tabTo('#hora');
  await keyboard.type('07:45');
  await expectHeld(page, { hora: '07:45 ✎' });
  await keyboard.press('ControlOrMeta+a');
  await keyboard.type('0815');
  await tabTo('#cor-btn');
  await keyboard.press('Enter');
  await lightenColour(page);
  await tabTo('#turno');
  await keyboard.press('ArrowDown');
  await tabTo('#local input:checked');
  await keyboard.press('ArrowLeft');

  await tabTo('#responsavel');
  await keyboard.type('1009');
  await expect(page.getByRole('listbox', { name: 'Responsável' })).toHaveText(
    'Emma Sample Placeholder',
  );
  await tabTo('#participantes');
  // Only the last letter leaves a single match. Otherwise the next line might see an earlier list.
  await keyboard.type('ti');
  await expect(page.getByRole('listbox', { name: 'Participantes' })).toHaveText(
    'Tiago Fictício Molde',
  );
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await keyboard.type('xy');
  await tabTo('#genero input:checked');
  await keyboard.press('ArrowRight');
  await tabTo('#pagamento');
  await keyboard.type('semanal');
  await tabTo('#dependentes');
  await keyboard.press('Backspace');
  await keyboard.press('Backspace');
  await expectHeld(page, { dependentes: '{F} ✎' });
  await tabTo('#aceito input');
  await keyboard.press('Space');

  await expect(page.locator('#participantes')).toHaveValue('');
  await expectHeld(page, {
    quilometros: '12.5 ✎',
    nascimento: '1990-03-05 ✎',
    mes: '2020-05-01 ✎',
    hora: '08:15 ✎',
    turno: '{noite} ✎',
    local: '{escritorio} ✎',
    responsavel: '{1009} ✎',
    participantes: '{1008}, {1010} ✎',
    genero: '{M} ✎',
    pagamento: '{M}',
    aceito: 'false ✎',
  });
});

test('a failed look-up never empties a stored value', async ({ client, page, hr }) => {
  const mendPeople = hr.disturb(PEOPLE, { status: 0 });
  hr.disturb('domain/', { status: 0 });
  await client.signIn('manuel', ROUTE);
  await expect(client.message).toBeVisible();

  for (const id of ['responsavel', 'participantes', 'pagamento', 'dependentes', 'nome']) {
    await page.locator(`#${id}`).focus();
  }
  await page.getByRole('button', { name: 'Voltar a desenhar' }).click();
  await expect(page.getByRole('row')).toHaveText([
    /^\s*Rui Protótipo/,
    /^\s*F\s*cancel/,
    /^\s*E\s*cancel/,
  ]);
  await expectHeld(page, {
    responsavel: '{1007}',
    participantes: /^\{1008\}( ✎)?$/,
    parentesco: 'F',
    pagamento: '{M}',
    dependentes: /^\{F\}, \{E\}( ✎)?$/,
  });

  mendPeople();
  await page.locator('#responsavel').fill('rui');
  await option(page, 'Rui Protótipo Maquete').click();
  await expectHeld(page, { responsavel: '{1008} ✎' });
});
