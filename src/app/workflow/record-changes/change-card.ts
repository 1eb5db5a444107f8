import { Component, input } from '@angular/core';
import { ViewField } from '@framework/fields/view-field/view-field';
import { RecordCard } from '@framework/records/record-card';

export interface FieldChange {
  title: string;
  /** Set if the title alone doesn't say which field is meant. */
  section?: string;
  subtitle: string;
  oldLabel: string;
  oldValue: unknown;
  newLabel: string;
  newValue: unknown;
}

/** One changed field: its current value beside the requested one. */
@Component({
  selector: 'change-card',
  imports: [RecordCard, ViewField],
  template: `
    <record-card
      icon="edit"
      [heading]="change().title"
      [unit]="change().section"
      [subheading]="change().subtitle"
    >
      <view-field [label]="change().oldLabel" [value]="change().oldValue" />
      <view-field [label]="change().newLabel" [value]="change().newValue" />
    </record-card>
  `,
})
export class ChangeCard {
  readonly change = input.required<FieldChange>();
}
