import type { Page } from '@playwright/test';
import { approvalsOf } from '../hr-server/approvals';
import { expenseSettingsOf } from '../hr-server/areas/expenses/answers';
import { openReportOf } from '../hr-server/areas/expenses/reports';
import { MODELS } from '../hr-server/areas/record/approval-models';
import { recordOf } from '../hr-server/areas/record/employee-records';
import { addDays, hourNow, today } from '../hr-server/areas/time/days';
import { addMarking, nextDirection } from '../hr-server/areas/time/markings';
import { findSchedule, scheduleChangesOf } from '../hr-server/areas/time/schedules';
import { box, button, openTab, portal } from './support/controls';
import { gate } from './support/gate';
import { openInbox, openRequest, requestCards } from './support/inbox';
import { expect, PHONE, test } from './support/journey';

test.use(PHONE);

async function beAway(page: Page, meanwhile: () => unknown): Promise<void> {
  const setHidden = (isHidden: boolean) =>
    page.evaluate((value) => {
      Object.defineProperty(document, 'hidden', { configurable: true, value });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await setHidden(true);
  meanwhile();
  await page.clock.fastForward('02:00:00');
  await setHidden(false);
}

/**
 * Makes a change while the page is in the background. When the user returns, the page must show it,
 * and still be scrolled to the same place.
 */
async function comeBackTo(changed: string, page: Page, change: () => unknown): Promise<void> {
  const main = portal(page);
  await expect(main).not.toContainText(changed);
  await main.evaluate((element) => element.scrollTo(0, 50));
  await beAway(page, change);
  await expect(main).toContainText(changed);
  await expect.poll(() => main.evaluate((element) => element.scrollTop)).toBe(50);
}

test('a user who returns sees their current expenses and record, and what they had typed', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/Despesas/Relatorio');
  await button(page, 'Seguinte').click();
  await box(page, 'Motivo').fill('Feira');
  await comeBackTo('21,50 EUR', page, () => (openReportOf(hr.acme, '1007')!.lines[0].cost = 21.5));
  await expect(box(page, 'Motivo')).toHaveValue('Feira');

  await beAway(page, () => hr.acme.sessions.clear());
  await expect(page.locator('#loginDialog')).toBeVisible();
  // Somebody else may be at this device now.
  await expect(portal(page)).toBeHidden();
  await client.submitSignIn();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(box(page, 'Motivo')).toHaveValue('Feira');

  await client.open('fenwa/Colaborador/Pessoal');
  await openTab(page, 'Endereços');
  await expect(portal(page)).toContainText('Rua das Camélias');
  const { addresses } = recordOf(hr.acme, hr.acme.person('beatriz')!);
  await comeBackTo('Rua Nova, 1', page, () => (addresses['MORADA_1'] = 'Rua Nova, 1'));
});

test('on return, unchanged data stays in view, and an immediate click acts after the check', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/Colaborador/Documentos');
  const options = button(page, /^Opções Carta de condução/);
  const shown = await options.elementHandle();
  const answers = gate();
  hr.disturb('documentos_json', { delay: answers.delay });
  await beAway(page, () => {});
  await options.click();
  await expect(page.getByRole('menu')).toBeHidden();
  answers.open();
  await expect(page.getByRole('menu')).toBeVisible();
  expect(await shown!.isVisible()).toBe(true);
});

test('on return, a click on the clock button never repeats a clocking made elsewhere', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/GestaoTempo/MarcacaoPonto');
  const beatriz = hr.acme.person('beatriz')!;
  const clock = button(page.locator('clock-button'), /Entrada|Saída/);
  const type = nextDirection(hr.acme, beatriz);
  const [before, after] = type === 'E' ? ['Entrada', 'Saída'] : ['Saída', 'Entrada'];
  await expect(clock).toHaveText(before);
  const answers = gate();
  hr.disturb('pay_tg_ass_mar', { delay: answers.delay });
  await beAway(page, () => addMarking(hr.acme, beatriz, { day: today(), hour: hourNow(), type }));
  await clock.click();
  answers.open();
  await expect(clock).toHaveText(after);
  expect(hr.callsTo('set_mark_json')).toEqual([]);

  await beAway(page, () => {});
  await clock.click();
  await expect(portal(page)).toContainText(`${after} registada.`);
});

