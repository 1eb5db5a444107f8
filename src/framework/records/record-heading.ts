import { Component, HostAttributeToken, inject, input } from '@angular/core';
import { RecordScreen } from './record-screen';

/**
 * The heading of a section, while its key is visible. With `role="group"` it also names the fields inside
 * it, for a form whose parts have fields of the same name.
 */
@Component({
  selector: 'record-heading',
  template: `
    @if (label(); as label) {
      <h2 class="kel-card-title">{{ label }}</h2>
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
  host: { '[attr.aria-label]': 'role && (label() || null)' },
})
export class RecordHeading {
  readonly key = input.required<string>();

  protected readonly role = inject(new HostAttributeToken('role'), { optional: true });
  readonly #screen = inject(RecordScreen).recordScreen;

  protected label(): string | false {
    return !!this.#screen().isVisible(this.key()) && this.#screen().getLabel(this.key());
  }
}
