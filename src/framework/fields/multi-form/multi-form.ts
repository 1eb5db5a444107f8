import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output, type Signal, type TemplateRef } from '@angular/core';
import type { AbstractControl, FormArray, FormGroup } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { RepeatedPresses } from '@core/presses';
import type { FormSpec } from '@framework/view-config/form-spec';

export interface MultiFormPart {
  label: string | false;
  showIf: boolean | '';
  disabled?: boolean;
}

/** Repeats a template over the rows of a form array, with buttons to add and remove rows. */
@Component({
  selector: 'multi-form',
  imports: [MatButton, NgTemplateOutlet],
  templateUrl: './multi-form.html',
  styles: `
    .subtitle {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 48px;
      font: var(--mat-sys-title-small);
    }

    /* The button's touch area is 4 px larger. Without room for it, a dialog would scroll. */
    :host > button {
      margin-bottom: 4px;
    }
  `,
})
export class MultiForm {
  readonly formSpec = input.required<FormSpec | undefined>();
  readonly context = input.required<{ form: Signal<FormGroup> }>();
  /** The key of the form array in the screen's form. New rows are modelled on its first row. */
  readonly controlName = input.required<string>();
  readonly controls = input.required<AbstractControl[]>();
  /** Rendered with the context `controller` (the row's group), `idx` and `multiForm`. */
  readonly template = input.required<TemplateRef<unknown>>();
  readonly freshContent = input.required<object>();
  readonly subtitle = input<MultiFormPart>();
  readonly add = input<MultiFormPart>();
  readonly remove = input<MultiFormPart>();
  readonly newAdded = output<FormGroup>();
  readonly formChange = output<unknown>();

  protected readonly self = this;
  readonly #presses = inject(RepeatedPresses);

  addNew(): void {
    const rows = this.#rows();
    const spec = this.formSpec();
    if (!spec || !rows.valid) return;
    const row = spec.createFormGroup(this.freshContent(), rows.at(0));
    row.reset(this.freshContent());
    // Mark the form dirty first: it marks itself pristine again if the change brings back its
    // loaded values.
    this.context().form().markAsDirty();
    rows.push(row);
    this.newAdded.emit(row);
  }

  removeI(index: number): void {
    this.#presses.swallowRest();
    this.context().form().markAsDirty();
    this.#rows().removeAt(index);
  }

  #rows(): FormArray<FormGroup> {
    return this.context().form().get(this.controlName()) as FormArray<FormGroup>;
  }

  // Public API: organisations' own screens use these.

  onFormChange(value: unknown): void {
    this.formChange.emit(value);
  }
}
