import { Component } from '@angular/core';
import { ClockingCard } from '@app/timegest/clocking/clocking-card';
import { RecordCards } from '@framework/records/record-cards';

/** Shows the clock-in card, which no other screen contains. */
@Component({
  selector: 'sample-clocking',
  imports: [ClockingCard, RecordCards],
  template: `
    <record-cards [empty]="false">
      <section class="kel-card">
        <h2 class="kel-card-title">{{ card.loaded() ? card.labelText('title') : '…' }}</h2>
        <marcacaoPonto #card />
      </section>
    </record-cards>
  `,
})
export class SampleClocking {}
