import { Component, input } from '@angular/core';

/** Stands where the floating button would, and says what that waits for. */
@Component({
  selector: 'button-note',
  template: '@if (text()) {<p>{{ text() }}</p>}',
  styleUrl: './button-note.scss',
  host: { role: 'status' },
})
export class ButtonNote {
  readonly text = input('');
}
