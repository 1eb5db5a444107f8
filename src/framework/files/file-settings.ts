import { FormControl, type AbstractControl } from '@angular/forms';
import { drawn } from '@framework/view-config/drawn-controls';

/** A switch as a view returns it: "" means off. */
export type Flag = boolean | '' | null | undefined;

/** A label or limit as a view returns it: false if the view has none. */
export type Setting<T = string> = T | false | null | undefined;

/** For a `controller` input: creates a control if the component is given none. */
export function controlOrOwn(control: AbstractControl | null | undefined): AbstractControl {
  return drawn(control) ?? new FormControl();
}
