import { Component, computed, inject } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import type { WfmDocument } from '@framework/files/wfm-document';
import { CardDialog } from '@framework/records/card-dialog';
import { startAnewWith } from '@framework/records/follow-answer';
import { byStart, LookUp } from '@framework/records/look-up';
import { RecordField } from '@framework/records/record-field';
import { RecordFiles } from '@framework/records/record-files';
import { RecordScreen } from '@framework/records/record-screen';
import { requireDescription } from '@framework/records/require-description';
import { CardDialogBase } from '@framework/screens/bases/card-dialog-base';
import type { Described } from '@framework/records/record-fields';
import { HouseholdMember } from './household-member';
import { HouseholdService } from './household-service';

const COUNTS_FOR_TAX = 'S';
const ALLOWANCE_APPLIES = 'A';

/** Proposes a new household member, or a change to one. */
@Component({
  selector: 'agregado-add-dialog',
  imports: [CardDialog, RecordField, RecordFiles, RecordScreen, TourStep],
  templateUrl: './agregado-add-dialog.html',
})
export class AgregadoAddDialog extends CardDialogBase<HouseholdMember> {
  override service = inject(HouseholdService);
  override type = HouseholdMember;
  override hasPreviousVal = !!this.data.card;

  readonly maxDate = new Date();
  readonly isSubEscVisi = computed(() => this.getDomainValue('afectaIrs') === COUNTS_FOR_TAX);
  readonly isTpPagSubEscVisi = computed(
    () => this.getDomainValue('statusSesc') === ALLOWANCE_APPLIES,
  );

  protected readonly tipoSeguradoVals = new LookUp<Described>({
    code: 'id',
    text: 'descricao',
    read: this.service.getTiposSegurado,
  });
  protected readonly nivelEscolarFiltered = new LookUp<Described>({
    code: 'id',
    text: 'descricao',
    filter: byStart('descricao'),
    read: this.service.getNiveisEscolares,
  });

  override childInit(): void {
    // The gender of a new member defaults to female: clear it if the user can't see the field.
    if (!this.isEditMode() && !this.isViewVisible('genero')) this.content().genero = {};
    this.editLabel = `${this.labelText('edit')} ${this.data.card.nome}`;
    this.generateLabels();
  }

  override setInitialValueCheck(): void {
    // The file field would turn "" into [] later, and that must not count as a change by the user.
    this.form().patchValue({ docComprovSesc: this.data.card.docComprovSesc || [] });
    this.#followTax();
    super.setInitialValueCheck();
    requireDescription(this);
    void this.tipoSeguradoVals.load();
    void this.nivelEscolarFiltered.load();
  }

  /** The school-allowance fields that don't apply: they're hidden, and must not block saving. */
  override unchecked(): string[] {
    const hidden = this.isSubEscVisi() ? [] : ['statusSesc'];
    return this.isTpPagSubEscVisi() ? hidden : [...hidden, 'tpPagSesc'];
  }

  override manageDates(): void {
    this.makeDates('dataNascimento', 'dataIni', 'dataFim');
  }

  /** Fills in the proof's description from its documents, since the member's record lacks it. */
  protected takeDescription(documents: WfmDocument[]): void {
    const description = this.form().get('fileDesc');
    if (description?.pristine) description.setValue(documents.at(-1)?.description ?? '');
  }

  /** Clears the school allowance's state and payment type once they no longer apply. */
  #followTax(): void {
    const form = this.form();
    const { statusSesc, tpPagSesc } = form.controls;
    const tax = () => this.getDomainValue('afectaIrs');
    const state = () => this.getDomainValue('statusSesc');
    startAnewWith(form, tax, statusSesc, () => (tax() === COUNTS_FOR_TAX ? statusSesc.value : {}));
    startAnewWith(
      form,
      () => `${tax()} ${state()}`,
      tpPagSesc,
      () => (state() === ALLOWANCE_APPLIES ? tpPagSesc.value : {}),
    );
  }
}
