import { afterRenderEffect, ChangeDetectorRef, effect, inject, untracked } from '@angular/core';
import type { AbstractControl, ValidatorFn } from '@angular/forms';
import {
  distinctUntilChanged,
  map,
  skip,
  startWith,
  Subscription,
  type Observable,
  type Unsubscribable,
} from 'rxjs';
import { filledIn } from '@framework/view-config/validation/field-validators';

/**
 * Runs `start` for each control that is bound, until the next one comes or the component goes.
 * It runs after drawing, so it may write into the control.
 */
export function whileBound<C>(control: () => C, start: (control: C) => Unsubscribable): void {
  afterRenderEffect((onCleanup) => {
    const bound = control();
    const work = untracked(() => start(bound));
    onCleanup(() => work.unsubscribe());
  });
}

/** The code of each new choice, or of none. */
export function newCodes<T, C>(
  control: AbstractControl<T>,
  codeOf: (value: T) => C,
): Observable<C> {
  return control.valueChanges.pipe(
    startWith(control.value),
    map(codeOf),
    distinctUntilChanged(),
    skip(1),
  );
}

/** Redraws the component whenever the control's value, errors or state change. */
export function redrawWith(control: () => AbstractControl): void {
  const view = inject(ChangeDetectorRef);
  effect((onCleanup) => {
    const events = control().events.subscribe(() => view.markForCheck());
    onCleanup(() => events.unsubscribe());
  });
}

/** A rule that the field adds to its control. It leaves no error behind when it ends. */
export function validateWith(control: AbstractControl, rule: ValidatorFn): Subscription {
  const check = () => control.updateValueAndValidity({ emitEvent: false });
  control.addValidators(rule);
  check();
  return new Subscription(() => {
    control.removeValidators(rule);
    check();
  });
}

/**
 * What `[required]` does beside `[formControl]`, for inputs that write into the control themselves. To
 * this rule blanks alone are no text.
 */
export function requireValue(control: () => AbstractControl, required: () => boolean): void {
  const view = inject(ChangeDetectorRef);
  whileBound(
    () => (required() ? control() : undefined),
    (bound) => {
      view.markForCheck();
      // A rule of its own: another field may require the same control.
      const rule: ValidatorFn = (checked) => filledIn(checked);
      return bound ? validateWith(bound, rule) : Subscription.EMPTY;
    },
  );
}

/**
 * The control is marked dirty first: a form that the change brings back to its loaded values undoes
 * the mark.
 */
export function setByUser(control: AbstractControl, value: unknown): void {
  control.markAsDirty();
  control.setValue(value);
}
