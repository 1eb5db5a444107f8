import { FormControl, type AbstractControl } from '@angular/forms';
import { drawn } from '@framework/view-config/drawn-controls';

/** A switch as a view's look-up answers it: an empty text is off. */
export type Flag = boolean | '' | null | undefined;

/** A label or limit as a view's look-up answers it: false where the view has none. */
export type Setting<T = string> = T | false | null | undefined;

/** For a `controller` input: a component that is handed no control keeps one of its own. */
export function controlOrOwn(control: AbstractControl | null | undefined): AbstractControl {
  return drawn(control) ?? new FormControl();
}
