import {
  afterRenderEffect,
  computed,
  Directive,
  ElementRef,
  inject,
  input,
  type Signal,
} from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import type { FieldContext } from '@framework/view-config/field-context';
import { FieldQuestions } from '@framework/view-config/field-questions';
import { FieldRow } from '@framework/view-config/field-row';

/** Any screen that shows a record: a read view, a card, a form. */
export type ReadScreen = Required<Pick<FieldContext, 'isVisible' | 'getLabel' | 'getValue'>>;

/** A form on either base. */
export type EditScreen = ReadScreen &
  FieldContext &
  Required<
    Pick<
      FieldContext,
      'form' | 'isEditable' | 'getMaxLength' | 'getHelpText' | 'getOld' | 'getSupportedFiles'
    >
  > &
  Pick<
    EditFormBase,
    'submitting' | 'heldBack' | 'needsChange' | 'reads' | 'viewConfig' | 'calculateAge'
  >;

/**
 * `[recordScreen]="this"` around a screen's fields: the `record-…` pieces inside ask that screen for
 * their labels, rules and values, so each names little more than its key. What shows at the press
 * is what goes out: until the answer, nothing in it can be changed.
 */
@Directive({
  selector: '[recordScreen]',
  host: { class: 'kel-lockable', '(keydown.enter)': 'ignoreInBox($event)' },
})
export class RecordScreen<S extends ReadScreen = ReadScreen> {
  readonly recordScreen = input.required<S>();

  constructor() {
    const fields = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // A dialog locks its content itself, and not its buttons.
    if (inject(MatDialogRef, { optional: true })) return;
    afterRenderEffect(() => {
      const screen: ReadScreen & Partial<Pick<EditScreen, 'submitting'>> = this.recordScreen();
      const isLocked = !!screen.submitting?.();
      for (const part of fields.children) {
        // This part says that the form is being saved, and must be read.
        if (part.localName !== 'record-save-state') part.toggleAttribute('inert', isLocked);
      }
    });
  }

  /** Enter in a box of one line does not submit the form. */
  protected ignoreInBox(key: Event): void {
    if ((key.target as Element).matches('input')) key.preventDefault();
  }
}

/** The questions to the form around a `record-…` piece, and to its `fieldRow` if it stands in one. */
export function injectFieldQuestions(): Signal<FieldQuestions> {
  const screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  const row = inject(FieldRow, { optional: true });
  return computed(() => new FieldQuestions(screen(), row));
}
