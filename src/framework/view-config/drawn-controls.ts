import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/**
 * Until a field is rendered for the control, it can't prevent the form from being saved: its key
 * may come from the organisation's rules, and the form may have no field for it.
 */
export function countOnceDrawn(control: AbstractControl): void {
  learn(control, { hasNoField: true });
}

/**
 * Marks the control as having a field. Every component that renders one must call this, even while
 * the field's list is loading or could not be read.
 */
export function drawn<C extends AbstractControl | null | undefined>(control: C): C {
  if (control) learn(control, { hasNoField: false });
  return control;
}

export const isDrawn = (control: AbstractControl): boolean => !factsOf(control).hasNoField;
