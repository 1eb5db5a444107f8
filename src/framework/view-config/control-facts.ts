import type { AbstractControl } from '@angular/forms';

/**
 * What our forms know about a control, besides Angular's own state. For a new control, all of it is
 * unset.
 */
export interface ControlFacts {
  /**
   * The control's field is hidden or locked, for instance by the organisation. A save still sends
   * its value, unless `isOff` is set too.
   */
  isLocked?: boolean;
  /**
   * The form's own rules have switched the control off. A save then sends its stored value, or no
   * value if it's in a row. With 'empty' it sends "".
   */
  isOff?: 'stored' | 'empty' | false;
  /**
   * No field has been rendered for the control yet, so it doesn't prevent a save. Only set if the
   * form may have no such field: see `countOnceDrawn`.
   */
  hasNoField?: boolean;
  /** A field that the control depends on has changed, so its stored value no longer counts. */
  wasReset?: boolean;
  /** The user is typing in the control's field. The text has yet to become a value. */
  isTyped?: boolean;
  /** For a form: whether its record is stored on the server already. */
  isStored?: () => boolean;
}

const known = new WeakMap<AbstractControl, ControlFacts>();

export const factsOf = (control: AbstractControl): Readonly<ControlFacts> =>
  known.get(control) ?? {};

export function learn(control: AbstractControl, facts: ControlFacts): void {
  known.set(control, { ...factsOf(control), ...facts });
}
