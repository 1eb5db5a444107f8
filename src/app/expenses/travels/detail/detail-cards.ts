import { Component } from '@angular/core';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { TravelLineRecord } from '../travel-rows';
import type { TravelDisplacementRecord } from '../travel-part-rows';

/** One leg on a travel's detail page. */
@Component({
  selector: 'deslocacoes-card-mobile',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    @let leg = content();
    <record-card
      icon="insert_drive_file"
      [recordScreen]="this"
      [heading]="leg.LOCATION_1 && leg.LOCATION_1 + '-' + (leg.LOCATION_2 ?? '')"
      [subheading]="leg.TYPE_DESC"
    >
      <record-value key="displacementsDataIni" [value]="leg.D_START" />
      <record-value key="displacementsDataFim" [value]="leg.D_END" />
      <record-value key="displacementsHoraIni" [value]="leg.H_START" />
      <record-value key="displacementsHoraFim" [value]="leg.H_END" />
      <record-value key="displacementsAlteracao" [value]="leg.OBS" />
    </record-card>
  `,
})
export class DisplacementRecordCard extends ReadCardBase<TravelDisplacementRecord> {}

/** One expense line on a travel's detail page. */
@Component({
  selector: 'pedidos-card-mobile',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    @let line = content();
    <record-card
      icon="insert_drive_file"
      [recordScreen]="this"
      [heading]="line.TYPE"
      [subheading]="line.REFERENCE"
    >
      <record-value key="expensesData" [value]="line.D_START" />
      <record-value key="expensesDia" [value]="line.WEEK_DAY" />
      <record-value key="expensesValue" [value]="line.VALUE" />
      <record-value key="expensesMoeda" [value]="line.CURRENCY_DESC" />
      <div class="alone"><record-value key="expenseMotivo" [value]="line.OBS" /></div>
      <record-value key="expenseProject" [value]="line.PROJECT_DESC" />
      <record-value key="expensesItinerario" [value]="line.ITINERARY_DESC" />
      <record-value key="expensesRejeitado" [value]="line.REJ_LINE" />
      <record-value key="expensesAlteracao" [value]="line.OBS" />
    </record-card>
  `,
  styles: '.alone { grid-column: 1 / -1 }',
})
export class RequestsCard extends ReadCardBase<TravelLineRecord> {}
