import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/**
 * Disables the control for good: the form's own rules can't enable it, unless `unlockControl` has
 * been called.
 */
export function lockControl(control: AbstractControl): void {
  learn(control, { isLocked: true });
  control.disable({ emitEvent: false });
}

/**
 * Lets the form's own rules enable the control even if the organisation has locked it. For a field
 * that a server's reply enables.
 */
export function unlockControl(control: AbstractControl): void {
  learn(control, { isLocked: false });
}

export const isLocked = (control: AbstractControl): boolean => !!factsOf(control).isLocked;

/**
 * For a form's own rules: switches the control on or off, as the form's other values require. While
 * it's off, a save sends its stored value, or none if it's in a `FormArray`. With `leaves: 'empty'`
 * it sends "".
 */
export function switchControl(
  control: AbstractControl | null | undefined,
  on: boolean,
  { leaves = 'stored', ...options }: { emitEvent?: boolean; leaves?: 'stored' | 'empty' } = {},
): void {
  if (!control) return;
  // `startAnewWith` keeps a locked field's value up to date, so a save sends that value, not "".
  if (leaves === 'empty' && isLocked(control)) return;
  learn(control, { isOff: !on && leaves });
  if (isLocked(control) || control.enabled === on) return;
  if (on) control.enable(options);
  else control.disable(options);
}

/**
 * The form's values for its record. A control that the form's own rules have switched off is left
 * out, or is "": see `switchControl`.
 */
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
