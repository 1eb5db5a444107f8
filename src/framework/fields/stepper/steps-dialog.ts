import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  inject,
  linkedSignal,
  signal,
  type Signal,
  type TemplateRef,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { MatStepper } from '@angular/material/stepper';
import { TourStep } from '@core/tour/tour-step';
import { KelNgUiStepper } from './stepper';
import { StepNavigation } from './step-navigation';
import type { StepperFormList, StepperHeader, StepperHost } from './stepper-form-entry';
import { DialogFrame, labelIfVisible } from '@framework/screens/dialogs/dialog-frame';

/** The dialog's data. Any other property is for the form inside. */
export interface StepperDialogData {
  /**
   * Rendered with the context `data`, `dialogRef` and `dialog`. It must pass its form to
   * `dialog.onFormChanges`.
   */
  template: TemplateRef<unknown>;
  header?: StepperHeader;
  mode?: string;
}

export interface StepperDialogHost extends StepperHost {
  forms: Signal<StepperFormList>;
  submitting?(): boolean;
}

/** A stepper in a dialog, with its buttons in the action bar. */
@Component({
  selector: 'kel-ng-ui-stepper-dialog',
  imports: [DialogFrame, KelNgUiStepper, MatButton, NgTemplateOutlet, TourStep],
  templateUrl: './steps-dialog.html',
})
export class KelNgUiStepperDialog {
  readonly data = inject<StepperDialogData>(MAT_DIALOG_DATA);
  readonly dialogRef = inject(MatDialogRef);

  protected readonly labelIfVisible = labelIfVisible;
  protected readonly context = { data: this.data, dialogRef: this.dialogRef, dialog: this };
  protected readonly host = signal<StepperDialogHost | undefined>(undefined);
  protected readonly stepper = signal<MatStepper | undefined>(undefined);
  protected readonly currentStep = linkedSignal(() => this.stepper()?.selectedIndex ?? 0);
  protected readonly navigation = new StepNavigation(() => ({
    stepper: this.stepper(),
    steps: this.host()?.forms() ?? [],
    form: this.host(),
    isLinear: !!this.host()?.isVisible('linear'),
    confirms: this.confirms(),
  }));

  onFormChanges(form: StepperDialogHost): void {
    this.host.set(form);
  }

  onLoaded(stepper: MatStepper): void {
    this.stepper.set(stepper);
  }

  onSelectionChange({ selectedIndex }: { selectedIndex: number }): void {
    this.currentStep.set(selectedIndex);
  }

  isDisabled(): boolean {
    return !this.navigation.mayGoOn();
  }

  isFormValid(): boolean {
    return !!this.host()?.forms().at(this.currentStep())?.component?.isFormValid();
  }

  submit(index: number): void {
    const host = this.host();
    if (!host) return;
    host.stepperIdx = index;
    if (index === this.lastStep()) host.submit();
  }

  protected confirms(): boolean {
    const isLast = this.currentStep() === this.lastStep();
    const form = this.host();
    const isOpen = !form?.isVisible('linear') || (isLast && !!form.isVisible('confirmBtn'));
    return this.data.mode !== 'view' && isOpen;
  }

  protected lastStep(): number {
    return Math.max(0, (this.host()?.forms().length ?? 0) - 1);
  }
}
