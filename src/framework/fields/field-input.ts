import { computed, Directive, inject, input } from '@angular/core';
import type { AbstractControl, FormControl } from '@angular/forms';
import { PressLeavesBox } from '@core/presses';
import { asText } from '@framework/values/texts';
import { drawn } from '@framework/view-config/drawn-controls';
import { redrawWith } from './control-binding';
import { asFlag, asSwitch } from './field-values';
import type { Marks } from './marks/field-marks';

let unnamed = 0;

/**
 * The base of most inputs. Its `id` goes to the element that takes the focus, not to the host
 * element. Typing marks the control as untouched, so that no error shows until the user has left
 * the box.
 */
@Directive({
  host: { class: 'kel-input', '[attr.id]': 'null', '(input)': 'controller().markAsUntouched()' },
})
export abstract class ControlInput {
  readonly id = input<string>();
  /** Accepts the result of `form.get()`. */
  readonly controller = input.required({
    transform: (control: AbstractControl | null | undefined) =>
      drawn(control) as FormControl<unknown>,
  });
  readonly label = input('', { transform: asText });
  readonly required = input(false, { transform: asSwitch('required') });

  readonly #ownId = `kel-input-${unnamed++}`;
  protected readonly elementId = computed(() => this.id() || this.#ownId);

  constructor() {
    inject(PressLeavesBox);
    redrawWith(this.controller);
  }
}

/**
 * An input that takes its old value and its help text as one object, `marks`. Don't cache what's in
 * it: the object may change in place.
 */
@Directive({ host: { '[class.kel-pending]': 'marks().showOld' } })
export abstract class BoxInput extends ControlInput {
  readonly marks = input<Marks>({});
}

/** An input that takes its old value and its help text as separate inputs. */
@Directive({ host: { '[class.kel-pending]': 'showOld()' } })
export abstract class FieldInput extends ControlInput {
  readonly showOld = input(false, { transform: asFlag });
  readonly oldText = input('', { transform: asText });
  readonly showHelpText = input(false, { transform: asFlag });
  readonly helpText = input('', { transform: asText });

  protected readonly marks = computed<Marks>(() => ({
    showOld: this.showOld(),
    oldText: this.oldText(),
    showHelpText: this.showHelpText(),
    helpText: this.helpText(),
  }));
}
