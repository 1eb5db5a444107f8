import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/**
 * Lets the control hold its form back only once a field was drawn for it: its key may name a field
 * that the form doesn't have.
 */
export function countOnceDrawn(control: AbstractControl): void {
  learn(control, { isUndrawn: true });
}

/**
 * Tells that the control has a field. Whatever draws one calls this, also while the field's list is
 * awaited or lost.
 */
export function drawn<C extends AbstractControl | null | undefined>(control: C): C {
  if (control) learn(control, { isUndrawn: false });
  return control;
}

export const isDrawn = (control: AbstractControl): boolean => !factsOf(control).isUndrawn;
