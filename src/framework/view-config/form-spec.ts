import {
  UntypedFormArray,
  UntypedFormControl,
  UntypedFormGroup,
  Validators,
  FormArray,
  FormGroup,
  type AbstractControl,
} from '@angular/forms';
import { fieldValidators } from './validation/field-validators';
import { isDataRecord, isIdKey } from '@framework/values/value-kinds';
import { factsOf, learn } from './control-facts';
import { countOnceDrawn } from './drawn-controls';
import { isNoInput } from './field-rule';
import { lockControl } from './switched-fields';
import type { FieldMap } from './view-config';
import { ViewRules } from './view-rules';

/** Gives a view's field rules, and builds the form for its fields. */
export class FormSpec extends ViewRules {
  /** An empty form for the current mode, nested as `content` is. */
  getFormGroup(content: object | null | undefined): UntypedFormGroup {
    const group = this.buildGroup(this.#fields);
    this.updateFormGroup(content ?? {}, group);
    return group;
  }

  buildGroup(fields: FieldMap): UntypedFormGroup {
    const controls = Object.entries(fields).map(([key, rule]) => {
      const control = new UntypedFormControl('', fieldValidators(rule));
      // No screen has an input for a heading or a button, so "required" must not prevent a save.
      if (rule.addsRequired || isNoInput(rule)) countOnceDrawn(control);
      if (rule.disable || !rule.visible || !rule.editable) {
        if (isNoInput(rule)) control.disable();
        else lockControl(control);
      }
      return [key, control];
    });
    return new UntypedFormGroup(Object.fromEntries(controls));
  }

  /**
   * Moves controls into sub-forms, wherever `content` has their values in a sub-object or in rows.
   */
  updateFormGroup(content: object, group: UntypedFormGroup): void {
    for (const [key, value] of Object.entries(content)) {
      if (Array.isArray(value) && isSubForm(key, value[0], this.#fields)) {
        group.removeControl(key);
        const row = this.createFormGroup(value[0], group, true);
        group.addControl(key, this.getArrayFromGroup(row, value.length));
      } else if (isSubForm(key, value, this.#fields, content)) {
        group.removeControl(key);
        group.addControl(key, this.createFormGroup(value, group, true));
      }
    }
  }

  /** A sub-form with copies of the parent's controls for the keys of `content`. */
  createFormGroup(content: object, parent: UntypedFormGroup, move = false): UntypedFormGroup {
    const group = new UntypedFormGroup({});
    for (const key of Object.keys(content)) {
      if (isIdKey(key)) {
        group.addControl(key, new UntypedFormControl(true));
      } else if (Object.hasOwn(this.#fields, key) && parent.controls[key]) {
        group.addControl(key, this.copyFormControl(parent.controls[key]));
        if (move) parent.removeControl(key);
      }
    }
    return group;
  }

  copyFormControl<T extends AbstractControl>(control: T): T;
  copyFormControl(control: AbstractControl): AbstractControl {
    if (control instanceof FormArray) {
      return new UntypedFormArray(control.controls.map((row) => this.copyFormControl(row)));
    }
    if (control instanceof FormGroup) {
      const copies = Object.entries(control.controls).map(([key, child]) => [
        key,
        this.copyFormControl(child),
      ]);
      return new UntypedFormGroup(Object.fromEntries(copies));
    }
    const { value, disabled, validator } = control;
    const copy = new UntypedFormControl({ value, disabled }, validator);
    const { isLocked, hasNoField } = factsOf(control);
    learn(copy, { isLocked, hasNoField });
    // `validator` combines all rules in one function. Form fields look for `Validators.required`
    // itself, to show their asterisk.
    if (control.hasValidator(Validators.required)) copy.addValidators(Validators.required);
    return copy;
  }

  getArrayFromGroup(group: UntypedFormGroup, count = 1): UntypedFormArray {
    return new UntypedFormArray(Array.from({ length: count }, () => this.copyFormControl(group)));
  }

  get #fields(): FieldMap {
    return this.controls[this.mode] ?? {};
  }
}

/**
 * Whether `value` gets a sub-form instead of a single control. Never if `key` itself is an input.
 * Otherwise, one of these must apply:
 * - The first key of `value` is a field.
 * - Some later keys are fields, and `parent` has none of them. If it had one, the sub-form would
 *   take that field's control out of the parent's form.
 */
export function isSubForm(
  key: string,
  value: unknown,
  fields: FieldMap,
  parent: object = {},
): value is object {
  const isField = (it: string) => Object.hasOwn(fields, it);
  if (!isDataRecord(value) || (isField(key) && !isNoInput(fields[key]))) return false;
  const [first, ...others] = Object.keys(value);
  // The `id` is ignored, since the parent keeps its own.
  const held = others.filter((it) => isField(it) && !isIdKey(it));
  return isField(first) || (held.length > 0 && !held.some((it) => Object.hasOwn(parent, it)));
}
