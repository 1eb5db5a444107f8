import { Component, inject, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { startWith } from 'rxjs';
import { isRecord } from '@core/is-record';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { whileBound } from '@framework/fields/control-binding';
import { ControlInput } from '@framework/fields/field-input';
import { asText } from '@framework/values/texts';
import { RowOptions } from '../frame/row-options';
import type { AllocationAccount } from './extra-work-request';
import { ExtraWorkService } from './extra-work-service';

/**
 * Searches the accounts with each change of its value, and takes the only one that it finds: at the
 * start, or once the user has left the text that found it.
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
      [displayFn]="textOf"
    />
  `,
})
export class AllocationAccountsAuto extends ControlInput {
  readonly classCss = input('');

  protected readonly accounts = new RowOptions<AllocationAccount>();
  protected readonly textOf = (account: AllocationAccount) => account.VALUE;

  readonly #service = inject(ExtraWorkService);

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      const changes = control.valueChanges.pipe(startWith(control.value));
      return changes.subscribe(() => void this.#search(control));
    });
  }

  async #search(control: AbstractControl): Promise<void> {
    const value: unknown = control.value;
    const [text, id] = isRecord(value)
      ? [asText(value['VALUE']), asText(value['ID'])]
      : [asText(value), ''];
    const read = () => this.#service.getAllocationAccounts(text, id);
    if (!(await this.accounts.search('', id || text, read)) || this.accounts.failed()) return;
    const [only, ...others] = this.accounts.offered();
    if (!only && isRecord(control.value)) control.setValue('');
    else if (only && !others.length && (id || (!text && control.pristine))) control.setValue(only);
  }
}
