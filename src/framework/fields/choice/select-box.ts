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
  // Here the placeholder is the stored value's text, not a hint, so it has the colour of a value.
  styles: ':host { --mat-select-placeholder-text-color: var(--mat-sys-on-surface) }',
})
export class SelectBox extends ChoiceInput {
  /** Whether the control gets a list of items. Must not change once the box has been rendered. */
  readonly multiple = input(false, { transform: booleanAttribute });

  /** The user has clicked the box before its items were loaded: it opens as soon as they are. */
  protected readonly isPressed = signal(false);
  private readonly select = viewChild.required(MatSelect);

  constructor() {
    super();
    // If two inputs share a control, Angular doesn't update one when the user chooses in the other.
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
