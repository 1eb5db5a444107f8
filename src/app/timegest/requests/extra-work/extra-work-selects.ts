import { Component, inject, input, type OnInit } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { startWith } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { whileBound } from '@framework/fields/control-binding';
import { FormReads, noneIfRefused } from '@framework/screens/bases/form-reads';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { startAnew } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';
import { asValueAccessor, RequestSelect, SELECT_PIECES } from '../frame/request-select';
import {
  EXTRA_WORK,
  ExtraWorkReasonOption,
  ExtraWorkTypeOption,
  HOUR_BANK,
} from './extra-work-request';
import { ExtraWorkService } from './extra-work-service';

// Both selects are in the same form, so their ids must differ.
let selects = 0;

@Component({
  selector: 'extrawork-type-select',
  imports: [SELECT_PIECES],
  templateUrl: '../frame/request-select.html',
  providers: [asValueAccessor(() => ExtraworkTypeSelect)],
})
export class ExtraworkTypeSelect extends RequestSelect<ExtraWorkTypeOption> implements OnInit {
  readonly identifier = `form-select-${selects++}`;
  readonly #service = inject(ExtraWorkService);

  ngOnInit(): void {
    this.load();
  }

  protected override load(): void {
    const read = this.#service.getTipoTrabalhoSuplementar().then((values) => {
      // An empty list means that it could not be loaded.
      if (!values.length) throw new ReadFailure('There are no types of extra work');
      return values.map((value) => new ExtraWorkTypeOption(value));
    });
    void this.offer(read, (types) => types.find(({ id }) => id === EXTRA_WORK));
  }

  protected keyOf({ id }: ExtraWorkTypeOption): string {
    return id;
  }
}

/** Offers the reasons for the row's type, and chooses the first one automatically. */
@Component({
  selector: 'extrawork-reason-select',
  imports: [SELECT_PIECES],
  templateUrl: '../frame/request-select.html',
  providers: [asValueAccessor(() => ExtraworkReasonSelect)],
})
export class ExtraworkReasonSelect extends RequestSelect<ExtraWorkReasonOption> {
  /** The row's type. Without it nothing is offered. */
  readonly type = input<AbstractControl | null>();

  readonly identifier = `form-select-${selects++}`;
  readonly #service = inject(ExtraWorkService);
  #typeId = '';

  constructor() {
    super();
    whileBound(this.type, (type) => {
      const changes = type?.valueChanges.pipe(startWith(type.value));
      return changes?.subscribe((value) => this.#follow(value)) ?? { unsubscribe() {} };
    });
  }

  protected override load(): void {
    const control = this.controller();
    const type = this.#typeId || this.defaultValue();
    const read = () => {
      const reasons = this.#service
        .getReasons(type)
        .then((records) =>
          records
            .map((reason) => new ExtraWorkReasonOption(reason))
            .filter(({ cdArtigo }) => type !== HOUR_BANK || !cdArtigo),
        );
      void this.offer(reasons, ([first]) => first);
      return control && isLocked(control) ? reasons.catch(noneIfRefused) : reasons;
    };
    // The form must not be sent before the reason has been chosen.
    const lookUp = { owner: this, target: control ?? this, name: this.label() };
    (control ? FormReads.of(control) : new FormReads()).ask(lookUp, read);
  }

  protected keyOf({ id }: ExtraWorkReasonOption): string {
    return id;
  }

  /**
   * The type select emits the same type again when its list has loaded. Only a new type matters.
   */
  #follow(type: unknown): void {
    const id = asText(fieldOf(type, 'id'));
    if (id === this.#typeId) return;
    this.#typeId = id;
    const control = this.controller();
    if (control && this.type()?.dirty) startAnew(control);
    this.load();
  }
}
