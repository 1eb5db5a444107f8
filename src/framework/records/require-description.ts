import { Validators, type FormGroup } from '@angular/forms';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { itemsOf } from '@framework/fields/field-values';
import { copyValues } from '@framework/screens/bases/record-form';
import { switchControl } from '@framework/view-config/switched-fields';

/**
 * `fileDesc` can, and must, be filled in exactly while `upload` holds a file. Call it once the form
 * has its values, and once for each `row` that has documents of its own.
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
      // The documents that a pending change has arrive late, and are no change of the user's.
      screen.initialFormValues = row
        ? (copyValues(form) as object)
        : { ...form.value, ...(upload?.enabled && { upload: files }) };
    } else if (files.length && upload.dirty) {
      // The user now looks for the save button: show what still keeps it away.
      (row ?? form).markAllAsTouched();
    }
  };
  follow();
  upload?.valueChanges.subscribe(follow);
}
