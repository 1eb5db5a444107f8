import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/**
 * Call this for a control that may have no field in the form. For example, an organisation may
 * require a key that the form doesn't render. Until its field is rendered, the control can't
 * prevent a save.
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
