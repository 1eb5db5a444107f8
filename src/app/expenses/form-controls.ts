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

/** A property of the row that is chosen in a look-up field; "" if none is chosen. */
export const chosen = (control: AbstractControl, key: string): string =>
  asText(fieldOf(control.value, key));

export function chosenRow<T>(control: () => AbstractControl | undefined): () => Partial<T> {
  return computed(() => {
    const value: unknown = control()?.value;
    return isRecord(value) ? (value as Partial<T>) : {};
  });
}

/**
 * A property of the row that was last chosen in a look-up field. Clearing the field doesn't change
 * it.
 */
export function lastChosen(control: () => AbstractControl | undefined, key: string): () => string {
  return linkedSignal<unknown, string>({
    source: () => control()?.value,
    computation: (value, former) => asText(fieldOf(value, key)) || (former?.value ?? ''),
  });
}

/**
 * Emits as soon as a change in the form changes the result of `source`. An effect would wait for
 * the next rendering, and the user's next click may come before that.
 */
export function changesOf<T>(form: FormGroup, source: () => T): Observable<T> {
  return form.valueChanges.pipe(map(source), startWith(source()), distinctUntilChanged(), skip(1));
}

/** If there is only one row to choose from, proposes it for the empty control. */
export function proposeOnly(control: AbstractControl, rows: readonly unknown[]): void {
  if (rows.length === 1 && !control.value) propose(control, rows[0]);
}

/**
 * A failed look-up emits no list. That counts as an empty list, since some servers refuse the
 * look-up or don't have it.
 */
const rowsOf = (list: ItemList) => firstValueFrom(list, { defaultValue: [] });

/**
 * If the organisation hides or locks a field and there is only one option, selects it for the user.
 * If the form needs a choice, pass `answerOf` as `read`: then a failed look-up prevents saving.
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

/**
 * Whether a step has any visible field. If the organisation hides them all, the step would be
 * empty.
 */
export function hasFields(
  step: AbstractControl | null,
  isVisible: (key: string) => boolean,
): boolean {
  return !(step instanceof FormGroup) || Object.keys(step.controls).some(isVisible);
}
