import { Component, inject } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import { followAnswer, startAnewWith } from '@framework/records/follow-answer';
import { LookUp } from '@framework/records/look-up';
import { RecordField } from '@framework/records/record-field';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordProof } from '@framework/records/record-proof';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { GeoLookupService } from '@framework/lookups/geo/geo-lookup-service';
import type { Country, District, Municipality, Parish } from '@framework/lookups/geo/places';
import { switchControl } from '@framework/view-config/switched-fields';
import { EmployeeRecordFormBase } from '../bases/employee-record-form-base';
import type { Described } from '@framework/records/record-fields';
import type { IdentificationRecord } from './identification-record';
import { IdentificationService } from './identification-service';
import { QualificationsService } from './qualifications-service';

/** The place of birth, each level within the one before. */
const LEVELS = ['pais', 'distrito', 'concelho', 'freguesia'] as const;
type Level = (typeof LEVELS)[number];

@Component({
  selector: 'identificacao-form-mobile',
  imports: [RecordField, RecordHeading, RecordProof, RecordSaveState, RecordScreen, TourStep],
  templateUrl: './identificacao-form-mobile.html',
})
export class IdentificacaoFormMobile extends EmployeeRecordFormBase<IdentificationRecord> {
  readonly #geo = inject(GeoLookupService);
  readonly #qualifications = inject(QualificationsService);

  override service = inject(IdentificationService);
  readonly maxDate = new Date();

  protected readonly qualifications = new LookUp<Described>({
    code: 'id',
    text: 'descricao',
    read: () => this.#qualifications.getHabilitacoes(),
  });

  protected readonly places = {
    pais: new LookUp<Country>({ code: 'ID', text: 'NAME', read: this.#geo.getPaises }),
    distrito: new LookUp<District>({
      code: 'CD_DISTR',
      text: 'DS_DISTR',
      read: this.#geo.getDistritos,
    }),
    concelho: new LookUp<Municipality>({
      code: 'CD_CONC',
      text: 'DS_CONC',
      scope: () => this.#codeOf('distrito'),
      read: async () => {
        const district = this.#codeOf('distrito');
        return district ? this.#geo.getConcelhos(district) : [];
      },
    }),
    freguesia: new LookUp<Parish>({
      code: 'CD_FREG',
      text: 'DS_COMP',
      scope: () => `${this.#codeOf('distrito')} ${this.#codeOf('concelho')}`,
      read: async () => {
        const [district, municipality] = [this.#codeOf('distrito'), this.#codeOf('concelho')];
        return district && municipality ? this.#geo.getFreguesias(district, municipality) : [];
      },
    }),
  };

  override setInitialValueCheck(): void {
    super.setInitialValueCheck();
    const { controls } = this.form();
    for (const [index, level] of LEVELS.slice(1).entries()) {
      const above = LEVELS.slice(0, index + 1);
      const codesIn = (values: Partial<Record<Level, unknown>>) =>
        above.map((it) => this.#codeIn(values[it], it)).join(' ');
      const codes = () => codesIn(this.form().getRawValue());
      const currentValue = this.currentValueOf(level, (record) => codesIn(record) === codes());
      startAnewWith(this.form(), codes, controls[level], currentValue);
      controls[above[index]]?.valueChanges.subscribe(() => this.paisChange());
    }
    const status = () => this.getDomainValue('estadoCivil');
    const currentValue = this.currentValueOf(
      'dataEstadoCivil',
      ({ estadoCivil }) => fieldOf(estadoCivil, 'value') === status(),
    );
    followAnswer(this.form(), status, controls['dataEstadoCivil'], currentValue);
  }

  isPt(): boolean {
    return this.form().get('pais')?.value?.ALPHA_2 === 'PT';
  }

  /**
   * Enables or disables the levels below the country. They apply only to Portugal, and each needs a
   * choice at the level above it.
   */
  paisChange(): void {
    for (const [index, level] of LEVELS.slice(1).entries()) {
      const above = LEVELS[index];
      const isOpen = this.isPt() && (above === 'pais' || !!this.#codeOf(above));
      switchControl(this.form().get(level), isOpen, { emitEvent: false, leaves: 'empty' });
    }
  }

  override manageDates(): void {
    this.makeDates('dataEstadoCivil', 'dataNascimento');
  }

  #codeOf(level: Level): string {
    return this.#codeIn(this.form().get(level)?.value, level);
  }

  #codeIn(place: unknown, level: Level): string {
    // A stored country may come without its id, so use its code.
    return asText(fieldOf(place, level === 'pais' ? 'ALPHA_2' : this.places[level].source.code));
  }
}
