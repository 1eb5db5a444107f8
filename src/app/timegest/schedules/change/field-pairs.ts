import { Component, input } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import type { FieldConfig } from '@framework/fields/field/field-config';

/** A form's fields in two columns, or in one on a phone. */
@Component({
  selector: 'field-pairs',
  imports: [KelNgUiField],
  template: `
    @for (pair of pairs(); track $index) {
      <div class="kel-pair">
        @for (field of pair; track field.name) {
          <kel-ng-ui-field [id]="field.name" [context]="context()" [field]="field" />
        }
      </div>
    }
  `,
})
export class FieldPairs {
  /** The form's component, which each field gets as its `context`. */
  readonly context = input.required<object>();
  readonly pairs = input.required<FieldConfig[][]>();
}
