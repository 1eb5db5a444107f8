import { Directive, input } from '@angular/core';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import type { FieldContext } from '@framework/view-config/field-context';

/** Any screen that shows a record: a read view, a card, a form. */
export type ReadScreen = Required<Pick<FieldContext, 'isVisible' | 'getLabel' | 'getValue'>>;

export type EditScreen = ReadScreen &
  Pick<
    EditFormBase,
    | 'form'
    | 'content'
    | 'submitting'
    | 'viewConfig'
    | 'isEditable'
    | 'getRequired'
    | 'getMaxLength'
    | 'getHelpText'
    | 'getOld'
    | 'showOld'
    | 'calculateAge'
  >;

/**
 * `[recordScreen]="this"` around a screen's fields: the `record-…` pieces inside ask that screen for
 * their labels, rules and values, so each names little more than its key.
 */
@Directive({
  selector: '[recordScreen]',
  host: { '(keydown.enter)': 'ignoreInBox($event)' },
})
export class RecordScreen<S extends ReadScreen = ReadScreen> {
  readonly recordScreen = input.required<S>();

  /** Enter neither submits the form nor breaks a line that the server keeps as one. */
  protected ignoreInBox(key: Event): void {
    if ((key.target as Element).matches('input, textarea')) key.preventDefault();
  }
}
