import { Component } from '@angular/core';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ContentViewBase } from '@framework/screens/bases/content-view-base';
import type { BusinessCard } from './business-card';

@Component({
  selector: 'example-view',
  imports: [RecordHeading, RecordScreen, RecordValue],
  template: `
    <div class="kel-sheets two-to-one" [recordScreen]="this">
      <section class="kel-card">
        <record-heading key="Titulo" />
        <record-value key="nome" />
        <record-value key="cargo" />
        <record-value key="email" />
        <record-value key="extensao" />
        <record-value key="fax" />
        <record-value key="escalao" />
        <record-value key="nota" />
      </section>
    </div>
  `,
})
export class ExampleView extends ContentViewBase<BusinessCard> {}
