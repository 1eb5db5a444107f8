import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/** Switches the control off: no rule of the form switches it on again, but only `unlockControl`. */
export function lockControl(control: AbstractControl): void {
  learn(control, { isLocked: true });
  control.disable({ emitEvent: false });
}

/** For the one field that the server's answer opens, whatever the organisation has locked. */
export function unlockControl(control: AbstractControl): void {
  learn(control, { isLocked: false });
}

export const isLocked = (control: AbstractControl): boolean => !!factsOf(control).isLocked;

/**
 * For a form's own rules: whether its other values call for the field. While it is off, its stored value
 * goes out, and in a row none. One that `leaves: 'empty'` goes out empty.
 */
export function switchControl(
  control: AbstractControl | null | undefined,
  on: boolean,
  { leaves = 'stored', ...options }: { emitEvent?: boolean; leaves?: 'stored' | 'empty' } = {},
): void {
  if (!control) return;
  // A locked field follows the answers above it, and goes out with that value in place of none.
  if (leaves === 'empty' && isLocked(control)) return;
  learn(control, { isOff: !on && leaves });
  if (isLocked(control) || control.enabled === on) return;
  if (on) control.enable(options);
  else control.disable(options);
}

/** The values that the form gives its record. What its own rules have switched off gives none, or "". */
export function heldValues(form: FormGroup): Record<string, unknown> {
  const children = Object.entries(form.controls).filter(([, child]) => goesOut(child));
  return Object.fromEntries(children.map(([key, child]) => [key, heldValue(child)]));
}

function heldValue(control: AbstractControl): unknown {
  if (factsOf(control).isOff === 'empty') return '';
  if (control instanceof FormArray) return control.controls.filter(goesOut).map(heldValue);
  return control instanceof FormGroup ? heldValues(control) : control.value;
}

export function goesOut(control: AbstractControl): boolean {
  if (control.enabled) return true;
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  if (isParent) return Object.values<AbstractControl>(control.controls).some(goesOut);
  const { isOff } = factsOf(control);
  return isOff === 'empty' || (isLocked(control) && !isOff);
}
