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
import { ScreenFields } from '@framework/view-config/screen-fields';
import { FieldRow } from '@framework/view-config/field-row';

/** Any screen that shows a record: a read view, a card, a form. */
export type ReadScreen = Required<Pick<FieldContext, 'isVisible' | 'getLabel' | 'getValue'>>;

/** A form that extends `FormBase` or `EditFormBase`. */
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
 * Put `[recordScreen]="this"` around a screen's fields. The `record-…` components inside get their
 * labels, rules and values from that screen, so most need only a key. During a save nothing inside
 * can be changed, so it shows what was sent.
 */
@Directive({
  selector: '[recordScreen]',
  host: { class: 'kel-lockable', '(keydown.enter)': 'ignoreInBox($event)' },
})
export class RecordScreen<S extends ReadScreen = ReadScreen> {
  readonly recordScreen = input.required<S>();

  constructor() {
    const fields = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Not needed in a dialog, which locks its content itself.
    if (inject(MatDialogRef, { optional: true })) return;
    afterRenderEffect(() => {
      const screen: ReadScreen & Partial<Pick<EditScreen, 'submitting'>> = this.recordScreen();
      const isLocked = !!screen.submitting?.();
      for (const part of fields.children) {
        // `record-save-state` says that the form is being saved. `inert` would hide it from screen
        // readers.
        if (part.localName !== 'record-save-state') part.toggleAttribute('inert', isLocked);
      }
    });
  }

  /** Keeps Enter in a one-line text field from submitting the form. */
  protected ignoreInBox(key: Event): void {
    if ((key.target as Element).matches('input')) key.preventDefault();
  }
}

/** For a `record-…` component: the fields of its screen or, inside a `fieldRow`, of that row. */
export function injectScreenFields(): Signal<ScreenFields> {
  const screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  const row = inject(FieldRow, { optional: true });
  return computed(() => new ScreenFields(screen(), row));
}
