import { Component } from '@angular/core';
import { isRecord } from '@core/is-record';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { UnreadList } from '@framework/screens/unread-list';
import { RadioGroup } from '../choice/radio-group';
import { DomainChoice } from './domain-choice';

@Component({
  selector: 'kel-ng-ui-domains-radio',
  imports: [RadioGroup, UnreadList],
  template: `
    <kel-radio-group
      [id]="id()"
      [name]="domainName()"
      [label]="label()"
      [controller]="controller()"
      [required]="required()"
      [items]="values()"
      [showFunction]="meaningOf"
      [compareFunction]="sameCode"
      [heldText]="heldText()"
      [marks]="marks()"
      (chosen)="report($event)"
    />
    @if (readFailed()) {
      <unread-list (again)="readAgain()" />
    }
  `,
})
export class KelNgUiDomainsRadio extends DomainChoice {
  protected readonly sameCode = (entry: DomainValue, value: unknown) =>
    String(entry.value) === String(isRecord(value) ? value['value'] : value);
}
