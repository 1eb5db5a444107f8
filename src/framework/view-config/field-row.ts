import { computed, Directive, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

/** `[fieldRow]="group"` around the fields of one row of a list: each finds its control there by its key. */
@Directive({ selector: '[fieldRow]' })
export class FieldRow {
  readonly fieldRow = input.required<AbstractControl>();

  /**
   * The row's values when it was first drawn. They stand in for its record, which can't be found by
   * the row's number once rows have come and gone.
   */
  readonly record = computed<unknown>(() => this.fieldRow().getRawValue());
}
