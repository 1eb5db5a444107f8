import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { isSubForm } from '@framework/view-config/form-spec';
import { FormValueHelper } from '@framework/view-config/form-value-helper';
import { isLocked } from '@framework/view-config/switched-fields';
import type { FieldMap } from '@framework/view-config/view-config';
import { isDataRecord, isIdKey } from '@framework/values/value-kinds';
import { fieldOf } from '@framework/values/field-of';

type Values = Record<string, unknown>;

/** Turns a record into the values of an `EditFormBase` form, and back. */
export class EditFormValueHelper {
  setValues(record: object, controls: Record<string, AbstractControl>, fields: FieldMap): Values {
    const nestedKeys = new Set<string>();
    const isField = (key: string) => Object.hasOwn(fields, key);
    const keysOf = (value: unknown) => (isDataRecord(value) ? Object.keys(value) : []);
    const single = (source: unknown, key: string, control?: AbstractControl | null) => {
      const value = fieldOf(source, key);
      // A stored 0 must not become "" below: in a locked field nobody could correct that.
      if (control && isLocked(control) && value !== undefined) return value;
      return value || (fields[key]?.type === 1 ? true : '');
    };

    // All rows have the first row's controls. So a row without an `id` may still have a control for
    // it, which gets "" here: otherwise it would keep the `true` that `FormSpec` creates it with.
    const row = (source: unknown, group?: AbstractControl) => {
      const values: Values = {};
      for (const key of keysOf(group instanceof FormGroup ? group.controls : source)) {
        nestedKeys.add(key);
        if (isIdKey(key)) values[key] = fieldOf(source, key) ?? '';
        else if (isField(key)) values[key] = single(source, key, group?.get([key]));
      }
      return values;
    };

    const valueOf = (key: string) => {
      const [value, control] = [fieldOf(record, key), controls[key]];
      if (Array.isArray(value)) {
        const rows = control instanceof FormArray ? control.controls : [];
        // Items without a field of the form, such as files, stay as they are: `row` would turn them
        // into {}.
        return value.map((it, at) =>
          rows[at] || keysOf(it).some(isField) ? row(it, rows[at]) : it,
        );
      }
      if (isSubForm(key, value, fields, record)) return row(value, control);
      // A control that the screen has added keeps its own value where the record has none.
      return value === undefined && !isField(key)
        ? control.getRawValue()
        : single(record, key, control);
    };

    const values = Object.keys({ ...fields, ...controls }).map(
      (key) => [key, valueOf(key)] as const,
    );
    return Object.fromEntries(
      values.filter(([key]) => key === 'id' || key in controls || !nestedKeys.has(key)),
    );
  }

  getValues(form: FormGroup, record: object = {}): Values {
    return new FormValueHelper().getValues(form, record);
  }
}
