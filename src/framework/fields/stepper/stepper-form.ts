import type { StepperSelectionEvent } from '@angular/cdk/stepper';
import { Component, inject, input, output } from '@angular/core';
import { MatStepperIntl, type MatStepper } from '@angular/material/stepper';
import { ownTexts } from '@core/config/own-texts';
import { KelSteps } from './steps';
import type { StepperFormList } from './stepper-form-entry';

/** Steps without buttons: the parent component has the buttons to go from step to step. */
@Component({
  selector: 'stepper-form',
  imports: [KelSteps],
  template: `
    <form novalidate (submit)="$event.preventDefault()">
      <kel-steps
        [stepperMode]="stepperMode()"
        [viewMode]="viewMode()"
        [forms]="forms()"
        [isLinear]="isLinear()"
        [finishedIcon]="stepperMode() === 'vertical' ? 'number' : 'check'"
        (selectionChange)="onSelectionChange($event)"
        (loadChange)="loadChange.emit($event)"
      />
    </form>
  `,
})
export class StepperForm {
  readonly stepperMode = input('horizontal');
  readonly viewMode = input('add');
  readonly isLinear = input<boolean | ''>();
  readonly forms = input<StepperFormList>([]);
  readonly selectionChange = output<StepperSelectionEvent>();
  readonly loadChange = output<MatStepper>();

  constructor() {
    // All steppers share Material's texts, so this label changes in the others too.
    const texts = inject(MatStepperIntl);
    texts.optionalLabel = ownTexts({ pt: 'Opcional', en: 'Optional' })();
    texts.changes.next();
  }

  onSelectionChange(event: StepperSelectionEvent): void {
    this.selectionChange.emit(event);
  }
}
