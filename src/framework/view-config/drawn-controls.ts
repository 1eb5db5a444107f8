import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/** Its key may name a field that the form doesn't have. */
export function countOnceDrawn(control: AbstractControl): void {
  learn(control, { isUndrawn: true });
}

/** For whatever draws a field, also while its list is awaited or lost. */
export function drawn<C extends AbstractControl | null | undefined>(control: C): C {
  if (control) learn(control, { isUndrawn: false });
  return control;
}

export const isDrawn = (control: AbstractControl): boolean => !factsOf(control).isUndrawn;
