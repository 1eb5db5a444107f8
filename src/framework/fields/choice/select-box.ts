import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { whileBound } from '../control-binding';
import { FieldMarks } from '../marks/field-marks';
import { ChoiceInput } from './choice-input';

@Component({
  selector: 'kel-select-box',
  imports: [ReactiveFormsModule, MatSelectModule, KelNgValidationMsg, FieldMarks],
  templateUrl: './select-box.html',
  // The placeholder stands for a value here, and looks like one.
  styles: ':host { --mat-select-placeholder-text-color: var(--mat-sys-on-surface) }',
})
export class SelectBox extends ChoiceInput {
  /** The control gets a list of items. It can't be switched once the box is drawn. */
  readonly multiple = input(false, { transform: booleanAttribute });

  /** The box was pressed before its items had come, and opens with them. */
  protected readonly isPressed = signal(false);
  private readonly select = viewChild.required(MatSelect);

  constructor() {
    super();
    // Angular does not tell one input what was chosen in another on the same control.
    whileBound(this.controller, (control) =>
      control.valueChanges.subscribe(() => this.select().writeValue(control.value)),
    );
    afterRenderEffect(() => {
      if (!this.isPressed() || !this.items()?.length) return;
      this.isPressed.set(false);
      untracked(() => this.select().open());
    });
  }
}
