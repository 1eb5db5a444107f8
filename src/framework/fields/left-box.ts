import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * What is typed becomes a value once its box is left. On some phones a press on a button leaves the
 * focus in the box: there it is taken away before the button acts.
 */
@Injectable({ providedIn: 'root' })
export class LeftBox {
  constructor() {
    const page = inject(DOCUMENT);
    let pressed: EventTarget | null;
    page.addEventListener('mousedown', ({ target }) => (pressed = target));
    page.addEventListener('mouseup', ({ target }) => {
      const box = page.activeElement;
      if (target !== pressed || !(target instanceof Element) || !box?.matches('input, textarea')) {
        return;
      }
      const button = target.closest('button, [role=tab]');
      // A button of the field itself, such as that of a date's calendar, leaves nothing.
      const isOwn = box.closest('mat-form-field')?.contains(button);
      if (button && !isOwn) (box as HTMLElement).blur();
    });
  }
}
