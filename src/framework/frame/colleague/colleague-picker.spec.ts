import { TestbedHarnessEnvironment } from '@angular/cdk/testing/testbed';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatAutocompleteHarness } from '@angular/material/autocomplete/testing';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { UnsavedForms } from '@core/unsaved-forms';
import { httpError, ok, refused, settle, type FakeServer } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { ColleagueName } from './colleague-name';
import { KelColaborador } from './colleague-picker';
import { KelColaboradorService } from './colleague-service';

@Component({ imports: [ColleagueName], template: '<colleague-name />' })
class RequestForm {}

const row = (code: number, name: string) => ({
  CAD_NRE_EMPLOYEE: code,
  CAD_NRE_EMPLOYEE_NOME_COMP: name,
});
const [ANA, RUI] = [row(1007, 'Ana'), row(1008, 'Rui')];
const found = (EMPLOYEES: unknown) => ok({ EMPLOYEES });

let server: FakeServer;
let colab: KelColaboradorService;

beforeEach(() => {
  ({ server } = setUpScreen({}));
  server.on('employees_json', found('')).on('pv_search=1007', found(ANA));
  colab = TestBed.inject(KelColaboradorService);
});

describe('KelColaboradorService', () => {
  it('goes back to the user for another process, and only then', () => {
    const events: unknown[] = [];
    colab.getWfProcObserver().subscribe((code) => events.push(code));
    colab.getSelectedColaborador().subscribe((employee) => events.push(employee));
    colab.setWfProc('PAY_CADASTRO');
    colab.setWfProc('PAY_CADASTRO');
    expect(events).toEqual(['PAY_CADASTRO', '', '1007']);
  });

  it('keeps the form of one employee apart from that of the next, however late it closes', async () => {
    const forms = ['1002', '1008', '1007', ''].map((employee) => {
      const { reply, answer: close } = lateReply<void>();
      void colab.openFor({ employee, name: '' }, () => reply);
      return { isAbout: colab.formSubject()?.employee, close };
    });
    expect(forms.map(({ isAbout }) => isAbout)).toEqual(['1002', '1008', undefined, undefined]);
    void colab.openFor({ employee: '1009', name: '' }, () => new Promise(() => {}));
    for (const { close } of forms) close();
    await settle();
    expect(colab.formSubject()?.employee).toBe('1009');
  });

  it("says that a form is the user's own while somebody else is selected", async () => {
    colab.setColaborador('1008');
    void colab.openFor({ employee: '1007', name: '' }, () => new Promise(() => {}));
    const { fixture } = await openScreen(ColleagueName);
    expect(fixture.nativeElement.textContent).toContain('1007');
  });

  it.each([
    [ok({ ColabInfo: { IS_COLAB: 'true' } }), true],
    [ok({ ColabInfo: { IS_COLAB: 'N' } }), false],
    [ok({}), 'fails'],
    [refused(), 'fails'],
  ])('reads the colleague check %j as %s', async (reply, result) => {
    server.on('get_colab_info_json', reply);
    expect(await colab.checkColaborador().catch(() => 'fails')).toBe(result);
  });
});

