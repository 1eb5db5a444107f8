import { Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { wholeNumber } from '../field-rule';
import type { FieldSpec } from '../view-config';
import { isDataRecord } from '@framework/values/value-kinds';
import { mayPropose } from '../proposals';

/** Refuses a text where an entry of the list is expected. */
export const autocompletNotListed: ValidatorFn = ({ value }) =>
  typeof value === 'object' || !value ? null : { autocompletNotListed: true };

/** No text of blanks alone, and no empty choice. */
export const filledIn: ValidatorFn = (control) => {
  const { value } = control;
  const isBlank = typeof value === 'string' && !value.trim();
  // Such as a domain's value without a code.
  const isNoChoice = isDataRecord(value) && !Object.values(value).some(Boolean);
  return isBlank || isNoChoice ? { required: true } : Validators.required(control);
};

/** Angular's own rule stays in the list: form fields look for it to draw their asterisk. */
export const REQUIRED: ValidatorFn[] = [Validators.required, filledIn];

/** In the order in which their messages take precedence. */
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

/** What a stored record came with breaks no format, or nobody could correct anything else in it. */
export function unlessStored(rule: ValidatorFn): ValidatorFn {
  const stored = new WeakMap<AbstractControl, unknown>();
  return (control) => {
    if (control.pristine && !mayPropose(control)) stored.set(control, control.value);
    return stored.has(control) && stored.get(control) === control.value ? null : rule(control);
  };
}

/** An organisation's mistyped expression costs the rule, not the whole screen. */
function matching(pattern: string): ValidatorFn[] {
  try {
    return [Validators.pattern(pattern)];
  } catch (error) {
    console.error(`The pattern ${pattern} cannot be read`, error);
    return [];
  }
}
