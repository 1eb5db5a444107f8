import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { isNoInput } from './field-rule';
import { isSubForm } from './form-spec';
import { heldValues } from './switched-fields';
import type { FieldMap } from './view-config';
import { isDataRecord, isIdKey } from '@framework/values/value-kinds';

type Values = Record<string, unknown>;
type Controls = Record<string, AbstractControl>;

/** Turns a record into the values of its form, and back. */
export class FormValueHelper {
  /** One value for each control, sub-forms included: what `form.setValue` takes. */
  setValues(record: object, controls: Controls, fields: FieldMap): Values {
    const values: Values = {};
    for (const [key, control] of Object.entries(controls)) {
      const value = (record as Values)[key];
      const isField = Object.hasOwn(fields, key);
      if (Array.isArray(value) && (isField || control instanceof FormArray)) {
        const rows = control instanceof FormArray ? control.controls : [];
        const holdsRows = !isField || isNoInput(fields[key]);
        values[key] = value.map((item, index) =>
          holdsRows && isDataRecord(item) ? this.#nested(item, fields, rows[index]) : item,
        );
      } else if (isSubForm(key, value, fields, record)) {
        values[key] = this.#nested(value as Values, fields, control);
      } else {
        values[key] = isField ? this.getObject(record, fields, key) : control.getRawValue() || '';
      }
    }
    return values;
  }

  /**
   * The value of `key` in the record. An empty value or 0 becomes "", in the record too. If `key`
   * is not an input, an empty value gives `true`.
   */
  getObject(record: object, fields: FieldMap, key: string): unknown {
    let value = (record as Values)[key];
    if (!value && value !== false) Reflect.set(record, key, (value = ''));
    return fields[key] && isNoInput(fields[key]) ? value || true : value;
  }

  /**
   * The form's values. The value of a sub-form is a copy of the record's object with the changes,
   * so it keeps its class and its other fields.
   */
  getValues(form: FormGroup, record: object): Values {
    const values = heldValues(form);
    for (const [key, value] of Object.entries(values)) {
      const former = (record as Values)[key];
      if (form.controls[key] instanceof FormGroup && isDataRecord(former)) {
        values[key] = Object.assign(Object.create(Object.getPrototypeOf(former)), former, value);
      }
    }
    return values;
  }

  /** The values of a sub-object or a row: one for each control of its sub-form, if it has one. */
  #nested(item: Values, fields: FieldMap, control?: AbstractControl): Values {
    const keys =
      control instanceof FormGroup
        ? Object.keys(control.controls)
        : Object.keys(item).filter((key) => isIdKey(key) || Object.hasOwn(fields, key));
    return Object.fromEntries(
      keys.map((key) => [
        key,
        isIdKey(key) ? (item[key] ?? '') : this.getObject(item, fields, key),
      ]),
    );
  }
}
