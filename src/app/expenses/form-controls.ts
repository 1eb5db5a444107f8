import { computed, linkedSignal } from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { distinctUntilChanged, map, skip, startWith, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import type { ConfigDate } from '@framework/fields/field/field-config';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { propose } from '@framework/view-config/proposals';

/** A part of the row that a look-up's control holds; "" while it holds none. */
export const chosen = (control: AbstractControl, key: string): string =>
  asText(fieldOf(control.value, key));

/** The row that a look-up's control holds, if it holds one. */
export function chosenRow<T>(control: () => AbstractControl | undefined): () => Partial<T> {
  return computed(() => {
    const value: unknown = control()?.value;
    return isRecord(value) ? (value as Partial<T>) : {};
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

/** `notBefore` is the key of the start date, for a field that ends a period. */
export function dateField(name: string, notBefore?: string) {
  const config: ConfigDate = { startView: 'month', notBefore };
  return { name, type: 'date' as const, ...config };
}
