import { Component, input } from '@angular/core';

/** Shows a text in place of the floating button, to say why that isn't there yet. */
@Component({
  selector: 'button-note',
  template: '@if (text()) {<p>{{ text() }}</p>}',
  styleUrl: './button-note.scss',
  host: { role: 'status' },
})
export class ButtonNote {
  readonly text = input('');
}
