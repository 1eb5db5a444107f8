import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { factsOf, learn } from '../control-facts';

/** The error of a control whose typed text has yet to become one of the offered items. */
export const UNSETTLED = 'unsettled';

export interface Unsettled {
  /** The field's label. */
  name: string;
  /** Whether the answer to the typed text is still awaited, or was lost. */
  state: 'awaited' | 'lost';
}

/** The user types in the control's box. What becomes of the text is open. */
export function setTyped(control: AbstractControl, isTyped: boolean): void {
  learn(control, { isTyped });
}

export function isTyped(control: AbstractControl): boolean {
  return !!factsOf(control).isTyped || childrenOf(control).some(isTyped);
}

export function unsettledIn(control: AbstractControl): Unsettled[] {
  const own: Unsettled | null = control.getError(UNSETTLED);
  return [...(own ? [own] : []), ...childrenOf(control).flatMap(unsettledIn)];
}

function childrenOf(control: AbstractControl): AbstractControl[] {
  const isParent = control instanceof FormGroup || control instanceof FormArray;
  return isParent ? Object.values(control.controls as Record<string, AbstractControl>) : [];
}
