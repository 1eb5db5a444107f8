import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { injectDialog } from '@core/inject-dialog';
import { settle, setUpClient } from '@testing/test-client';
import { DialogFrame } from './dialog-frame';

@Component({
  imports: [DialogFrame],
  template: `
    <dialog-frame kind="question" cancelLabel="Não" [loading]="loading()">
      <input />
    </dialog-frame>
  `,
})
class LateQuestion {
  readonly loading = signal(true);
}

it.each([
  ['on the frame', 'h2', 'BUTTON'],
  ['where the user has put it', 'input', 'INPUT'],
])('a dialog that draws late finds the focus %s', async (_name, focused, focusedAfter) => {
  setUpClient();
  const ref = TestBed.runInInjectionContext(injectDialog).open(LateQuestion);
  await settle();
  expect(document.querySelector('h2')?.textContent).toContain('A carregar');
  document.querySelector<HTMLElement>(focused)?.focus();
  ref.componentInstance.loading.set(false);
  await settle();
  expect(document.activeElement?.tagName).toBe(focusedAfter);
});
