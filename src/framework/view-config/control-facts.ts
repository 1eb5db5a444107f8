import type { AbstractControl } from '@angular/forms';

/** All that our forms know of a control beside what Angular does. A new one starts with none of it. */
export interface ControlFacts {
  /** The organisation has hidden or locked its field. What it holds goes out all the same. */
  isLocked?: boolean;
  /** A rule of its own form has switched it off: its stored value goes out, and in a row none; or "". */
  isOff?: 'stored' | 'empty' | false;
  /** Only the organisation requires its key, and the form has drawn no field for that yet. */
  isUndrawn?: boolean;
  /** What it depends on was changed, so that its stored value counts no more. */
  isAnew?: boolean;
  /** The user types in its box. What becomes of the text is open. */
  isTyped?: boolean;
  /** Of a form: whether its record is stored. */
  isStored?: () => boolean;
}

const known = new WeakMap<AbstractControl, ControlFacts>();

export const factsOf = (control: AbstractControl): Readonly<ControlFacts> =>
  known.get(control) ?? {};

export function learn(control: AbstractControl, facts: ControlFacts): void {
  known.set(control, { ...factsOf(control), ...facts });
}
