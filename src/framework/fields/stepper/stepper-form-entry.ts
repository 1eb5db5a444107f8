import type { TemplateRef } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

export interface StepperFormEntry {
  title: string | false;
  /** The step is valid when this form is. */
  group: AbstractControl;
  /** Rendered with the context `index`, `form` (this entry) and `data`. */
  template: TemplateRef<unknown>;
  optional?: boolean;
  /** The component that decides whether the form can be confirmed on this step. */
  component?: { isFormValid(): boolean };
  id?: string;
}

export type StepperFormList = StepperFormEntry[];

export interface StepperHeader {
  /** Its first "#X#" becomes the step's number, its first "#N#" the number of steps. */
  label?: string | false;
  class?: string;
}

/** The form that a stepper lays out and submits. */
export interface StepperHost {
  /** The index of the step that the user has just left or submitted. The stepper sets it. */
  stepperIdx?: number;
  isVisible(key: string): boolean | '';
  getLabel(key: string): string | false;
  /**
   * Why the form can't be sent; "" if it can. With `part`, why the user can't go on from that step.
   * `partName` replaces the names of the fields in this text.
   */
  heldBack?(part?: AbstractControl, partName?: string): string;
  submit(): unknown;
}
