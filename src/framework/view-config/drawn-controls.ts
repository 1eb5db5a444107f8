import { UntypedFormControl, type AbstractControl, type ValidatorFn } from '@angular/forms';

/** The controls of a view's keys that no input has drawn yet. */
const undrawn = new WeakSet<AbstractControl>();

/** A control of one of the view's keys. Whether the form has an input for it shows once that is drawn. */
export function controlOfKey(value: unknown, rules: ValidatorFn | ValidatorFn[] | null) {
  const control = new UntypedFormControl(value, rules);
  const { registerOnChange } = control;
  undrawn.add(control);
  // Angular's own directives call it for each element that they bind to the control.
  control.registerOnChange = (change) => {
    registerOnChange.call(control, change);
    drawn(control);
  };
  return control;
}

/** For an input's `controller`, when it is bound, and for a field that writes into its control itself. */
export function drawn<C extends AbstractControl | null | undefined>(control: C): C {
  if (control) undrawn.delete(control);
  return control;
}

export const isDrawn = (control: AbstractControl): boolean => !undrawn.has(control);
