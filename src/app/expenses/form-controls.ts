import { computed, linkedSignal } from '@angular/core';
import { FormGroup, type AbstractControl } from '@angular/forms';
import { distinctUntilChanged, firstValueFrom, map, skip, startWith, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import type { ItemList } from '@framework/fields/autocomplete/look-up-input';
import type { ConfigAuto, FieldConfig } from '@framework/fields/field/field-config';
import type { FormBase } from '@framework/screens/bases/form-base';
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

/**
 * The changes of what `source` gives, each told at once and not at the next drawing, before which
 * the next press may come.
 */
export function changesOf<T>(form: FormGroup, source: () => T): Observable<T> {
  return form.valueChanges.pipe(map(source), startWith(source()), distinctUntilChanged(), skip(1));
}

/** For the rows that an empty control may choose from: it takes the only one. */
export function proposeOnly(control: AbstractControl, rows: readonly unknown[]): void {
  if (rows.length === 1 && !control.value) propose(control, rows[0]);
}

/** Where a server refuses a look-up or doesn't have it, there is nothing to choose. */
const rowsOf = (list: ItemList) => firstValueFrom(list, { defaultValue: [] });

/**
 * Nobody can choose in a field that the organisation hides or locks, so the form takes an only
 * choice there. Where the form is nothing without one, its `read` fails if there is no answer.
 */
export function takeOnly(
  screen: Pick<FormBase, 'form' | 'reads' | 'labelText'>,
  field: FieldConfig,
  control: AbstractControl,
  isAsked = () => true,
  read = rowsOf,
): void {
  const { getValues, dependsOn } = field as ConfigAuto;
  if (!getValues) return;
  screen.reads.takeOnly(screen.form(), control, {
    name: screen.labelText(field.name),
    about: () => isAsked() && (dependsOn ? dependsOn() : 'all'),
    read: () => read(getValues('')),
  });
}

/** A step whose fields the organisation hides, each of them, has nothing left to show. */
export function hasFields(
  step: AbstractControl | null,
  isVisible: (key: string) => boolean,
): boolean {
  return !(step instanceof FormGroup) || Object.keys(step.controls).some(isVisible);
}
