import type { AbstractControl } from '@angular/forms';
import type { MatStepper } from '@angular/material/stepper';
import { FormReads } from '@framework/screens/bases/form-reads';
import { isTyped, unsettledIn } from '@framework/view-config/validation/unsettled';
import type { StepperFormEntry, StepperFormList, StepperHost } from './stepper-form-entry';

interface Situation {
  stepper?: MatStepper;
  steps: StepperFormList;
  form?: Pick<StepperHost, 'heldBack'>;
  /** The user must complete each step before the next one. */
  isLinear: boolean;
  /** The form can be sent from the open step. */
  confirms: boolean;
}

/**
 * True while the user must not leave the step: a reply may still change its fields, or the step has
 * an unfinished choice, which would then be hidden.
 */
export const mustStay = (group: AbstractControl): boolean =>
  !!FormReads.of(group).missing('awaited', group).length ||
  // A choice is unfinished if the search for its text has failed. Text that is still being typed
  // doesn't count: the click that leaves the box settles it.
  (isTyped(group) && !!unsettledIn(group).length);

/** What the buttons of a form in steps may do, and why not. */
export class StepNavigation {
  constructor(private readonly now: () => Situation) {}

  mayLeave(): boolean {
    const group = this.#step()?.group;
    return !group || !mustStay(group);
  }

  mayGoOn(): boolean {
    return this.mayLeave() && !(this.now().isLinear && this.#step()?.group.invalid);
  }

  /**
   * Why the form can't be sent, or the user can't go on; "" if they can. If the cause lies only in
   * other steps than the open one, the reason names them, and `leadsTo` is the first.
   */
  held(): { reason: string; leadsTo?: StepperFormEntry } {
    const { form, steps, confirms } = this.now();
    const why = (part?: AbstractControl, partName?: string) =>
      form?.heldBack?.(part, partName) ?? '';
    const step = this.#step();
    const here = confirms || !this.mayGoOn() ? why(step?.group) : '';
    if (here || !confirms) return { reason: here };
    const others = steps.filter((one) => one !== step && why(one.group));
    const titles = others.map(({ title }) => title).join(', ');
    return { reason: why(others.at(0)?.group, titles), leadsTo: others.at(0) };
  }

  /** Opens the step that keeps the form from being sent, and marks what is missing in it. */
  showMissing(): void {
    const { stepper, steps } = this.now();
    const { leadsTo } = this.held();
    if (stepper && leadsTo) stepper.selectedIndex = steps.indexOf(leadsTo);
    this.#step()?.group.markAllAsTouched();
  }

  next(): void {
    if (this.mayGoOn()) this.now().stepper?.next();
    else this.showMissing();
  }

  previous(): void {
    if (this.mayLeave()) this.now().stepper?.previous();
  }

  #step() {
    const { stepper, steps } = this.now();
    return steps.at(stepper?.selectedIndex ?? 0);
  }
}
