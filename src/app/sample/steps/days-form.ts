import { Component, input, output, signal, viewChild, type TemplateRef } from '@angular/core';
import type { FormArray } from '@angular/forms';
import { KelNgUiField } from '@framework/fields/field/field';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';

/** A form with one step for each day, made for a `stepper-dialog`. */
@Component({
  selector: 'days-form',
  imports: [KelNgUiField],
  template: `
    <ng-template #day let-index="index">
      <kel-ng-ui-field
        type="text"
        [id]="'dia-' + index"
        [context]="this"
        [controller]="forms()[index].group.get('local')"
        [isVisible]="true"
        [isEditable]="isEditable('local')"
        [isRequired]="getRequired('local')"
        [placeholder]="getLabel('local')"
        [configInput]="{}"
      />
    </ng-template>
  `,
})
export class DaysForm extends EditFormBase {
  readonly store = input.required<object>();
  readonly formChange = output<this>();
  readonly forms = signal<StepperFormList>([]);

  override card = true;
  private readonly day = viewChild.required<TemplateRef<unknown>>('day');

  override childConfigView(): void {
    this.service = this.store();
    this.content.set({ dias: [{ local: '' }, { local: '' }] });
  }

  override childInit(): void {
    // The view is also that of `TripForm`, but this form has no destination.
    this.form().removeControl('destino');
    const days = (this.form().controls['dias'] as FormArray).controls;
    this.forms.set(
      days.map((group, index) => ({
        title: `${this.labelText('dias')} ${index + 1}`,
        group,
        template: this.day(),
      })),
    );
    this.formChange.emit(this);
  }
}
