import type { FormGroup } from '@angular/forms';
import dayjs from 'dayjs';
import { FormSpec } from './form-spec';
import { FormValueHelper } from './form-value-helper';
import { switchControl } from './switched-fields';
import { ObjectUtils } from '@framework/values/object-utils';

const input = { visible: true, editable: true, type: 2 };
const FIELDS = { nome: input, zona: input, rua: input, ativo: { type: '1' }, rows: { type: 1 } };
const helper = new FormValueHelper();

function filled(record: object) {
  const form = new FormSpec({ view: FIELDS }).getFormGroup(record);
  form.setValue(helper.setValues(record, form.controls, FIELDS));
  return form;
}

describe('FormValueHelper', () => {
  it('fills empty values with "", and what is no input with true', () => {
    const record = { nome: null, rua: 0, ativo: false };
    expect(filled(record).getRawValue()).toMatchObject({ nome: '', rua: '', ativo: true });
    expect(record).toMatchObject({ nome: '', rua: '', ativo: false });
  });

  it('fills sub-forms and rows, each with its own id', () => {
    const form = filled({
      rows: [{ nome: 'A', id: 7 }, { other: 1 }],
      morada: { rua: 'R', _id: 3 },
    });
    expect(form.getRawValue()).toMatchObject({
      rows: [
        { nome: 'A', id: 7 },
        { nome: '', id: '' },
      ],
      morada: { rua: 'R', _id: 3 },
    });
  });

  it("gives the enabled values, and keeps a sub-object's other fields", () => {
    const record = { morada: { rua: 'R', andar: 2 } };
    const form = filled(record);
    form.get('morada.rua')?.setValue('S');
    Object.assign(record, helper.getValues(form, record));
    expect({ ...record.morada }).toEqual({ rua: 'S', andar: 2 });
    expect(record).toHaveProperty('ativo', '');

    form.disable();
    expect(helper.getValues(form, record)).toEqual({});
  });

  it('gives what a hidden or locked field holds, but nothing once its form switches it off', () => {
    const fields = { a: { visible: true }, b: { editable: true }, c: input, rows: { type: 1 } };
    const spec = new FormSpec({ view: fields });
    const values = { a: 1, b: 2, c: 3 };
    const form = spec.getFormGroup({ rows: [{ ...values }] });
    form.patchValue({ rows: [values] });
    const { controls } = form.get('rows.0') as FormGroup;
    for (const key of ['a', 'c']) switchControl(controls[key], false);
    expect(helper.getValues(form, {})).toEqual({ rows: [{ b: 2 }] });
    for (const key of ['a', 'c']) switchControl(controls[key], true);
    expect(helper.getValues(form, {})).toEqual({ rows: [values] });
    expect(controls['a'].disabled).toBe(true);
  });

  it.each([[''], [null], ['typed'], [[]], [{}], [{ other: 'Y' }]])(
    'lets %o replace a former choice',
    (value) => {
      const record = { zona: { code: 'Z' } };
      const form = filled(record);
      form.get('zona')?.setValue(value);
      expect(helper.getValues(form, record)['zona']).toBe(value);
    },
  );
});

describe('ObjectUtils.deepEquals', () => {
  const file = new File([], 'a');

  it.each<[unknown, unknown, boolean]>([
    ['a', 'b', false],
    [null, '', true],
    [0, '', false],
    ['', [], true],
    [[], null, true],
    [{}, '', true],
    [{}, 5, false],
    [{ a: 1 }, '', false],
    [{ a: 1 }, {}, false],
    [{ a: 1, b: 2 }, { a: 1 }, true],
    [{}, { a: 1 }, false],
    [[1, 2], [1], false],
    [[{ a: 1 }], [{ a: 1 }], true],
    [[file], [file], true],
    [[file], [new File([], 'a')], false],
    [dayjs('2024-03-05T08:00'), dayjs('2024-03-05T20:00'), true],
    ['2024-03-05', dayjs('2024-03-05T20:00'), true],
    [new Date(2024, 2, 5), new Date(2024, 2, 6), false],
    [new Date(), null, false],
  ])('a field loaded as %j and now %j: %o', (loaded, now, equal) => {
    expect(ObjectUtils.deepEquals({ field: loaded }, { field: now })).toBe(equal);
  });
});
