import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { fromEvent, merge, take } from 'rxjs';

/** The error of a control whose typed text has yet to become one of the offered items. */
export const UNSETTLED = 'unsettled';

export interface Unsettled {
  /** The field's label. */
  name: string;
  /** Of the answer to the text. */
  state: 'awaited' | 'lost';
}

const typed = new WeakSet<AbstractControl>();

/** The user types in the control's box. What becomes of the text is open. */
export function setTyped(control: AbstractControl, isTyped: boolean): void {
  if (isTyped) typed.add(control);
  else typed.delete(control);
}

export function isTyped(control: AbstractControl): boolean {
  return typed.has(control) || childrenOf(control).some(isTyped);
}

export function unsettledIn(control: AbstractControl): Unsettled[] {
  const own: Unsettled | null = control.getError(UNSETTLED);
  return [...(own ? [own] : []), ...childrenOf(control).flatMap(unsettledIn)];
}

/** A press on these goes on in the form, or gives it up. A `fieldset` holds buttons that fill it in. */
const HARMLESS = [
  '.kel-input, mat-form-field, kel-ng-ui-field, fieldset, [data-gives-up]',
  'kel-ng-ui-file-button-mobile, kel-ng-ui-file-upload-mobile, kel-ng-ui-file-uploader',
].join();

/**
 * The press under way has left a text that is gone. The user has to see that first, so the press
 * neither sends the form nor hides it: its click doesn't arrive.
 */
export function spoilPress(): void {
  const acts = ['click', 'pointerdown', 'keydown'].map((name) =>
    fromEvent<UIEvent>(window, name, { capture: true }),
  );
  merge(...acts)
    .pipe(take(1))
    .subscribe((event) => {
      // A click without a count comes from a script or an aid, and is no part of that press.
      if (event.type !== 'click' || !event.detail) return;
      if (event.target instanceof Element && event.target.closest(HARMLESS)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    });
}

function childrenOf(control: AbstractControl): AbstractControl[] {
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  return isParent ? Object.values(control.controls as Record<string, AbstractControl>) : [];
}
