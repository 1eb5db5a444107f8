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
  /** Accepted and ignored: a domain value is known by its code. */
  readonly valueValidator = input<string>();
  /** Accepted and ignored: typed text is searched in the meaning. */
  readonly descValidator = input<string>();
}