test('a clocking at a terminal shows after a new sign-in over the open screen', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/GestaoTempo/Marcacoes');
  await expect(portal(page).getByRole('listitem').first()).toBeVisible();
  await expect(portal(page)).not.toContainText('23:59');
  await beAway(page, () => {
    addMarking(hr.acme, hr.acme.person('beatriz')!, { day: today(), hour: '23:59', type: 'E' });
    hr.acme.sessions.clear();
  });
  await client.submitSignIn();
  await expect(portal(page)).toContainText('23:59');
});

test('on return, the report shows the current bank account, also after a removal', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/Despesas/Relatorio');
  await button(page, /^Remover Hotel/).click();
  await button(page, 'CONFIRMAR').click();
  await button(page, 'Seguinte').click();
  await expect(box(page, 'IBAN')).toHaveValue(/^PT509999/);
  const iban = 'PT50000201231234567890154';
  await beAway(page, () => Object.assign(expenseSettingsOf(hr.acme), { iban }));
  await expect(box(page, 'IBAN')).toHaveValue(iban);
});

test('on return, a click on a team member’s day does not open it if it has changed', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('manuel', 'fenwa/GestaoTempo/Horario');
  const day = page.getByRole('gridcell', { name: /^Beatriz/ }).first();
  const [start, end] = [addDays(today(), -7), addDays(today(), 7)];
  for (const [key, code, name] of [
    ['Enter', '13', /N1 - Noite/],
    [' ', '12', /T1 - Tarde/],
    ['', '11', /M1 - Manhã/],
  ] as const) {
    await expect(day).not.toHaveAccessibleName(name);
    const answers = gate();
    const mend = hr.disturb('get_schedule_colabs_info', { delay: answers.delay });
    const schedule = findSchedule(code)!;
    await beAway(page, () =>
      scheduleChangesOf(hr.acme).push({ employee: '1007', start, end, schedule }),
    );
    await (key ? day.press(key) : day.click());
    answers.open();
    mend();
    await expect(client.message).toContainText('Os dados mudaram entretanto.');
    await expect(day).toHaveAccessibleName(name);
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

test('on return without a server, the screen stays, and is updated when the server is back', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('beatriz', 'fenwa/Despesas/Relatorio');
  await button(page, 'Seguinte').click();
  const mend = hr.disturb('current_header', { http: 502 });
  await beAway(page, () => (openReportOf(hr.acme, '1007')!.lines[0].cost = 21.5));
  await box(page, 'Motivo').pressSequentially('Feira');
  await page.clock.runFor(5000);
  await expect(box(page, 'Motivo')).toHaveValue('Feira');
  mend();
  await page.clock.runFor(15_000);
  await expect(portal(page)).toContainText('21,50 EUR');
  await expect(box(page, 'Motivo')).toHaveValue('Feira');
});

test('an approver who returns sees a request as it was amended meanwhile', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('manuel');
  await openRequest(page, 'Alteração de endereços', '1008');
  await expect(portal(page)).toContainText('Rua do Moinho');
  const requests = approvalsOf(hr.acme).pending(MODELS.addresses);
  const { change } = requests.find(({ employee }) => employee.code === '1008')!;
  const amend = (street: string) =>
    comeBackTo(street, page, () => Object.assign(change, { MORADA_1: street }));
  await amend('Rua Nova, 1');
  await beAway(page, () => {});
  await amend('Rua Nova, 2');
});

test('selected requests stay selected if the session has ended meanwhile', async ({
  client,
  page,
  hr,
}) => {
  await page.clock.install();
  await client.signIn('manuel');
  await openInbox(page, 'Ausências');
  const mark = requestCards(page).first().getByRole('checkbox');
  await mark.check();
  await beAway(page, () => hr.acme.sessions.clear());
  await client.submitSignIn('manuel');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(mark).toBeChecked();
});
