import { Component, inject, input, type OnInit } from '@angular/core';
import { asValueAccessor, RequestSelect, SELECT_PIECES } from '../frame/request-select';
import {
  AbsenceTypeOption,
  DEFAULT_ABSENCE_TYPE,
  type AbsenceCodeOption,
  type AbsenceTypeRecord,
} from './absence-request';
import { AbsencesService } from './absences-service';

let typeSelects = 0;

@Component({
  selector: 'absence-type-select',
  imports: [SELECT_PIECES],
  templateUrl: '../frame/request-select.html',
  providers: [asValueAccessor(() => AbsenceTypeSelect)],
})
export class AbsenceTypeSelect extends RequestSelect<AbsenceTypeOption> implements OnInit {
  /** The request for the types, if the form has sent it before this select is rendered. */
  readonly readAhead = input<Promise<AbsenceTypeRecord[]>>();

  readonly identifier = `form-select-${typeSelects++}`;
  readonly #service = inject(AbsencesService);

  ngOnInit(): void {
    this.load(this.readAhead());
  }

  protected override load(read = this.#service.getTipoAusencia()): void {
    void this.offer(
      read.then((types) => types.map((type) => new AbsenceTypeOption(type))),
      (types) => types.find(({ id }) => id === DEFAULT_ABSENCE_TYPE) ?? types[0],
    );
  }

  protected keyOf({ id }: AbsenceTypeOption): string {
    return id;
  }
}

// Public API: organisations' own screens use these.

let codeSelects = 0;

/** Offers the codes that the server has sent with a type. */
@Component({
  selector: 'absence-code-select',
  imports: [SELECT_PIECES],
  templateUrl: '../frame/request-select.html',
  providers: [asValueAccessor(() => AbsenceCodeSelect)],
})
export class AbsenceCodeSelect extends RequestSelect<AbsenceCodeOption> {
  readonly provider = input<AbsenceTypeOption>();

  readonly identifier = `form-select-${codeSelects++}`;

  protected override options(): readonly AbsenceCodeOption[] {
    return this.provider()?.codigos ?? this.loadedOptions();
  }

  protected keyOf({ ID }: AbsenceCodeOption): string {
    return ID;
  }
}
