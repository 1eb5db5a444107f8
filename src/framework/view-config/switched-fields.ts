import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';

/** Those of fields that the organisation has hidden or locked. What they hold goes out all the same. */
const locked = new WeakSet<AbstractControl>();
/** Those that a rule of their own form has switched off. They send nothing. */
const switchedOff = new WeakSet<AbstractControl>();

/** For good: no rule of the form switches it on again. */
export function lockControl(control: AbstractControl): void {
  locked.add(control);
  control.disable({ emitEvent: false });
}

export const isLocked = (control: AbstractControl): boolean => locked.has(control);

/** For a form's own rules: whether its other values call for the field. */
export function switchControl(
  control: AbstractControl | null | undefined,
  on: boolean,
  options?: { emitEvent: boolean },
): void {
  if (!control) return;
  if (on) switchedOff.delete(control);
  else switchedOff.add(control);
  if (locked.has(control) || control.enabled === on) return;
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
  return locked.has(control) && !switchedOff.has(control);
}
