import { Component, inject } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { BusinessCardService, CARD_FIELDS, type BusinessCard } from './business-card-service';

@Component({
  selector: 'example-form',
  imports: [KelNgUiField],
  template: `
    @for (key of fields; track key) {
      <kel-ng-ui-field
        [id]="key"
        [context]="this"
        [controller]="form().get(key)"
        [field]="{ name: key, type: 'text' }"
        [isRequired]="getRequired(key)"
      />
    }
  `,
})
export class ExampleForm extends EditFormBase<BusinessCard> {
  protected readonly fields = CARD_FIELDS;

  override service = inject(BusinessCardService);
}
