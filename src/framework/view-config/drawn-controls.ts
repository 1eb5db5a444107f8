import type { AbstractControl } from '@angular/forms';

/** The controls of keys that only the organisation requires, until the form has drawn a field for them. */
const undrawn = new WeakSet<AbstractControl>();

/** Its key may name a field that the form doesn't have. */
export function countOnceDrawn(control: AbstractControl): void {
  undrawn.add(control);
}

/** For whatever draws a field, also while its list is awaited or lost. */
export function drawn<C extends AbstractControl | null | undefined>(control: C): C {
  if (control) undrawn.delete(control);
  return control;
}

export const isDrawn = (control: AbstractControl): boolean => !undrawn.has(control);
