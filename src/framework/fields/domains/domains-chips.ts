import { Component, input } from '@angular/core';
import { UnreadList } from '@framework/screens/unread-list';
import { KelNgUiChipsAutocomplete } from '../chips/chips-autocomplete';
import { DomainLookUp } from './domain-look-up';

@Component({
  selector: 'kel-ng-ui-domains-chips',
  imports: [KelNgUiChipsAutocomplete, UnreadList],
  templateUrl: './domains-chips.html',
})
export class KelNgUiDomainsChips extends DomainLookUp {
  readonly selectedList = input<unknown[]>([]);
}
