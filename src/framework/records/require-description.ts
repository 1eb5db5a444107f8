import { Validators, type FormGroup } from '@angular/forms';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { itemsOf } from '@framework/fields/field-values';
import { copyValues } from '@framework/screens/bases/record-form';
import { switchControl } from '@framework/view-config/switched-fields';

/**
 * Enables `fileDesc`, and requires it, only while `upload` contains a file. Call it after the
 * form's values are set. If rows have documents of their own, call it for each `row`.
 */
export function requireDescription(
  screen: Pick<EditFormBase, 'form' | 'initialFormValues'>,
  row?: FormGroup,
  descriptionKey = 'fileDesc',
): void {
  const form = screen.form();
  const { upload, [descriptionKey]: fileDesc } = (row ?? form).controls;
  // A description field that the view switches off stays off.
  const description = fileDesc?.enabled ? fileDesc : undefined;
  description?.addValidators(Validators.required);

  const follow = () => {
    const files = itemsOf(upload?.value);
    switchControl(description, !!files.length, { emitEvent: false });
    if (files.length) description?.markAsTouched();
    if (form.pristine) {
      // The documents of a pending change arrive late. The user hasn't added them, so they are part
      // of the initial values.
      screen.initialFormValues = row
        ? (copyValues(form) as object)
        : { ...form.value, ...(upload?.enabled && { upload: files }) };
    } else if (files.length && upload.dirty) {
      // The user has attached a file. An invalid field prevents the save, so mark those fields.
      (row ?? form).markAllAsTouched();
    }
  };
  follow();
  upload?.valueChanges.subscribe(follow);
}
