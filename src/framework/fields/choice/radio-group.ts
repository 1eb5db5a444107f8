import { Component, input } from '@angular/core';
import { MatRadioModule } from '@angular/material/radio';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { requireValue, setByUser } from '../control-binding';
import { FieldMarks } from '../marks/field-marks';
import { ChoiceInput } from './choice-input';

/** Doesn't use `[formControl]`, because Material's radio group compares values only by identity. */
@Component({
  selector: 'kel-radio-group',
  imports: [MatRadioModule, KelNgValidationMsg, FieldMarks],
  templateUrl: './radio-group.html',
  styleUrl: './choice-row.scss',
})
export class RadioGroup extends ChoiceInput {
  readonly orientation = input<string>();

  constructor() {
    super();
    requireValue(this.controller, this.required);
  }

  protected current(): unknown {
    return this.items()?.find((item) => this.matches(item, this.controller().value)) ?? null;
  }

  protected choose(item: unknown): void {
    setByUser(this.controller(), item);
    this.chosen.emit(item);
  }
}
