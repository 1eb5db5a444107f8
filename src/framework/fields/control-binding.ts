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
 * Calls `start` with the bound control, and again whenever another one is bound. Unsubscribes from
 * the result when the control is replaced or the component destroyed. `start` runs after rendering,
 * so it may write into the control.
 */
export function whileBound<C>(control: () => C, start: (control: C) => Unsubscribable): void {
  afterRenderEffect((onCleanup) => {
    const bound = control();
    const work = untracked(() => start(bound));
    onCleanup(() => work.unsubscribe());
  });
}

/** Emits the code of the control's value each time that code changes. */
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

/** Renders the component again whenever the control's value, errors or state change. */
export function redrawWith(control: () => AbstractControl): void {
  const view = inject(ChangeDetectorRef);
  effect((onCleanup) => {
    const events = control().events.subscribe(() => view.markForCheck());
    onCleanup(() => events.unsubscribe());
  });
}

/** Adds a validator to the control. Unsubscribing removes the validator and its error. */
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
 * Makes the control required while `required` is true. Unlike Angular's `[required]`, this also
 * works without `[formControl]`, and refuses a text of spaces alone.
 */
export function requireValue(control: () => AbstractControl, required: () => boolean): void {
  const view = inject(ChangeDetectorRef);
  whileBound(
    () => (required() ? control() : undefined),
    (bound) => {
      view.markForCheck();
      // A new function each time: if another field requires the same control, its rule must stay
      // when this one is removed.
      const rule: ValidatorFn = (checked) => filledIn(checked);
      return bound ? validateWith(bound, rule) : Subscription.EMPTY;
    },
  );
}

/**
 * Sets a value that the user has chosen. Marks the control dirty first, because a form marks itself
 * pristine again if the change brings back its loaded values.
 */
export function setByUser(control: AbstractControl, value: unknown): void {
  control.markAsDirty();
  control.setValue(value);
}
