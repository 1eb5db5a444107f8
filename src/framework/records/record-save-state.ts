import { Component, inject } from '@angular/core';
import { RecordScreen, type EditScreen } from './record-screen';

/** In the place of a form's save button: why it is away. */
@Component({
  selector: 'record-save-state',
  template: `
    @let isWanted = screen().form().dirty || !screen().needsChange();
    @if (isWanted && screen().heldBack(); as reason) {
      <p>{{ reason }}</p>
    }
  `,
  styles: `
    :host {
      position: absolute;
    }

    /* The page ends clear of it, as of the button. */
    :host(:has(p)) {
      position: static;
      grid-column: 1 / -1;
      height: 4rem;
    }

    p {
      position: fixed;
      z-index: 2;
      right: var(--kel-space-4);
      bottom: var(--kel-space-4);
      margin: 0 0 0 var(--kel-space-4);
      padding: var(--kel-space-2) var(--kel-space-4);
      border-radius: var(--mat-sys-corner-medium);
      background: var(--mat-sys-inverse-surface);
      box-shadow: var(--mat-sys-level2);
      color: var(--mat-sys-inverse-on-surface);
      font: var(--mat-sys-body-medium);
      pointer-events: none;
    }
  `,
  host: { role: 'status' },
})
export class RecordSaveState {
  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
}
