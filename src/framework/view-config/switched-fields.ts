import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/** For good: no rule of the form switches it on again. */
export function lockControl(control: AbstractControl): void {
  learn(control, { isLocked: true });
  control.disable({ emitEvent: false });
}

export const isLocked = (control: AbstractControl): boolean => !!factsOf(control).isLocked;

/** For a form's own rules: whether its other values call for the field. */
export function switchControl(
  control: AbstractControl | null | undefined,
  on: boolean,
  options?: { emitEvent: boolean },
): void {
  if (!control) return;
  learn(control, { isOff: !on });
  if (isLocked(control) || control.enabled === on) return;
  if (on) control.enable(options);
  else control.disable(options);
}

/** What the form sends: the values of its fields, but for those that its own rules have switched off. */
export function heldValues(form: FormGroup): Record<string, unknown> {
  const children = Object.entries(form.controls).filter(([, child]) => goesOut(child));
  return Object.fromEntries(children.map(([key, child]) => [key, heldValue(child)]));
}

function heldValue(control: AbstractControl): unknown {
  if (control instanceof FormArray) return control.controls.filter(goesOut).map(heldValue);
  return control instanceof FormGroup ? heldValues(control) : control.value;
}

function goesOut(control: AbstractControl): boolean {
  if (control.enabled) return true;
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  if (isParent) return Object.values<AbstractControl>(control.controls).some(goesOut);
  return isLocked(control) && !factsOf(control).isOff;
}
