import type { AbstractControl } from '@angular/forms';
import { factsOf, learn } from './control-facts';

/**
 * Sets how to find out whether the form's record is stored. The form bases call this for each of
 * their forms.
 */
export function setStoredRecord(form: AbstractControl, isStored: () => boolean): void {
  learn(form, { isStored });
}

/**
 * Whether the control belongs to a form for a stored record, where an empty value is meant to be
 * empty.
 */
export function isOfStoredRecord(control: AbstractControl): boolean {
  const { isStored } = factsOf(control);
  if (isStored) return isStored();
  return !!control.parent && isOfStoredRecord(control.parent);
}

/**
 * Whether the form may fill the control by itself, for instance with a server's reply: not if the
 * user has changed it, nor if it has a stored record's value.
 */
export function mayPropose(control: AbstractControl): boolean {
  return control.pristine && (factsOf(control).wasReset || !isOfStoredRecord(control));
}

/**
 * Fills the control if `mayPropose` allows it. Use this for each value that the user hasn't chosen:
 * a server's reply, a default or the only option.
 */
export function propose(control: AbstractControl, value: unknown): void {
  if (mayPropose(control)) control.setValue(value);
}

/**
 * Resets the control, because a value that it depends on has changed. `propose` may then fill it.
 */
export function startAnew(control: AbstractControl, value: unknown = ''): void {
  learn(control, { wasReset: true });
  control.reset(value);
}

/**
 * Restores the control's original value, because the value that it depends on is the original one
 * again. In a stored record it then counts as stored.
 */
export function comeBack(control: AbstractControl, value: unknown): void {
  learn(control, { wasReset: false });
  control.reset(value);
}
