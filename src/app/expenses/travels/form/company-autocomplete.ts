import { Component, inject, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { ViewField } from '@framework/fields/view-field/view-field';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { isLocked } from '@framework/view-config/switched-fields';
import { CompanyLookupService } from '../company-lookup-service';

/** Chooses one of the organisation's companies. The control's value is the whole record. */
@Component({
  selector: 'empresas-autocomplete',
  imports: [KelNgUiAutocomplete, ViewField],
  template: `
    @if (isLocked(controller())) {
      <view-field [label]="label()" [value]="displayFn(controller().value)" />
    } @else {
      <kel-ng-ui-autocomplete
        filterMode="service"
        valueValidator="ID"
        descValidator="DESCRIPTION"
        showClearBtn
        [controller]="controller()"
        [label]="label()"
        [required]="required()"
        [getValues]="search"
        [showFunction]="displayFn"
      />
    }
  `,
})
export class CompanyAutocomplete {
  readonly label = input('', { transform: asText });
  readonly required = input(false);
  readonly controller = input.required<AbstractControl>();

  readonly service = inject(CompanyLookupService);
  readonly displayFn = (company: unknown) =>
    asText(fieldOf(company, 'DESCRIPTION') || fieldOf(company, 'ID') || company);

  protected readonly isLocked = isLocked;
  protected readonly search = (value: unknown) => this.service.getEmpresas(value);
}
