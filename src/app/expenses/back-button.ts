import { Component, input, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';

/** The way back from a form or a detail to its list, beside whom it is about. */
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
