import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { fromEvent, merge, take, type Subscription } from 'rxjs';

/** The error of a control whose typed text has yet to become one of the offered items. */
export const UNSETTLED = 'unsettled';

export interface Unsettled {
  /** The field's label. */
  name: string;
  /** Of the answer to the text. */
  state: 'awaited' | 'lost';
}

const typed = new WeakSet<AbstractControl>();

/** While the user types, the text in the control is neither right nor wrong. */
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

let isSpoiled = false;

/** Whether this press has left a text that is gone. It saves nothing: the user has to see that first. */
export const isPressSpoiled = () => isSpoiled;

/** For the press under way, if there is one. It ends with its click. */
export function spoilPress(): Subscription {
  const acts = ['click', 'pointerdown', 'keydown'].map((name) =>
    fromEvent<UIEvent>(document, name, { capture: true }),
  );
  return merge(...acts)
    .pipe(take(1))
    .subscribe(({ type, detail }) => {
      // A click without a count comes from a script or an aid, and is no part of that press.
      isSpoiled = type === 'click' && detail > 0;
      setTimeout(() => (isSpoiled = false));
    });
}

function childrenOf(control: AbstractControl): AbstractControl[] {
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  return isParent ? Object.values(control.controls as Record<string, AbstractControl>) : [];
}
