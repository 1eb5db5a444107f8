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

/** Answers a screen's questions about its fields, and builds its form. */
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
      if (rule.addsRequired) countOnceDrawn(control);
      if (rule.disable || !rule.visible || !rule.editable) {
        if (isNoInput(rule)) control.disable();
        else lockControl(control);
      }
      return [key, control];
    });
    return new UntypedFormGroup(Object.fromEntries(controls));
  }

  /** Moves the controls of fields that `content` keeps in a sub-object or in rows into sub-forms. */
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
    const { isLocked, isUndrawn } = factsOf(control);
    learn(copy, { isLocked, isUndrawn });
    // `validator` is all rules in one function, in which a form field can't find this one.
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
 * A record that holds fields is a sub-form, and not one control's value, unless `key` is an input itself.
 * One that has a field in common with its `parent` is a sub-form only if a field comes first in it: else it
 * would take that field out of the parent's form.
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
  // An `id` stands in both, and is taken from neither.
  const held = others.filter((it) => isField(it) && !isIdKey(it));
  return isField(first) || (held.length > 0 && !held.some((it) => Object.hasOwn(parent, it)));
}
