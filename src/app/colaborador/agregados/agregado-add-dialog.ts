import { Component, computed, inject } from '@angular/core';
import { distinctUntilChanged, map, skip, startWith } from 'rxjs';
import { TourStep } from '@core/tour/tour-step';
import type { WfmDocument } from '@framework/files/wfm-document';
import { CardDialog } from '@framework/records/card-dialog';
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
    // A new member begins as a woman, which somebody has to see.
    if (!this.isEditMode() && !this.isViewVisible('genero')) this.content().genero = {};
    this.editLabel = `${this.labelText('edit')} ${this.data.card.nome}`;
    this.generateLabels();
  }

  override setInitialValueCheck(): void {
    // The inputs would normalise these values by themselves, which must not count as a change by
    // the user.
    this.form().patchValue({ docComprovSesc: this.data.card.docComprovSesc || [] });
    this.#askOnlyWhen('afectaIrs', COUNTS_FOR_TAX, ['statusSesc', 'tpPagSesc']);
    this.#askOnlyWhen('statusSesc', ALLOWANCE_APPLIES, ['tpPagSesc']);
    super.setInitialValueCheck();
    requireDescription(this);
    void this.tipoSeguradoVals.load();
    void this.nivelEscolarFiltered.load();
  }

  override manageDates(): void {
    this.makeDates('dataNascimento', 'dataIni', 'dataFim');
  }

  /** A pending member comes without the description of its proof. */
  protected takeDescription(documents: WfmDocument[]): void {
    const description = this.form().get('fileDesc');
    if (description?.pristine) description.setValue(documents.at(-1)?.description ?? '');
  }

  /** The first of the fields shows with this code of `key`. Any other code hides and empties them. */
  #askOnlyWhen(key: string, code: string, fields: string[]): void {
    const form = this.form();
    const empty = (field: string) => form.get(field)?.setValue({ value: '' });
    // Only {}, a choice never made, fails "required": in a hidden field nobody could make it.
    if (this.getDomainValue(key) !== code)
      fields.filter((it) => !this.getDomainValue(it)).forEach(empty);
    form
      .get(key)
      ?.valueChanges.pipe(
        startWith(null),
        map(() => this.getDomainValue(key)),
        distinctUntilChanged(),
        skip(1),
      )
      .subscribe((chosen) => {
        if (chosen !== code) fields.forEach(empty);
        else if (!this.getDomainValue(fields[0])) form.get(fields[0])?.setValue({});
      });
  }
}
