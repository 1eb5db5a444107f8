import { Component, input } from '@angular/core';
import { UnreadList } from '@framework/screens/unread-list';
import { KelNgUiAutocomplete } from '../autocomplete/autocomplete';
import { asSwitch, type ItemText } from '../field-values';
import { DomainLookUp } from './domain-look-up';

@Component({
  selector: 'kel-ng-ui-domains-auto',
  imports: [KelNgUiAutocomplete, UnreadList],
  templateUrl: './domains-auto.html',
})
export class KelNgUiDomainsAuto extends DomainLookUp {
  readonly acceptInput = input(false, { transform: asSwitch('acceptInput') });
  readonly useAvatar = input(false, { transform: asSwitch('useAvatar') });
  readonly httpServer = input<unknown>('');
  readonly showClearBtn = input(false, { transform: asSwitch('showClearBtn') });
  readonly showPictureFunction = input<ItemText>();
  /** Has no effect: a domain value is always identified by its code. */
  readonly valueValidator = input<string>();
  /** Has no effect: typed text is always searched in the meaning. */
  readonly descValidator = input<string>();
}
