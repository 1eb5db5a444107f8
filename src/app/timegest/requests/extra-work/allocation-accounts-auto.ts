import { Component, inject, input } from '@angular/core';
import { isRecord } from '@core/is-record';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { Suggestions } from '@framework/fields/autocomplete/suggestions';
import { whileBound } from '@framework/fields/control-binding';
import { ControlInput } from '@framework/fields/field-input';
import { asText } from '@framework/values/texts';
import type { AllocationAccount } from './extra-work-request';
import { ExtraWorkService } from './extra-work-service';

/**
 * Searches for accounts when the form opens, for each typed text, and after each choice. A single
 * result is chosen automatically: when the form opens, or when the user leaves the field after
 * typing.
 */
@Component({
  selector: 'allocation-accounts-auto',
  imports: [KelNgUiAutocomplete],
  template: `
    <kel-ng-ui-autocomplete
      valueValidator="ID"
      descValidator="VALUE"
      [class]="classCss()"
      [id]="id()"
      [controller]="controller()"
      [label]="label()"
      [required]="required()"
      takesOnly
      showClearBtn
      [source]="accounts"
      [showFunction]="textOf"
    />
  `,
})
export class AllocationAccountsAuto extends ControlInput {
  readonly classCss = input('');

  protected readonly accounts = new Suggestions<AllocationAccount>({
    read: async (value) => {
      const [text, id] = isRecord(value) ? [value['VALUE'], value['ID']] : [value];
      const found = await this.#service.getAllocationAccounts(asText(text), asText(id));
      // The chosen account no longer exists.
      if (id && !found.length && this.controller().value === value) this.controller().setValue('');
      return found;
    },
  });
  protected readonly textOf = (account: AllocationAccount) => account.VALUE;

  readonly #service = inject(ExtraWorkService);

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      void this.accounts.ask(control.value);
      return { unsubscribe: () => this.accounts.drop() };
    });
  }
}
