import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle, setUpClient } from '@testing/test-client';
import { injectDialog } from './inject-dialog';

@Component({ template: '<button>Sim</button>' })
class Question {}

const press = (target: Element | null, how: PointerEventInit) =>
  target?.dispatchEvent(new PointerEvent('click', { ...how, bubbles: true, cancelable: true }));
const tap = (clientX: number) => ({ pointerType: 'touch', detail: 1, clientX });
const mouse = (detail: number) => ({ pointerType: 'mouse', detail });

it.each([
  ['the second click of a double click', mouse(1), mouse(2), false],
  ['the second tap of a double tap', tap(100), tap(110), false],
  ['a separate click', mouse(1), mouse(1), true],
  ['a tap elsewhere', tap(100), tap(300), true],
])('a new dialog ignores only the rest of a double click: %s', async (_, first, second, counts) => {
  setUpClient();
  const dialogs = TestBed.runInInjectionContext(injectDialog);
  const opener = document.body.appendChild(document.createElement('button'));
  opener.onclick = () => dialogs.open(Question, { id: 'question' });

  press(opener, first);
  await settle();
  const answered = vi.fn();
  const answer = document.querySelector<HTMLElement>('mat-dialog-container button');
  answer?.addEventListener('click', answered);
  press(answer, second);
  press(document.querySelector('.cdk-overlay-backdrop'), counts ? first : second);
  await settle();
  expect([answered.mock.calls.length > 0, !dialogs.isOpen('question')]).toEqual([counts, counts]);
  opener.remove();
});

it('a double click that closes a dialog does not reach the page behind', async () => {
  setUpClient();
  const dialog = TestBed.runInInjectionContext(injectDialog).open(Question);
  await settle();
  const answer = document.querySelector<HTMLElement>('mat-dialog-container button')!;
  answer.onclick = () => dialog.close();
  const behind = document.body.appendChild(document.createElement('button'));
  const pressed = (behind.onclick = vi.fn());
  press(answer, mouse(1));
  press(behind, mouse(2));
  expect(pressed).not.toHaveBeenCalled();
  press(behind, mouse(1));
  expect(pressed).toHaveBeenCalledOnce();
  behind.remove();
});
