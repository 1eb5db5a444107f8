import { Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { wholeNumber } from '../field-rule';
import type { FieldSpec } from '../view-config';
import { isDataRecord } from '@framework/values/value-kinds';
import { mayPropose } from '../proposals';

/** Refuses a text where an entry of the list is expected. */
export const autocompletNotListed: ValidatorFn = ({ value }) =>
  typeof value === 'object' || !value ? null : { autocompletNotListed: true };

/** Requires a value. Spaces alone and an empty choice don't count as one. */
export const filledIn: ValidatorFn = (control) => {
  const { value } = control;
  const isBlank = typeof value === 'string' && !value.trim();
  // For example a `DomainValue` with neither a code nor a text.
  const isNoChoice = isDataRecord(value) && !Object.values(value).some(Boolean);
  return isBlank || isNoChoice ? { required: true } : Validators.required(control);
};

/** Includes Angular's own rule, since form fields look for it to show their asterisk. */
export const REQUIRED: ValidatorFn[] = [Validators.required, filledIn];

/** A field's validators. If several fail, the message of the first one shows. */
export function fieldValidators(rule: FieldSpec): ValidatorFn[] {
  const [least, most] = [wholeNumber(rule.minLength), wholeNumber(rule.maxLength)];
  const formats = [
    rule.autocompletNotListed ? autocompletNotListed : [],
    rule.email ? Validators.email : [],
    least > 0 ? Validators.minLength(least) : [],
    most > 0 ? Validators.maxLength(most) : [],
    rule.pattern ? matching(rule.pattern) : [],
  ].flat();
  return [...(rule.required ? REQUIRED : []), ...formats.map(unlessStored)];
}

/**
 * Accepts the value that a stored record was loaded with, even in a wrong format: otherwise nobody
 * could save a change to another field of that record.
 */
export function unlessStored(rule: ValidatorFn): ValidatorFn {
  const stored = new WeakMap<AbstractControl, unknown>();
  return (control) => {
    if (control.pristine && !mayPropose(control)) stored.set(control, control.value);
    return stored.has(control) && stored.get(control) === control.value ? null : rule(control);
  };
}

/** Ignores an invalid expression: an organisation's typo must not break the whole screen. */
function matching(pattern: string): ValidatorFn[] {
  try {
    return [Validators.pattern(pattern)];
  } catch (error) {
    // Not an error, which users would be told about.
    console.warn(`The pattern ${pattern} cannot be read`, error);
    return [];
  }
}
