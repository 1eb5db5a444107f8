import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';

/** The error of a control whose typed text has yet to become one of the offered items. */
export const UNSETTLED = 'unsettled';

export function isUnsettled(control: AbstractControl): boolean {
  if (control.hasError(UNSETTLED)) return true;
  return (
    (control instanceof FormGroup || control instanceof FormArray) &&
    Object.values(control.controls as Record<string, AbstractControl>).some(isUnsettled)
  );
}
