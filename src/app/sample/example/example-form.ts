import { Component, inject } from '@angular/core';
import { RecordField } from '@framework/records/record-field';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import type { BusinessCard } from './business-card';
import { BusinessCardService } from './business-card-service';

@Component({
  selector: 'example-form',
  imports: [RecordField, RecordHeading, RecordSaveState, RecordScreen],
  template: `
    @if (loaded()) {
      <form class="kel-sheets two-to-one" [recordScreen]="this">
        <section class="kel-card">
          <record-heading key="Titulo" />
          <record-field key="nome" />
          <record-field key="cargo" />
          <record-field key="email" />
          <record-field key="extensao" />
          <record-field key="fax" />
          <record-field key="escalao" />
        </section>
        <record-save-state />
      </form>
    }
  `,
})
export class ExampleForm extends EditFormBase<BusinessCard> {
  override service = inject(BusinessCardService);
}
