import { Component, inject } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import { FormBase } from '@framework/screens/bases/form-base';
import { operationOf } from '@framework/screens/bases/call-service';
import { BusinessCardService } from './business-card-service';

@Component({
  selector: 'example-note-form',
  imports: [KelNgUiField],
  template: `
    @if (loaded()) {
      <kel-ng-ui-field [context]="this" [field]="{ name: 'nota', type: 'textarea' }" />
    }
  `,
})
export class ExampleNoteForm extends FormBase {
  constructor() {
    super();
    const cards = inject(BusinessCardService);
    this.service.set(cards);
    this.submitFn.set(operationOf(cards, 'setNote'));
  }
}
