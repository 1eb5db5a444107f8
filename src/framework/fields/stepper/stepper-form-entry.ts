import type { TemplateRef } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

export interface StepperFormEntry {
  title: string | false;
  /** The step is valid when this form is. */
  group: AbstractControl;
  /** Gets `index`, `form` (this entry) and `data`. */
  template: TemplateRef<unknown>;
  optional?: boolean;
  /** Who says whether the form may be confirmed on this step. */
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
  /** The step that a submit concerns. */
  stepperIdx?: number;
  isVisible(key: string): boolean | '';
  getLabel(key: string): string | false;
  /** Why it may not be sent, or a part of it not be left for the next one, in words. */
  heldBack?(part?: AbstractControl, called?: string): string;
  submit(): unknown;
}
