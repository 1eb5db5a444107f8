import { Component } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import { FormBase } from '@framework/screens/bases/form-base';

@Component({
  selector: 'example-note-form',
  imports: [KelNgUiField],
  template: `
    @if (loaded()) {
      <kel-ng-ui-field
        id="nova-nota"
        [context]="this"
        [controller]="form().get('nota')"
        [field]="{ name: 'nota', type: 'textarea' }"
      />
    }
  `,
})
export class ExampleNoteForm extends FormBase {}
