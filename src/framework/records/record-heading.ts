import { Component, inject, input } from '@angular/core';
import { RecordScreen } from './record-screen';

/**
 * The heading of a section, while its key is visible. Its id is the key: where parts of a form have
 * fields of the same name, these stand inside it, and it is a `group` labelled by that id.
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
