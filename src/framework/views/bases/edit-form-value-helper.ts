import type { FormGroup } from '@angular/forms';
import { startsWithField } from '../config/form-spec';
import type { FieldMap } from '../config/view-config';
import { isDataRecord, isIdKey } from '../values/value-kinds';
import { fieldOf } from './field-of';

type Values = Record<string, unknown>;

/** Turns a record into the values of an `EditFormBase` form. */
export class EditFormValueHelper {
  setValues(record: object, controls: object, fields: FieldMap): Values {
    const nestedKeys = new Set<string>();
    const isField = (key: string) => Object.hasOwn(fields, key);
    const keysOf = (value: unknown) => (isDataRecord(value) ? Object.keys(value) : []);
    const single = (source: unknown, key: string) =>
      fieldOf(source, key) || (fields[key]?.type === 1 ? true : '');

    const row = (source: unknown) => {
      const values: Values = {};
      for (const key of keysOf(source)) {
        nestedKeys.add(key);
        if (isIdKey(key)) values[key] = fieldOf(source, key) ?? '';
        else if (isField(key)) values[key] = single(source, key);
      }
      return values;
    };

    const valueOf = (key: string) => {
      const value = fieldOf(record, key);
      // What has no field of the form (a file, a date, a text, a chosen entry) would end as {}.
      if (Array.isArray(value)) return value.map((it) => (keysOf(it).some(isField) ? row(it) : it));
      return startsWithField(value, fields) ? row(value) : single(record, key);
    };

    const values = Object.keys({ ...fields, ...controls }).map(
      (key) => [key, valueOf(key)] as const,
    );
    return Object.fromEntries(
      values.filter(([key]) => key === 'id' || key in controls || !nestedKeys.has(key)),
    );
  }

  getValues(form: FormGroup): Values {
    return form.value;
  }
}
