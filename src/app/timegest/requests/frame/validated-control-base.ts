import { Directive, inject } from '@angular/core';
import {
  FormControl,
  NG_ASYNC_VALIDATORS,
  NG_VALIDATORS,
  type AsyncValidator,
  type AsyncValidatorFn,
  type ControlValueAccessor,
  type ValidationErrors,
  type Validator,
  type ValidatorFn,
} from '@angular/forms';
import { forkJoin, map, of, take, from, type Observable } from 'rxjs';
import { fieldOf } from '@framework/values/field-of';

type Rule = Validator | ValidatorFn | AsyncValidator | AsyncValidatorFn;

@Directive()
export abstract class ValidatedControlBase<T> implements ControlValueAccessor {
  readonly #validators = inject(NG_VALIDATORS, { self: true, optional: true }) ?? [];
  readonly #asyncValidators = inject(NG_ASYNC_VALIDATORS, { self: true, optional: true }) ?? [];
  readonly #onChange: ((value: T | '') => void)[] = [];
  readonly #onTouched: (() => void)[] = [];
  #value: T | '' = '';

  /** The inner select's own control. */
  protected readonly model = new FormControl<T | ''>('');

  get value(): T | '' {
    return this.#value;
  }

  set value(value: T | '') {
    if (value === this.#value) return;
    this.writeValue(value);
    for (const tell of this.#onChange) tell(value);
  }

  writeValue(value: T | '' | null): void {
    this.#value = value ?? '';
    this.model.setValue(this.#value);
  }

  registerOnChange(callback: (value: T | '') => void): void {
    this.#onChange.push(callback);
  }

  registerOnTouched(callback: () => void): void {
    this.#onTouched.push(callback);
  }

  setDisabledState(disabled: boolean): void {
    if (disabled) this.model.disable();
    else this.model.enable();
  }

  touch(): void {
    for (const tell of this.#onTouched) tell();
  }

  // Public API: organisations' own screens use these.

  get invalid(): Observable<boolean> {
    return this.validate().pipe(map((errors) => !!errors));
  }

  get failures(): Observable<string[]> {
    return this.validate().pipe(map((errors) => Object.entries(errors ?? {}).map(failureText)));
  }

  validate(): Observable<ValidationErrors | null> {
    const run = (rule: Rule) =>
      typeof rule === 'function' ? rule(this.model) : rule.validate(this.model);
    const results = [
      of(null),
      ...(this.#validators as Rule[]).map((rule) => of(run(rule))),
      ...(this.#asyncValidators as Rule[]).map((rule) =>
        from(run(rule) as Promise<unknown>).pipe(take(1)),
      ),
    ];
    return forkJoin(results).pipe(
      map((all): ValidationErrors => Object.assign({}, ...all)),
      map((errors) => (Object.keys(errors).length ? errors : null)),
    );
  }
}

function failureText([key, error]: [string, unknown]): string {
  const length = fieldOf(error, 'requiredLength');
  switch (key) {
    case 'required':
      return 'Please enter a value';
    case 'pattern':
      return 'Value does not match required pattern';
    case 'minlength':
      return `Value must be ${length} characters`;
    case 'maxlength':
      return `Value must be a maximum of ${length} characters`;
    default:
      return typeof error === 'string' ? error : `Validation failed: ${key}`;
  }
}
