import { linkedSignal } from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { distinctUntilChanged, map, skip, startWith, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import type { ConfigDate } from '@framework/fields/field/field-config';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { propose } from '@framework/view-config/proposals';
import type { FormSpec } from '@framework/view-config/form-spec';

/** A part of the row that a look-up's control holds; "" while it holds a text or nothing. */
export const chosen = (control: AbstractControl, key: string): string =>
  asText(fieldOf(control.value, key));

/**
 * The row that a look-up's control holds. A text that is being typed changes nothing yet: should it
 * fit no row, the former one comes back, and all that depends on it must still be there.
 */
export function chosenRow<T>(control: () => AbstractControl | undefined): () => Partial<T> {
  return linkedSignal<unknown, Partial<T>>({
    source: () => control()?.value,
    computation: (value, former) => {
      if (isRecord(value)) return value as Partial<T>;
      return (value && former?.value) || {};
    },
  });
}

/** A part of the row that was chosen last. Clearing the field leaves it. */
export function lastChosen(control: () => AbstractControl | undefined, key: string): () => string {
  return linkedSignal<unknown, string>({
    source: () => control()?.value,
    computation: (value, former) => asText(fieldOf(value, key)) || (former?.value ?? ''),
  });
}

/** Tells of it within the change: the next press may come before the next drawing. */
export function changesOf<T>(form: FormGroup, source: () => T): Observable<T> {
  return form.valueChanges.pipe(map(source), startWith(source()), distinctUntilChanged(), skip(1));
}

/** For the rows that an empty control may choose from: it takes the only one. */
export function proposeOnly(control: AbstractControl, rows: readonly unknown[]): void {
  if (rows.length === 1 && !control.value) propose(control, rows[0]);
}

/** A rule of the form may switch a control off, but never one on that the view has locked. */
export function switchControl(
  control: AbstractControl,
  on: boolean,
  spec: FormSpec | undefined,
  key: string,
): void {
  const enabled = on && !!spec?.isVisible(key) && spec.isEditable(key) && !spec.isDisable(key);
  if (enabled && control.disabled) control.enable();
  if (!enabled && control.enabled) control.disable();
}

/** `notBefore` is the key of the start date, for a field that ends a period. */
export function dateField(name: string, notBefore?: string) {
  const config: ConfigDate = { startView: 'month', notBefore };
  return { name, type: 'date' as const, ...config };
}
