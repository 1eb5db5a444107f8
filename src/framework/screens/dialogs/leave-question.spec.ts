import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { UnsavedForms } from '@core/unsaved-forms';
import { ok, settle } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { EditFormBase } from '../bases/edit-form-base';

@Component({ template: '' })
class NameForm extends EditFormBase {
  override service = { update: () => lateReply<object>().reply };

  override childConfigView(): void {
    this.viewName.set('screen');
  }
}

async function open() {
  const { server } = setUpScreen({ insert: { nome: { visible: true, editable: true } } });
  const { screen, fixture } = await openScreen(NameForm);
  const silence = lateReply<object>().reply;
  server.on('http', silence).on('.json', silence);
  const forms = TestBed.inject(UnsavedForms);
  const type = (nome: string) => {
    screen.form().controls['nome'].markAsDirty();
    screen.form().patchValue({ nome });
  };
  const question = () => document.querySelector('mat-dialog-container')?.textContent ?? '';
  const answer = async (text: string) => {
    const buttons = [...document.querySelectorAll<HTMLElement>('mat-dialog-container button')];
    buttons.find((button) => button.textContent.trim() === text)?.click();
    await settle();
  };
  return { screen, fixture, forms, type, question, answer };
}

it('a changed form is left only after a question, which does not wait for the server', async () => {
  const { forms, type, question, answer } = await open();
  expect(await forms.mayLeave()).toBe(true);

  type('Ana');
  const asked = [forms.mayLeave(), forms.mayGoOn()];
  await settle();
  expect(question()).toContain('Sair sem gravar?');
  await answer('Cancelar');
  expect(await Promise.all(asked)).toEqual([false, false]);

  const again = forms.mayLeave();
  await settle();
  await answer('Confirmar');
  expect([await again, await forms.mayGoOn()]).toEqual([true, true]);

  document.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  void forms.mayLeave();
  await settle();
  expect(question()).toContain('Sair sem gravar?');
});

it.each([
  ['has been saved', async ({ screen }: Opened) => void (await saveNow(screen))],
  ['is being saved', async ({ screen }: Opened) => void screen.update()],
  ['is gone', async ({ fixture }: Opened) => fixture.destroy()],
])('a form that %s needs no question', async (_, act) => {
  const opened = await open();
  opened.type('Ana');
  await act(opened);
  expect(await opened.forms.mayLeave()).toBe(true);
});

type Opened = Awaited<ReturnType<typeof open>>;

function saveNow(screen: NameForm): Promise<unknown> {
  screen.service = { update: async () => ok('Gravado') };
  return screen.update();
}
