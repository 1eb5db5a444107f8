import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { factsOf, learn } from '../control-facts';

/** The error key of a control whose value isn't clear until its list of items has loaded. */
export const UNSETTLED = 'unsettled';

export interface UnsettledText {
  /** The field's label. */
  name: string;
  /** Whether the look-up of the typed text is still running, or has failed. */
  state: 'awaited' | 'lost';
}

/** Sets whether the field contains a typed text that hasn't become the control's value yet. */
export function setTyped(control: AbstractControl, isTyped: boolean): void {
  learn(control, { isTyped });
}

export function isTyped(control: AbstractControl): boolean {
  return !!factsOf(control).isTyped || childrenOf(control).some(isTyped);
}

export function unsettledIn(control: AbstractControl): UnsettledText[] {
  const own: UnsettledText | null = control.getError(UNSETTLED);
  return [...(own ? [own] : []), ...childrenOf(control).flatMap(unsettledIn)];
}

function childrenOf(control: AbstractControl): AbstractControl[] {
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  return isParent ? Object.values(control.controls as Record<string, AbstractControl>) : [];
}
