import { Component } from '@angular/core';
import { asText } from '@framework/values/texts';
import { approvalAmount } from './approval-amount';
import { namedAlike, type CardLayout } from './card-layout';
import { RequestCard, RequestCardBase } from './request-card';

const spaced = (...parts: unknown[]) => parts.map(asText).join(' ').trim();

@Component({
  selector: 'advancedCard',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class AdvancedCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      // Here `NRE` is the employee's name, not their number.
      title: 'NRE',
      subtitle: 'CAD_NRE',
      fields: [
        { key: 'reference', field: 'REFERENCE' },
        { key: 'dataInicio', field: 'DATE_ADV' },
        { key: 'dataFim', field: 'DATE_ADV_END' },
        { key: 'value', field: 'VALUE', text: (it) => spaced(it['VALUE'], it['MOEDA']) },
        { key: 'type', field: 'TYPE' },
        { key: 'division', field: 'DIVISION' },
      ],
    };
  }
}

/** One line of an expense report. */
@Component({
  selector: 'app-expense-card',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class ExpenseCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      icon: 'receipt',
      title: 'TYPE',
      subtitle: (line) => spaced(approvalAmount(line['VALUE']), line['CURRENCY_REF']),
      fields: [
        { key: 'REJ_LINE', domain: 'YES_NO' },
        ...namedAlike('D_START', 'D_END', 'AMOUNT', 'PROJECT_DESC', 'COST_CENTER_DESC'),
        { key: 'REJ_WF', domain: 'YES_NO' },
      ],
    };
  }
}
