import type { AbstractControl, FormGroup } from '@angular/forms';

/** Whether every enabled field is valid, but for those that the user is not shown. It writes nothing. */
export const isValidExcept = (form: FormGroup, hidden: readonly string[]): boolean =>
  Object.entries(form.controls).every(([key, control]) => !control.invalid || hidden.includes(key));

/** Gives the function that switches a field on or off. One that the view has locked stays off. */
export function switchOf(control: AbstractControl | null): (on: boolean) => void {
  if (!control?.enabled) return () => {};
  return (on) => on === control.enabled || (on ? control.enable() : control.disable());
}
