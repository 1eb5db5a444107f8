import { FormArray, FormControl, Validators } from '@angular/forms';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { FormSpec } from './form-spec';
import { setStoredRecord, startAnew } from './proposals';
import type { FieldSpec } from './view-config';

const INPUT = { visible: true, editable: true };
const controlOf = (rule: FieldSpec) =>
  new FormSpec({ view: { a: { ...INPUT, ...rule } } }).getFormGroup({}).controls['a'];

describe('FormSpec', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['getLabel', false, ''],
    ['getHelpText', 'Ajuda', ''],
    ['isVisible', true, false],
    ['isDisable', false, true],
    ['getMaxLength', 15, 0],
    ['getMinLength', 0, 0],
    ['getType', 0, 1],
  ] as const)('%s gives %o, and %o for a missing key', (question, present, missing) => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const a = { label: '', helpText: 'Ajuda', visible: true, maxLength: '15', minLength: '' };
    const spec = new FormSpec({ edit: { a } });
    spec.mode = 'edit';
    expect([spec[question]('a'), spec[question]('b')]).toEqual([present, missing]);
    expect(log.mock.calls).toEqual([['Asking for field b in mode edit but it does not exist!']]);
  });

  it.each([{ visible: false }, { editable: false }, { disable: true }])('disables %o', (rule) => {
    expect([controlOf({}).disabled, controlOf(rule).disabled]).toEqual([false, true]);
  });

  it.each<[FieldSpec, unknown, string[]]>([
    [{ required: true }, {}, ['required']],
    [{ required: true }, new DomainValue(), ['required']],
    [{ required: true }, [], ['required']],
    [{ required: true }, ' ', ['required']],
    [{ required: true }, 0, []],
    [{ required: true }, new Date(), []],
    [{ required: true }, new File([], 'a'), []],
    [{ autocompletNotListed: true }, { id: 1 }, []],
    [
      { autocompletNotListed: true, email: true, minLength: '3' },
      'ab',
      ['autocompletNotListed', 'email', 'minlength'],
    ],
    [{ maxLength: 2, pattern: '[0-9]+' }, '12a', ['maxlength', 'pattern']],
    [{ minLength: 3, email: true, pattern: '[0-9]+' }, '', []],
    [{ pattern: '[0-9' }, 'a', []],
  ])('with %j, the value %j has the errors %o', (rule, value, errors) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const report = vi.spyOn(console, 'error');
    const control = controlOf(rule);
    control.setValue(value);
    expect(Object.keys(control.errors ?? {})).toEqual(errors);
    expect(report).not.toHaveBeenCalled();
  });

  it('a stored value breaks no format until it is changed', () => {
    const form = new FormSpec({ view: { a: { ...INPUT, email: true } } }).getFormGroup({});
    setStoredRecord(form, () => true);
    const { a } = form.controls;
    a.setValue('não tem');
    a.markAsDirty();
    const isValidAs = (value: string) => (a.setValue(value), a.valid);
    expect(['não', 'não tem', 'a@b.pt'].map(isValidAs)).toEqual([false, true, true]);
    // A value that the form itself sets was never stored, so its format counts.
    startAnew(a, 'não');
    expect(a.valid).toBe(false);
  });

  it('nests as the record does, with rows of their own', () => {
    const nome = { ...INPUT, required: true };
    const view = {
      id: {},
      rows: { type: '1' },
      chips: { type: 2 },
      files: { type: 1 },
      nome,
      rua: {},
      dia: {},
      zona: { type: 4 },
    };
    const form = new FormSpec({ view }).getFormGroup({
      chips: [{ nome: 'A' }],
      files: [new File([], 'a')],
      rows: [{ id: 7, other: 1, nome: 'A' }, { nome: 'B' }],
      id: 5,
      morada: { andar: 2, id: 6, rua: 'R' },
      zona: { nome: 'Norte', code: 'N' },
      empresa: { code: 1, rua: 'S', zona: 'Sul' },
      dia: new Date(),
    });
    const row = { nome: '', id: true };
    expect(form.getRawValue()).toEqual({
      id: '',
      chips: '',
      files: '',
      zona: '',
      dia: '',
      rows: [row, row],
      morada: { id: true, rua: '' },
    });
    expect(form.get('rows')).toBeInstanceOf(FormArray);
    expect(form.get('chips')).toBeInstanceOf(FormControl);
    expect(form.get('morada.rua')?.disabled).toBe(true);

    form.get('rows.0.nome')?.setValue('A');
    expect(form.get('rows.1.nome')?.errors).toEqual({ required: true });
    expect(form.get('rows.1.nome')?.hasValidator(Validators.required)).toBe(true);
  });
});
