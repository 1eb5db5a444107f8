import { Component, input, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';

/**
 * A button that leads from a form or detail page back to its list. If the page is about a
 * colleague, their name shows beside it.
 */
@Component({
  selector: 'back-button',
  imports: [ColleagueName, MatButton, MatIcon],
  template: `
    <button matButton data-gives-up type="button" (click)="back.emit()">
      <mat-icon>arrow_back</mat-icon>
      {{ label() }}
    </button>
    <colleague-name />
  `,
  styles: ':host { display: block; margin-bottom: var(--kel-space-2) }',
})
export class BackButton {
  readonly label = input.required<string>();
  readonly back = output();
}
