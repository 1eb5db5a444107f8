import { Component } from '@angular/core';
import { ViewField } from '@framework/fields/view-field/view-field';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import { CARD_FIELDS, type BusinessCard } from './business-card-service';

@Component({
  selector: 'example-view',
  imports: [ViewField],
  template: `
    @for (key of fields; track key) {
      @if (isVisible(key)) {
        <view-field [label]="labelText(key)" [value]="getValue(key)" />
      }
    }
  `,
})
export class ExampleView extends ContentViewBase<BusinessCard> {
  protected readonly fields = [...CARD_FIELDS, 'nota'];
}
