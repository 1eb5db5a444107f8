import { computed, Directive, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

/**
 * Put `[fieldRow]="group"` around the fields of one row of a list. Each field then finds its
 * control in that group, by its key.
 */
@Directive({ selector: '[fieldRow]' })
export class FieldRow {
  readonly fieldRow = input.required<AbstractControl>();

  /**
   * The row's values when it was first rendered, used as its record. The real record can't be found
   * by the row's index once rows were added or removed.
   */
  readonly record = computed<unknown>(() => this.fieldRow().getRawValue());
}
