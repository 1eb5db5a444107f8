import type { AbstractControl } from '@angular/forms';

const ownerOf = new WeakMap<AbstractControl, () => boolean>();

/** The form bases tell it of each form that they build. */
export function setStoredRecord(form: AbstractControl, isStored: () => boolean): void {
  ownerOf.set(form, isStored);
}

/**
 * Whether the control belongs to a form on a stored record. No field of such a form may choose
 * anything by itself: an empty value is one that somebody left empty.
 */
export function isOfStoredRecord(control: AbstractControl): boolean {
  const isStored = ownerOf.get(control);
  if (isStored) return isStored();
  return !!control.parent && isOfStoredRecord(control.parent);
}
