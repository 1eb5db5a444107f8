import { Validators } from '@angular/forms';
import type { EditFormBase } from '../../views/bases/edit-form-base';
import { itemsOf } from '../field-values';

/**
 * `fileDesc` can, and must, be filled in exactly while `upload` holds a file. Call it once the form
 * has its values.
 */
export function requireDescription(screen: Pick<EditFormBase, 'form' | 'initialFormValues'>): void {
  const form = screen.form();
  const { upload, fileDesc } = form.controls;
  // One that the view switches off stays off.
  const description = fileDesc?.enabled ? fileDesc : undefined;
  description?.addValidators(Validators.required);

  const follow = () => {
    const files = itemsOf(upload?.value);
    if (files.length) description?.enable({ emitEvent: false });
    else description?.disable({ emitEvent: false });
    // The documents that a pending change already has arrive late, and are no change of the user's.
    if (form.pristine)
      screen.initialFormValues = {
        ...form.value,
        ...(upload?.enabled && { upload: Array.isArray(upload.value) ? files : upload.value }),
      };
  };
  follow();
  upload?.valueChanges.subscribe(follow);
}
