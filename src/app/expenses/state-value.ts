import { Component, input } from '@angular/core';
import { ViewField } from '@framework/fields/view-field/view-field';

/** An approval state under its label. A pending one shows as a badge. */
@Component({
  selector: 'state-value',
  imports: [ViewField],
  template: `
    @if (state() === 'PEN' && text()) {
      <div class="kel-label">{{ label() }}</div>
      <span class="wfm-status pending">{{ text() }}</span>
    } @else {
      <view-field [label]="label()" [value]="text()" />
    }
  `,
  styles: `
    .wfm-status {
      min-height: 1.5rem;
      margin-bottom: var(--kel-space-4);
      vertical-align: top;
    }
  `,
})
export class StateValue {
  readonly label = input.required<string>();
  readonly state = input.required<string | undefined>();
  readonly text = input.required<string | undefined>();
}
