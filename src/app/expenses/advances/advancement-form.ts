import { Component, computed, inject } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField, dateField } from '@framework/fields/field/field-records';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { accountOf, followAnswer } from '@framework/records/follow-answer';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { injectGoBack, injectGoBackAfterSave } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { TryAgain } from '@framework/screens/try-again';
import { asText } from '@framework/values/texts';
import { startAnew } from '@framework/view-config/proposals';
import { switchControl } from '@framework/view-config/switched-fields';
import type { ViewConfig } from '@framework/view-config/view-config';
import { BackButton } from '../back-button';
import { countryField, currencyField, divisionField } from '../common-fields';
import type { AllowanceItem, CountryRow } from '../expense-rows';
import { ExpensesService } from '../expenses-service';
import { changesOf, chosenRow, takeOnly } from '../form-controls';
import { AdvanceService } from './advance-service';
import { advanceTypeField, asksForAccount, takesNoAccount } from './advance-type-field';
import { Advancement } from './advancement';

const BANK_FIELDS = ['nib', 'iban', 'bicSwift'];

/** The request for a cash advance. */
@Component({
  selector: 'app-advancement-form',
  imports: [
    BackButton,
    KelNgUiField,
    KelNgUiPreloader,
    LoadState,
    RecordSaveState,
    RecordScreen,
    TryAgain,
  ],
  templateUrl: './advancement-form.html',
  styleUrl: '../form-page.scss',
})
export class AdvancementForm extends FormBase<Advancement> {
  readonly #expenses = inject(ExpensesService);
  readonly #country = chosenRow<CountryRow>(() => this.form().controls['country']);
  readonly #countryId = computed(() => asText(this.#country().ID));

  readonly goBack = injectGoBack();
  protected readonly fields = {
    advType: advanceTypeField(this.#expenses),
    advDataBegin: dateField('advDataBegin'),
    advDataEnd: dateField('advDataEnd', 'advDataBegin'),
    coin: currencyField('coin', this.#expenses),
    division: divisionField('division', this.#expenses),
    country: countryField('country', this.#expenses),
    costHelp: autoField<AllowanceItem>('costHelp', {
      code: 'ID',
      text: 'VALUE',
      scope: this.#countryId,
      search: (text) => this.#expenses.getHelpCosts(this.#countryId(), text),
    }),
  };

  protected readonly hiddenKeys = computed(() =>
    asksForAccount(this.form().get('advType')?.value) ? [] : BANK_FIELDS,
  );

  constructor() {
    super();
    const advances = inject(AdvanceService);
    this.viewName.set('FenwaExpenses_Advancement_Form');
    this.service.set(advances);
    this.submitFn.set(operationOf(advances, 'setAdvancement'));
    this.mode.set('insert');
    this.content.set(new Advancement());
    this.submitted.subscribe(injectGoBackAfterSave());
    // Hides the colleague picker. If the user picked someone now, the advance would still be for
    // the previous employee.
    inject(KelColaboradorService).hideColabAutocompleteVisble();
  }

  override async getViewConfig(): Promise<ViewConfig | undefined> {
    const view = super.getViewConfig();
    try {
      // If the currencies can't be read, the form still opens: their field requests them again.
      const currencies = this.#expenses.loadMoedas().catch(nothingIfUnread);
      await Promise.all([this.#expenses.loadUserConfig(), currencies]);
      return await view;
    } catch (failure) {
      this.buildSpec(await view);
      this.handleError(failure);
      return undefined;
    }
  }

  override setFormDefaultValues(): void {
    const { iban, bic_swift, user_div, user_currency } = this.#expenses.getUserConfig() ?? {};
    Object.assign(this.content(), {
      iban: asText(iban),
      bicSwift: asText(bic_swift),
      division: user_div?.id ? user_div : '',
      coin: user_currency?.id ? user_currency : '',
    });
    super.setFormDefaultValues();
  }

  override setInitialValueCheck(): void {
    const form = this.form();
    if (this.#expenses.getUserConfig()?.show_ac_auto === 'N') {
      for (const key of ['country', 'costHelp']) switchControl(form.get(key), false);
    }
    const { advType, nib, iban, bicSwift, costHelp } = form.controls;
    followAnswer(nib, () => accountOf(nib.value), iban);
    followAnswer(iban, () => accountOf(iban.value), bicSwift);
    takeOnly(this, this.fields.advType, advType);
    advType.valueChanges.subscribe((type) => switchControl(nib, !takesNoAccount(type)));
    changesOf(form, this.#countryId).subscribe((id) => {
      if (id) startAnew(costHelp);
      switchControl(costHelp, !!id);
    });
    super.setInitialValueCheck();
  }

  override unchecked(): readonly string[] {
    return this.hiddenKeys();
  }

  override onSubmitSuccess(reply: ApiResponse): void {
    const text = this.getLabel('submitSuccessMsg');
    super.onSubmitSuccess(text ? { ...reply, message: [text] } : reply);
  }
}
