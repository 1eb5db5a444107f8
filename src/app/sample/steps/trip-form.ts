import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import type { FormArray } from '@angular/forms';
import { KelNgUiField } from '@framework/fields/field/field';
import { MultiForm } from '@framework/fields/multi-form/multi-form';
import { KelNgUiStepper } from '@framework/fields/stepper/stepper';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { FormBase } from '@framework/screens/bases/form-base';

export interface Trip {
  destino: string;
  paragens: { local: string }[];
}

/** A form in two steps, on the page or in the stepper dialog. */
@Component({
  selector: 'trip-form',
  imports: [KelNgUiField, KelNgUiStepper, MultiForm],
  templateUrl: './trip-form.html',
})
export class TripForm extends FormBase<Trip> {
  readonly forms = signal<StepperFormList>([]);
  stepperIdx = 0;

  protected readonly freshStop = { local: '' };
  private readonly destinationStep = viewChild.required<TemplateRef<unknown>>('destinationStep');
  private readonly stopsStep = viewChild.required<TemplateRef<unknown>>('stopsStep');

  constructor() {
    super();
    this.mode.set('insert');
    this.content.set({ destino: '', paragens: [{ ...this.freshStop }] });
  }

  // The stepper has buttons of its own.
  override configFab(): void {}

  override setConfigurations(): void {
    const templates = { destino: this.destinationStep(), paragens: this.stopsStep() };
    this.forms.set(
      Object.entries(templates).map(([key, template]) => ({
        title: this.getLabel(key),
        group: this.form().controls[key],
        template,
        component: this,
      })),
    );
    super.setConfigurations();
  }

  protected stops(): FormArray {
    return this.form().controls['paragens'] as FormArray;
  }
}
