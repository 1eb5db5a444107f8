import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * What is typed becomes a value once its box is left. On some phones a press on a button leaves the
 * focus in the box: there it is taken away before the button acts.
 */
@Injectable({ providedIn: 'root' })
export class LeftBox {
  constructor() {
    const page = inject(DOCUMENT);
    page.addEventListener('mouseup', ({ target }) => {
      const box = page.activeElement;
      const isBox = box instanceof HTMLElement && box.matches('input, textarea');
      const button = (target as Element).closest('button, [role=tab]');
      // A button of the field itself, such as that of a date's calendar, leaves nothing.
      const isOwn = box?.closest('mat-form-field')?.contains(button);
      if (isBox && button && !isOwn) box.blur();
    });
  }
}
