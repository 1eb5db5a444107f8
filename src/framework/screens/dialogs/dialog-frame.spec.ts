import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { injectDialog } from '@core/inject-dialog';
import { settle, setUpClient } from '@testing/test-client';
import { DialogFrame } from './dialog-frame';

@Component({
  imports: [DialogFrame],
  template: `
    <dialog-frame
      kind="question"
      cancelLabel="Não"
      confirmLabel="Sim"
      [loading]="loading()"
      [canConfirm]="ready()"
      [heldBack]="ready() ? '' : 'A carregar: Conta'"
    >
      <input />
    </dialog-frame>
  `,
})
class LateQuestion {
  readonly loading = signal(true);
  readonly ready = signal(true);
}

it.each([
  ['moves from the title to the first button', 'h2', 'BUTTON'],
  ['stays where the user has put it', 'input', 'INPUT'],
])('once a question has loaded, the focus %s', async (_name, focused, focusedAfter) => {
  setUpClient();
  const ref = TestBed.runInInjectionContext(injectDialog).open(LateQuestion);
  await settle();
  expect(document.querySelector('h2')?.textContent).toContain('A carregar');
  document.querySelector<HTMLElement>(focused)?.focus();
  ref.componentInstance.loading.set(false);
  await settle();
  expect(document.activeElement?.tagName).toBe(focusedAfter);
});

it('a confirm button keeps the focus when disabled, and a click on it then shows the reason at once', async () => {
  setUpClient();
  const { componentInstance } = TestBed.runInInjectionContext(injectDialog).open(LateQuestion);
  componentInstance.loading.set(false);
  await settle();
  const confirm = [...document.querySelectorAll('button')].at(-1)!;
  confirm.focus();
  componentInstance.ready.set(false);
  await settle();
  expect([document.activeElement, confirm.ariaDisabled]).toEqual([confirm, 'true']);
  const delay = () => document.querySelector<HTMLElement>('held-back span')?.style.animationDelay;
  expect(delay()).toBe('');
  confirm.click();
  await settle();
  expect(delay()).toBe('0s');
});
