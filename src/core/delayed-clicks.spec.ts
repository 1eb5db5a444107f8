import { TestBed } from '@angular/core/testing';
import { DelayedClicks } from './delayed-clicks';
import { MessageBar } from './message-bar/message-bar';

afterEach(() => document.body.replaceChildren());

it.each([
  ['changes a text', 'input', 'input', 'told'],
  ['chooses something else', 'mat-option', 'click', 'told'],
  ['goes on to another tab', '[role=tab]', 'click', 'not told'],
])('the waiting click is dropped when the user %s', (_, selector, event, expected) => {
  const told = vi.spyOn(TestBed.inject(MessageBar), 'show').mockReturnValue();
  const clicks = TestBed.inject(DelayedClicks);
  document.body.innerHTML =
    '<main><button></button><input><p role="tab"></p></main><mat-option></mat-option>';
  const pressed = vi.fn();
  const button = document.querySelector('button')!;
  button.addEventListener('click', pressed);
  clicks.hold();
  button.click();
  document.querySelector(selector)!.dispatchEvent(new Event(event, { bubbles: true }));
  clicks.letGo(true);
  expect(pressed).not.toHaveBeenCalled();
  expect(told.mock.calls.length ? 'told' : 'not told').toBe(expected);
});
