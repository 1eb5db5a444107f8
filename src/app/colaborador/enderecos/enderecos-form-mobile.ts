import { Component, computed, inject } from '@angular/core';
import { Validators } from '@angular/forms';
import { TourStep } from '@core/tour/tour-step';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { followAnswer } from '@framework/records/follow-answer';
import { LookUp } from '@framework/records/look-up';
import { RecordField } from '@framework/records/record-field';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordProof } from '@framework/records/record-proof';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { GeoLookupService } from '@framework/lookups/geo/geo-lookup-service';
import type { Country, PostalCode } from '@framework/lookups/geo/places';
import { switchControl } from '@framework/view-config/switched-fields';
import { unlessStored } from '@framework/view-config/validation/field-validators';
import { EmployeeRecordFormBase } from '../bases/employee-record-form-base';
import type { AddressesRecord } from './addresses-record';
import { AddressesService } from './addresses-service';

const EMAILS = ['emailProf', 'emailPessoal'];
const BY_EMAIL = 'S';
const codeOf = (country: unknown) => asText(fieldOf(country, 'ID'));

@Component({
  selector: 'enderecos-form-mobile',
  imports: [RecordField, RecordHeading, RecordProof, RecordSaveState, RecordScreen, TourStep],
  templateUrl: './enderecos-form-mobile.html',
})
export class EnderecosFormMobile extends EmployeeRecordFormBase<AddressesRecord> {
  readonly #geo = inject(GeoLookupService);

  override service = inject(AddressesService);

  protected readonly countries = new LookUp<Country>({
    code: 'ID',
    text: 'NAME',
    read: this.#geo.getPaises,
  });
  protected readonly codes = {
    corresp: this.#postalCodes(),
    recibo: this.#postalCodes(),
    resid: this.#postalCodes(),
  };

  /** The document password shows only while the payslip goes by e-mail. */
  protected readonly byEmail = computed(() => this.getDomainValue('reciboEmail') === BY_EMAIL);

  override childInit(): void {
    const { controls } = this.form();
    for (const key of EMAILS) controls[key]?.addValidators(unlessStored(Validators.email));
    // Disables the hidden document password: it isn't required then, and a save sends the stored
    // one.
    controls['reciboEmail']?.valueChanges.subscribe((choice) =>
      switchControl(controls['docPassword'], fieldOf(choice, 'value') === BY_EMAIL, {
        emitEvent: false,
      }),
    );
  }

  override setInitialValueCheck(): void {
    const { controls } = this.form();
    for (const address of ['Corresp', 'Recibo', 'Resid'] as const) {
      const [countryKey, codeKey] = [`pais${address}`, `codigoPost${address}`] as const;
      const country = controls[countryKey];
      const currentValue = this.currentValueOf(
        codeKey,
        (it) => codeOf(it[countryKey]) === codeOf(country.value),
      );
      // Only if a country is stored: adding a missing one must not clear the postal code.
      if (country?.value) {
        followAnswer(country, () => codeOf(country.value), controls[codeKey], currentValue);
      }
    }
    super.setInitialValueCheck();
  }

  /** An empty e-mail never keeps the user from saving, even where the view requires one. */
  override isFormDirty(): void {
    super.isFormDirty();
    for (const email of EMAILS.map((key) => this.form().get(key))) {
      if (email?.errors && !email.value) email.setErrors(null);
    }
  }

  /**
   * Keeps only the two properties that the record's own value has. Otherwise, choosing the stored
   * value again would count as a change.
   */
  isrecibeEmail({ value, meaning }: DomainValue): void {
    this.form().get('reciboEmail')?.setValue({ value, meaning });
  }

  #postalCodes(): LookUp<PostalCode> {
    return new LookUp<PostalCode>({
      code: 'CD_POSTAL',
      text: 'LOCALIDADE',
      show: this.#geo.displayCodigosPostaisFn,
      filter: this.#geo.filterCodigosPostais,
      search: (text) => (text.length > 3 ? this.#geo.getCodigosPostais(text, 10) : undefined),
    });
  }
}
