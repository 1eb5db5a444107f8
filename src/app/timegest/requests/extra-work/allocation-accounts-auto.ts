import { Component, inject, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ReplaySubject, startWith } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { Latest } from '@core/latest';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { whileBound } from '@framework/fields/control-binding';
import { ControlInput } from '@framework/fields/field-input';
import { asText } from '@framework/values/texts';
import type { AllocationAccount } from './extra-work-request';
import { ExtraWorkService } from './extra-work-service';

const NOT_ASKED = '-1';

/** Searches the accounts with each change of its value, and takes the only one that it finds. */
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
      [listOfValues]="accounts"
      [showFunction]="textOf"
      [displayFn]="textOf"
    />
  `,
})
export class AllocationAccountsAuto extends ControlInput {
  readonly classCss = input('');

  protected readonly accounts = new ReplaySubject<AllocationAccount[]>(1);
  protected readonly textOf = (account: AllocationAccount) => account.VALUE;

  readonly #service = inject(ExtraWorkService);
  readonly #searches = new Latest();
  #lastKey = NOT_ASKED;

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      const following = control.valueChanges
        .pipe(startWith(control.value))
        .subscribe(() => void this.#search(control));
      following.add(() => this.#searches.drop());
      return following;
    });
  }

  async #search(control: AbstractControl): Promise<void> {
    const value: unknown = control.value;
    const [text, id] = isRecord(value)
      ? [asText(value['VALUE']), asText(value['ID'])]
      : [asText(value), ''];
    if ((id || text) === this.#lastKey) return;
    this.#lastKey = id || text;

    const isLatest = this.#searches.begin();
    const found = await this.#service.getAllocationAccounts(text, id).catch(nothingIfUnread);
    if (!isLatest()) return;
    this.accounts.next(found ?? []);
    // A lost connection says nothing about the chosen account.
    if (!found) this.#lastKey = NOT_ASKED;
    else if (found.length === 1) control.setValue(found[0]);
    else if (!found.length && isRecord(control.value)) control.setValue('');
  }
}
