import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/** The form bases call this for each form that they build. */
export function setStoredRecord(form: AbstractControl, isStored: () => boolean): void {
  learn(form, { isStored });
}

/** Whether the control belongs to a form on a stored record, where an empty value was left empty. */
export function isOfStoredRecord(control: AbstractControl): boolean {
  const { isStored } = factsOf(control);
  if (isStored) return isStored();
  return !!control.parent && isOfStoredRecord(control.parent);
}

/**
 * Whether an answer may fill the control. A dirty one holds what the user chose, typed or emptied,
 * and one of a stored record what was stored.
 */
export function mayPropose(control: AbstractControl): boolean {
  return control.pristine && (factsOf(control).isAnew || !isOfStoredRecord(control));
}

/** The one way for an answer, a default or an only choice into a control. */
export function propose(control: AbstractControl, value: unknown): void {
  if (mayPropose(control)) control.setValue(value);
}

/** What the control depends on has changed: its value goes, and an answer may propose the next. */
export function startAnew(control: AbstractControl, value: unknown = ''): void {
  learn(control, { isAnew: true });
  control.reset(value);
}

/** What the control depends on is as it was, and so is its value: in a stored record it counts again. */
export function comeBack(control: AbstractControl, value: unknown): void {
  learn(control, { isAnew: false });
  control.reset(value);
}
