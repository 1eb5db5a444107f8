import { Component, input, model } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatCheckbox } from '@angular/material/checkbox';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { BoxInput } from '../field-input';
import { FieldMarks } from '../marks/field-marks';

@Component({
  selector: 'kel-check-box',
  imports: [ReactiveFormsModule, MatCheckbox, KelNgValidationMsg, FieldMarks],
  templateUrl: './check-box.html',
  styleUrl: './choice-row.scss',
})
export class CheckBox extends BoxInput {
  readonly indeterminate = model<boolean>();
  readonly labelPosition = input<'before' | 'after'>();
}
