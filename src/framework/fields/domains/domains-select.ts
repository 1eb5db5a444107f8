import { Component } from '@angular/core';
import { isRecord } from '@core/is-record';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { UnreadList } from '@framework/screens/unread-list';
import { SelectBox } from '../choice/select-box';
import { DomainChoice } from './domain-choice';

@Component({
  selector: 'kel-ng-ui-domains-select',
  imports: [SelectBox, UnreadList],
  template: `
    <kel-select-box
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
export class KelNgUiDomainsSelect extends DomainChoice {
  /** Compares codes, since the control's value may be another object. A bare code never matches. */
  protected readonly sameCode = (entry: DomainValue, value: unknown) =>
    isRecord(value) && String(entry.value) === String(value['value']);
}
