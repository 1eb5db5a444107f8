import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle } from './test-client';

export const textsIn = (root: ParentNode, selector: string) =>
  [...root.querySelectorAll(selector)].map((element) => element.textContent.trim());

const KEY_CODES = { Tab: 9, Enter: 13, Escape: 27, ArrowDown: 40 };

/** Renders a component with these inputs, and returns what a user can do with its text box. */
export async function showInput<T>(component: Type<T>, inputs: Record<string, unknown>) {
  const fixture = TestBed.createComponent(component);
  const host: HTMLElement = fixture.nativeElement;
  // The test bed removes old host elements by their id, but these components clear that id.
  fixture.componentRef.onDestroy(() => host.remove());
  const box = () => host.querySelector('input')!;
  const after = (action: () => unknown) => (action(), settle());
  const set = (changes: Record<string, unknown>) =>
    after(() =>
      Object.entries(changes).forEach((input) => fixture.componentRef.setInput(...input)),
    );
  await set(inputs);
  return {
    fixture,
    host,
    box,
    set,
    options: () => textsIn(document, 'mat-option'),
    enter: () =>
      after(() => {
        box().focus();
        box().click();
      }),
    type: (text: string) =>
      after(() => {
        box().focus();
        box().value = text;
        box().dispatchEvent(new Event('input'));
      }),
    /**
     * Adds text key by key, whereas `type` replaces the whole text at once. `namesKeys: false` is
     * for phones whose keyboard doesn't name the keys.
     */
    write: async (text: string, { namesKeys = true } = {}) => {
      box().focus();
      for (const data of text) {
        const letter = { data, inputType: 'insertText', cancelable: true };
        const key = { key: namesKeys ? data : 'Unidentified', bubbles: true };
        await after(() => {
          box().dispatchEvent(new KeyboardEvent('keydown', key));
          if (box().dispatchEvent(new InputEvent('beforeinput', letter))) {
            box().value += data;
            box().dispatchEvent(new InputEvent('input', letter));
          }
          box().dispatchEvent(new KeyboardEvent('keyup', key));
        });
      }
    },
    press: (key: keyof typeof KEY_CODES) =>
      after(() =>
        box().dispatchEvent(
          new KeyboardEvent('keydown', { key, keyCode: KEY_CODES[key], bubbles: true }),
        ),
      ),
    /** Searches the whole page: panels and calendars are rendered outside the component. */
    click: (selector: string, text = '') =>
      after(() =>
        [...document.querySelectorAll<HTMLElement>(selector)]
          .find((element) => element.textContent.includes(text))!
          .click(),
      ),
  };
}