describe('kel-colaborador', () => {
  function press(key: string, keyCode: number): void {
    const event = new KeyboardEvent('keydown', { key, keyCode, bubbles: true });
    document.getElementById('colaborador-ac')?.dispatchEvent(event);
  }

  async function open() {
    // In the app, the portal makes the first call, and the open screen the second.
    colab.setColaborador('1007');
    colab.showColabAutocompleteVisble();
    const { fixture } = await openScreen(KelColaborador, { noData: 'Ninguém' });
    const box = await TestbedHarnessEnvironment.loader(fixture).getHarness(MatAutocompleteHarness);
    const search = async (text: string) => {
      // Not through the harness, which would wait for a late reply.
      const input = document.getElementById('colaborador-ac') as HTMLInputElement;
      input.focus();
      input.value = text;
      input.dispatchEvent(new Event('input'));
      await settle();
    };
    const options = async () => Promise.all((await box.getOptions()).map((it) => it.getText()));
    const state = async () => [await box.getValue(), colab.getCurrentSelectedColaborador()];
    return { box, search, options, state };
  }

  it('names nobody once a screen has cleared the selection', async () => {
    const { state } = await open();
    colab.clear();
    expect(await state()).toEqual(['', '']);
  });

  it('names the user, selects whoever is chosen, and nobody when cleared', async () => {
    const { box, search, state } = await open();
    expect(server.requestsTo('employees_json')[0].url).toContain(
      '?pv_cad_nre=1007&pv_wf_proc=&pv_search=1007&pv_nr_records=15&pv_version=2',
    );
    expect(await state()).toEqual(['1007 - Ana', '1007']);

    server.on('pv_search=r', found([RUI]));
    await search('r');
    expect(await state()).toEqual(['r', '1007']);
    await box.selectOption({ text: '1008 - Rui' });
    expect(await state()).toEqual(['1008 - Rui', '1008']);

    const input = document.getElementById('colaborador-ac') as HTMLInputElement;
    input.setSelectionRange(2, 2);
    input.click();
    expect([input.selectionStart, input.selectionEnd]).toEqual([0, '1008 - Rui'.length]);
    document.getElementById('colaborador-ac-clear')?.click();
    expect(await state()).toEqual(['', '']);
  });

  it('selects the text of a name that comes while the box has the focus, to be typed over', async () => {
    await open();
    const input = document.getElementById('colaborador-ac') as HTMLInputElement;
    input.focus();
    colab.setWfProc('PAY_CADASTRO');
    await settle();
    expect([input.selectionStart, input.selectionEnd]).toEqual([0, '1007 - Ana'.length]);
  });

  it.each([
    ['touchstart', false],
    ['keydown', true],
  ])('entered by a %s, has the focus after a choice: %s', async (press, hasFocus) => {
    const { box, search } = await open();
    const input = document.getElementById('colaborador-ac')!;
    input.dispatchEvent(new Event(press, { bubbles: true }));
    server.on('pv_search=r', found([RUI]));
    await search('r');
    await box.selectOption({ text: '1008 - Rui' });
    expect(document.activeElement === input).toBe(hasFocus);
  });

  it('stays with the employee whose form the user does not want to lose', async () => {
    const { box, search, state } = await open();
    const forms = TestBed.inject(UnsavedForms);
    onTestFinished(forms.add({ isUnsaved: () => true }));
    forms.question = async () => false;
    server.on('pv_search=r', found([RUI]));
    await search('r');
    await box.selectOption({ text: '1008 - Rui' });
    expect(await state()).toEqual(['1007 - Ana', '1007']);
    document.getElementById('colaborador-ac-clear')?.click();
    expect(await state()).toEqual(['1007 - Ana', '1007']);
  });

  it.each(['late', 'lost'])(
    'does not change the selection for a list that is %s at first',
    async (how) => {
      const { search, state } = await open();
      server.on('pv_search=r&', found([RUI]));
      await search('r');
      const { reply, answer } = lateReply<object>();
      server.on('pv_wf_proc=PAY_CADASTRO', how === 'lost' ? httpError(0) : reply);
      colab.setWfProc('PAY_CADASTRO');
      await settle();
      colab.setColaborador('1008');
      answer(found([ANA]));
      server.on('pv_wf_proc=PAY_CADASTRO', found([ANA]));
      await TestBed.inject(Router).navigateByUrl('/');
      await settle();
      expect(await state()).toEqual(['1008 - Rui', '1008']);
    },
  );

  it('shows the answer to the latest text', async () => {
    const { search, options } = await open();
    const { reply, answer } = lateReply<object>();
    server.on('pv_search=r&', reply);
    await search('r');
    await search('rz');
    answer(found([RUI]));
    await settle();
    expect(await options()).toEqual(['Ninguém']);
  });

  it('selects nobody from an earlier list with Enter, and nobody from the new one without it', async () => {
    const { search, state } = await open();
    server.on('pv_search=r&', found([ANA, RUI]));
    await search('r');
    const { reply, answer } = lateReply<object>();
    server.on('pv_search=ru', reply);
    await search('ru');
    press('Enter', 13);
    expect(colab.getCurrentSelectedColaborador()).toBe('1007');
    answer(found([RUI]));
    await settle();
    expect(await state()).toEqual(['1008 - Rui', '1008']);

    server.on('pv_wf_proc=PAY_CADASTRO', new Promise(() => {})).on('pv_search=x', found([RUI]));
    colab.setWfProc('PAY_CADASTRO');
    await search('x');
    expect(colab.getCurrentSelectedColaborador()).toBe('1007');
    expect(document.querySelector('mat-option')).not.toBeNull();
  });

  it.each([
    ['the only match, after the box was left', true, found([RUI]), '1008'],
    ['none of several, after the box was left', true, found([ANA, RUI]), '1007'],
    ['nobody if the search fails', false, refused(), '1007'],
    ['nobody if the search fails, after the box was left', true, refused(), '1007'],
  ])('for an Enter before the reply, selects %s', async (_, isLeft, reply, who) => {
    const { search, state } = await open();
    server.on('pv_search=r&', found([RUI]));
    await search('r');
    const late = lateReply<object>();
    server.on('pv_search=ru&', late.reply);
    await search('ru');
    press('Enter', 13);
    if (isLeft) press('Tab', 9);
    late.answer(reply);
    await settle();
    expect(await state()).toEqual([isLeft ? expect.stringContaining(who) : 'ru', who]);
  });

  it('selects once for an Enter before the reply, and not again for a later text', async () => {
    const { search, state } = await open();
    const told: unknown[] = [];
    colab.getSelectedColaborador().subscribe((employee) => told.push(employee));
    const late = lateReply<object>();
    server.on('pv_search=ru&', late.reply);
    await search('ru');
    press('Enter', 13);
    late.answer(found([RUI]));
    await settle();
    colab.setColaborador('1007');
    await search('ru');
    press('Tab', 9);
    expect([told, await state()]).toEqual([
      ['1008', '1007'],
      ['1007 - Ana', '1007'],
    ]);
  });

  it.each(['1008', 'ru'])('selects nobody for "%s" after a page has hidden it', async (text) => {
    const { search, state } = await open();
    const late = lateReply<object>();
    server.on(`pv_search=${text}&`, late.reply);
    await search(text);
    press('Enter', 13);
    press('Tab', 9);
    colab.hideColabAutocompleteVisble();
    late.answer(found([RUI]));
    await settle();
    expect(await state()).toEqual(['1007 - Ana', '1007']);
  });

  it('notices that the user leaves it, even after a search that found nobody', async () => {
    const { search, state } = await open();
    colab.clear();
    await search('x');
    press('Tab', 9);
    const late = lateReply<object>();
    server.on('pv_search=rui&', late.reply);
    await search('rui');
    press('Tab', 9);
    late.answer(found([RUI]));
    await settle();
    expect(await state()).toEqual(['1008 - Rui', '1008']);
  });

  it('offers the first employees again after the user leaves a search that found nobody', async () => {
    const { box, search, options } = await open();
    server.on('pv_search=&', found([ANA, RUI]));
    colab.clear();
    await search('x');
    expect(await options()).toEqual(['Ninguém']);
    press('Tab', 9);
    await box.blur();
    await settle();
    await box.focus();
    expect(await options()).toEqual(['1007 - Ana', '1008 - Rui']);
  });

  it('selects with Enter the employee whose full name was typed, not the first who has it in theirs', async () => {
    const { search, state } = await open();
    server.on('pv_search=rui%20c&', found([row(1009, 'Ana Rui Costa'), row(1008, 'Rui Costa')]));
    await search('rui c ');
    server.on(
      'pv_search=rui%20costa&',
      found([row(1009, 'Ana Rui Costa'), row(1008, 'Rui Costa')]),
    );
    await search('rui costa ');
    press('Enter', 13);
    await settle();
    expect(await state()).toEqual(['1008 - Rui Costa', '1008']);
  });

  it('notices an Enter between the reply and its rendering', async () => {
    const { search, state } = await open();
    const { reply, answer } = lateReply<object>();
    server.on('pv_search=rui', reply);
    await search('rui costa');
    answer(found([row(1009, 'Ana Rui Costa'), row(1008, 'Rui Costa')]));
    // Enough for the reply to arrive, but not for rendering, which needs a turn of the event loop.
    for (let step = 0; step < 100; step++) await Promise.resolve();
    press('Enter', 13);
    await settle();
    expect(await state()).toEqual(['1008 - Rui Costa', '1008']);
  });

  it.each([
    ['1008', found([RUI]), '1008'],
    ['rui', found([RUI]), '1008'],
    ['ru', found([RUI]), '1007'],
    ['1008', refused(), '1007'],
  ])('is left with "%s" typed before the reply %j, and selects %s', async (text, list, who) => {
    const { search, state } = await open();
    const { reply, answer } = lateReply<object>();
    server.on(`pv_search=${text}&`, reply);
    await search(text);
    press('Tab', 9);
    const dialogs = TestBed.inject(MatDialog);
    dialogs.open(RequestForm);
    answer(list);
    await settle();
    expect(await state()).toEqual([expect.stringContaining(who), who]);
    // The form is about the user. It closes if somebody else is selected.
    const form = document.querySelector('colleague-name')?.textContent;
    expect(form).toBe(who === '1007' ? '1007 - Ana' : undefined);
  });

  it('always names who is selected, also when the portal or a new user decides', async () => {
    const { state } = await open();
    // Some organisations have letters in their numbers.
    server.on('pv_cad_nre=E1008', found({ ...RUI, CAD_NRE_EMPLOYEE: 'E1008' }));
    await TestBed.inject(AuthService).setAuthUser({ userId: 8, userCode: 'E1008' });
    colab.setColaborador('E1008');
    await settle();
    expect(await state()).toEqual(['E1008 - Rui', 'E1008']);
    colab.setColaborador('1007');
    expect(await state()).toEqual(['1007 - Ana', '1007']);
  });

  it('stays hidden after a failed first list, until another process loads it', async () => {
    server.on('pv_wf_proc=&', refused());
    await openScreen(KelColaborador);
    expect(document.getElementById('colaborador-ac')).toBeNull();
    colab.setWfProc('PAY_CADASTRO');
    await settle();
    expect(document.getElementById('colaborador-ac')).not.toBeNull();
  });
});
