import { Validators, type ValidatorFn } from '@angular/forms';
import { wholeNumber } from '../field-rule';
import type { FieldSpec } from '../view-config';
import { isEmptyRecord } from '@framework/values/value-kinds';

/** Refuses a text where an entry of the list is expected. */
export const autocompletNotListed: ValidatorFn = ({ value }) =>
  typeof value === 'object' || !value ? null : { autocompletNotListed: true };

/** No text of blanks alone, and no empty choice. */
export const filledIn: ValidatorFn = (control) => {
  const { value } = control;
  const isBlank = typeof value === 'string' && !value.trim();
  return isBlank || isEmptyRecord(value) ? { required: true } : Validators.required(control);
};

/** Angular's own rule stays in the list: form fields look for it to draw their asterisk. */
export const REQUIRED: ValidatorFn[] = [Validators.required, filledIn];

/** In the order in which their messages take precedence. */
export function fieldValidators(rule: FieldSpec): ValidatorFn[] {
  const [least, most] = [wholeNumber(rule.minLength), wholeNumber(rule.maxLength)];
  return [
    rule.autocompletNotListed ? autocompletNotListed : [],
    rule.required ? REQUIRED : [],
    rule.email ? Validators.email : [],
    least > 0 ? Validators.minLength(least) : [],
    most > 0 ? Validators.maxLength(most) : [],
    rule.pattern ? matching(rule.pattern) : [],
  ].flat();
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
