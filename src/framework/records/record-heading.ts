import { Component, inject, input } from '@angular/core';
import { RecordScreen } from './record-screen';

/**
 * The heading of a section, while its key is visible. If several sections have fields with the same
 * label, put the fields inside, and add `role="group"` and the key as `aria-labelledby`.
 */
@Component({
  selector: 'record-heading',
  template: `
    @if (screen().isVisible(key()) && screen().getLabel(key()); as label) {
      <h2 class="kel-card-title" [id]="key()">{{ label }}</h2>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: contents;
    }

    :host(:not(:first-child)) h2 {
      padding-top: var(--kel-heading-lead, var(--kel-space-2));
    }
  `,
})
export class RecordHeading {
  readonly key = input.required<string>();

  protected readonly screen = inject(RecordScreen).recordScreen;
}
