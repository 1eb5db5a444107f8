import { Component, inject, input, signal, viewChild, type TemplateRef } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { onePer } from '@core/one-per';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { Suggestions } from '@framework/fields/autocomplete/suggestions';
import { SelectBox } from '@framework/fields/choice/select-box';
import { startAnewWith } from '@framework/records/follow-answer';
import { requireDescription } from '@framework/records/require-description';
import { operationOf } from '@framework/screens/bases/call-service';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { isLocked } from '@framework/view-config/switched-fields';
import { RequestDocuments } from '../frame/request-documents';
import { RequestForm } from '../frame/request-form';
import { RequestMarkings } from '../frame/request-markings';
import { ROW_PIECES } from '../frame/request-row';
import { maskedDay, type Period } from '../frame/request-rows';
import { UnreadList } from '@framework/screens/unread-list';
import { HolidaysService, type HolidayDay } from '../holidays/holidays-service';
import {
  AbsenceRequest,
  AbsenceRequestItem,
  DEFAULT_ABSENCE_TYPE,
  FROM_HOLIDAYS,
  type AbsenceCodeRecord,
} from './absence-request';
import { AbsenceTypeSelect } from './absence-selects';
import { AbsencesJustifiable } from './absences-justifiable';
import { AbsencesService } from './absences-service';

const typeOf = (row: FormGroup) =>
  asText(fieldOf(row.get('tipoAusencia')?.value, 'id')) || DEFAULT_ABSENCE_TYPE;

const inHours = (row: FormGroup) => fieldOf(row.get('codigo')?.value, 'UNIDADE') === 'H';

/** A chosen code is searched by its short description, a typed text as it is. */
function searchTextOf(code: unknown): string {
  if (fieldOf(code, 'CODE')) return asText(fieldOf(code, 'SHORT_DESCRIPTION'));
  return typeof code === 'string' ? code : '';
}

/** The form to request absences, or to justify the recorded one whose `id` is in `data`. */
@Component({
  selector: 'add-absence',
  imports: [
    AbsencesJustifiable,
    AbsenceTypeSelect,
    KelNgUiAutocomplete,
    ReactiveFormsModule,
    RequestDocuments,
    RequestMarkings,
    ROW_PIECES,
    SelectBox,
    UnreadList,
  ],
  templateUrl: './add-absence.html',
})
export class AddAbsence extends RequestForm<AbsenceRequestItem, AbsenceRequest> {
  /** The maximum number of codes that a search returns. */
  readonly numRecordsAbs = input(100);

  override service = inject(AbsencesService);
  override updateFunc = operationOf(this.service, 'marcacaoAusenciasNormal');

  protected readonly listKey = 'ausencias';
  protected override readonly onlyIf = {
    horaInicio: inHours,
    horaFim: inHours,
    holidays: (row: FormGroup) => typeOf(row) === FROM_HOLIDAYS && this.mayBeFilled('holidays'),
  };
  protected readonly types = this.service.getTipoAusencia();
  protected readonly codesOf = onePer((row: FormGroup) => {
    const read = (code: unknown) =>
      this.service.getTipoAusenciaAC(typeOf(row), searchTextOf(code), this.numRecordsAbs());
    return new Suggestions<AbsenceCodeRecord>({ scope: () => typeOf(row), read });
  });
  protected readonly codeText = (code: AbsenceCodeRecord) => code.MEANING;
  protected readonly dayText = (day: HolidayDay) => day.DtStart;
  /**
   * The booked holidays to choose from: the first list that loads, for all rows. In a newer list,
   * the select wouldn't recognise the days that the user has already chosen.
   */
  protected readonly nextHolidays = signal<HolidayDay[] | undefined>(undefined);

  readonly #holidays = inject(HolidaysService);
  private readonly justifyAbsences = viewChild.required<TemplateRef<unknown>>('justifyAbsences');

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addAusencia');
    // Avoids an unhandled rejection. The selects show the failure once they are rendered.
    void this.types.catch(nothingIfUnread);
  }

  async filterAbs(search: string, row: FormGroup): Promise<void> {
    await this.codesOf(row).ask(search);
    this.handOver();
  }

  protected rowFor(period: Period): AbsenceRequestItem {
    return new AbsenceRequestItem(period);
  }

  protected requestOf(rows: AbsenceRequestItem[]): AbsenceRequest {
    return new AbsenceRequest(rows);
  }

  protected override waitsForList(): boolean {
    return true;
  }

  protected override finishRow(row: FormGroup): void {
    const { codigo, tipoAusencia } = row.controls;
    // The user must choose the code of a recorded absence again, unless the field is locked.
    if (!isLocked(codigo) || !fieldOf(codigo.value, 'ID')) codigo.setValue('');
    void this.filterAbs('', row);
    requireDescription(this, row, 'descricao');
    // Another type clears the code. But until the types have loaded, `typeOf` returns the default
    // type. So when that type is selected automatically, a code that the user has chosen stays.
    startAnewWith(tipoAusencia, () => typeOf(row), codigo);
    const readCodes = () => this.service.getTipoAusenciaAC(typeOf(row), '', this.numRecordsAbs());
    this.takeOnly(row, 'codigo', readCodes, () => typeOf(row));
    this.reads.follow(row, {
      owner: row,
      target: row.controls['holidays'],
      name: this.labelText('holidays'),
      about: () => this.onlyIf.holidays(row) && !this.nextHolidays(),
      read: () => this.#holidays.chgHolidaysAbsJson(row.get('dataInicio')?.value),
      use: ({ Holidays }) => {
        const days = Holidays.filter(({ DtStart }) => DtStart);
        const shown = days.map((day) => ({ ...day, DtStart: maskedDay(day.DT_START) }));
        this.nextHolidays.update((former) => former ?? shown);
      },
    });
  }

  /**
   * Lets the user confirm the absences that will be justified. If they can't be loaded, the request
   * is sent without asking.
   */
  protected override async prepareSending(isWanted: () => boolean): Promise<boolean> {
    if (!this.data().id) return true;
    const [row] = this.content().ausencias;
    const read = this.service.getJustifiableAbsences(
      row.dataInicio,
      row.horaInicio || '00:00',
      row.dataFim,
      row.horaFim || '23:59',
    );
    const content = await this.unlessOvertaken(firstValueFrom(read).catch(nothingIfUnread));
    if (!content?.length || !isWanted()) return true;
    const data = { mode: 'view', template: this.justifyAbsences(), id: '', content };
    const list = this.dialog.open(GenericFormDialogComponent, { data });
    return !!(await firstValueFrom(list.afterClosed(), { defaultValue: false }));
  }
}
