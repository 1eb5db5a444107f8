import { Component, inject, input } from '@angular/core';
import { Validators, type FormGroup } from '@angular/forms';
import { NEVER } from 'rxjs';
import { nothingIfUnread } from '@core/http/read-reply';
import { onePer } from '@core/one-per';
import { isRecord } from '@core/is-record';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { followAnswer, startAnewWith } from '@framework/records/follow-answer';
import { operationOf, type OperationName } from '@framework/screens/bases/call-service';
import { Suggestions } from '@framework/fields/autocomplete/suggestions';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { isLocked } from '@framework/view-config/switched-fields';
import { fieldValidators } from '@framework/view-config/validation/field-validators';
import { compactDay } from '../../markings/server-day';
import { RequestForm } from '../frame/request-form';
import { ROW_PIECES } from '../frame/request-row';
import { type Period } from '../frame/request-rows';
import { SchedulePeriods } from './schedule-periods';
import {
  ScheduleSwapItem,
  ScheduleSwapRequest,
  type FlexRuleRecord,
  type ScheduleRecord,
} from './schedule-swap-request';
import { ScheduleSwapService } from './schedule-swap-service';

const START = 'trocarHorarioDataInicio';
const TYPE = 'trocarHorarioTipo';

/** The text to search for: the chosen record's property `name`, or what the user has typed. */
const searchText = (value: unknown, name: string) => asText(isRecord(value) ? value[name] : value);

/**
 * The type that the user has chosen. "" if the field is locked, since it then only shows the
 * schedule's own type.
 */
function typeIn(row: FormGroup): string {
  const type = row.get(TYPE);
  return type && !isLocked(type) ? asText(fieldOf(type.value, 'value')) : '';
}

const joined = (...texts: unknown[]) => texts.map(asText).filter(Boolean).join(' - ');

@Component({
  selector: 'add-troca-horario',
  imports: [KelNgUiAutocomplete, ROW_PIECES, SchedulePeriods],
  templateUrl: './add-troca-horario.html',
})
export class AddTrocaHorario extends RequestForm<ScheduleSwapItem, ScheduleSwapRequest> {
  /* eslint-disable @angular-eslint/no-input-rename -- the base has plain members of these names */
  /** An organisation's own screen may send the request through another service and operation. */
  readonly hostService = input<object | undefined>(undefined, { alias: 'service' });
  readonly hostFunc = input<OperationName | undefined>(undefined, { alias: 'updateFunc' });
  /* eslint-enable @angular-eslint/no-input-rename */

  protected readonly listKey = 'horario';
  protected override readonly periodKeys = [START, 'trocarHorarioDataFim'] as const;
  protected override readonly onlyIf = {
    trocarHorarioPremio: () => this.mayBeFilled('trocarHorarioPremio'),
  };
  protected readonly schedulesOf = onePer((row: FormGroup) => {
    const day = () =>
      row.get(START)?.value || this.content().horario[this.rows().indexOf(row)]?.[START];
    // Offers nothing until day and type are known. They decide the list, so a schedule that was
    // chosen too early might be missing in it.
    const isEarly = () => !!row.get(START)?.invalid || this.reads.isPending(row.get(TYPE));
    return new Suggestions<ScheduleRecord>({
      scope: () => !isEarly() && `${compactDay(day())} ${typeIn(row)}`,
      read: (schedule) => {
        if (isEarly()) return NEVER;
        const text = searchText(schedule, 'Desc');
        return !row.get(START)?.invalid
          ? this.#swaps.getSchedules(this.employee, day(), typeIn(row), text)
          : undefined;
      },
    });
  });
  protected readonly rulesOf = onePer(
    (row: FormGroup) =>
      new Suggestions<FlexRuleRecord>({
        read: (rule) =>
          !row.get(START)?.invalid
            ? this.#swaps.getRegrasFlex(searchText(rule, 'DS_ABRV'))
            : undefined,
      }),
  );
  protected readonly scheduleText = ({ CdHor, Desc }: ScheduleRecord) => joined(CdHor, Desc);
  protected readonly ruleText = ({ CD_FLEX, DS_REDZ }: FlexRuleRecord) => joined(CD_FLEX, DS_REDZ);

  readonly #swaps = inject(ScheduleSwapService);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTrocaHorario');
  }

  override childInit(): void {
    this.service = this.hostService() ?? this.#swaps;
    this.updateFunc = this.hostFunc() ?? operationOf(this.#swaps, 'setTrocaHorario');
    super.childInit();
  }

  protected rowFor({ dataInicio, dataFim }: Period): ScheduleSwapItem {
    return new ScheduleSwapItem({ DATA_INICIO: dataInicio, DATA_FIM: dataFim, TROCA_PREMIO: 'N' });
  }

  protected requestOf(rows: ScheduleSwapItem[]): ScheduleSwapRequest {
    return new ScheduleSwapRequest(rows);
  }

  /** The dialog waits for the first list of flexibility rules before it shows the form. */
  protected override waitsForList(): boolean {
    return true;
  }

  protected override finishRow(row: FormGroup): void {
    const { trocarHorarioCodigo: schedule, [TYPE]: type } = row.controls;
    startAnewWith(row, () => `${compactDay(row.get(START)?.value)} ${typeIn(row)}`, schedule);
    const itsType = () => asText(fieldOf(schedule.value, 'Tipo'));
    followAnswer(schedule, itsType, type, () => ({ value: itsType() }));
    void this.schedulesOf(row).ask('');
    void this.rulesOf(row)
      .ask('')
      .then(() => this.handOver());
  }

  protected override setUpRules(row: FormGroup): void {
    // For these two numbers, the view's `minLength` is the lowest value, not a number of digits.
    for (const key of ['trocarHorarioMarcacoes', 'trocarHorarioMarcacoesMax']) {
      const { minLength, ...rule } = this.viewConfig()?.insert[key] ?? {};
      const lowest = Validators.min(Number(minLength) || 0);
      row.get(key)?.setValidators([...fieldValidators(rule), lowest]);
    }
  }

  /** Loads the current schedule of each row, since the server requires it in the request. */
  protected override async prepareSending(): Promise<boolean> {
    this.content().horarioFrom = [];
    const starts = this.content().horario.map((row) => row[START]);
    const reads = starts.map(async (start) =>
      start ? this.#swaps.getHorarioColab(this.employee, start) : undefined,
    );
    const current = await Promise.all(reads).catch(nothingIfUnread);
    if (!current) return false;
    if (!current.every(Boolean)) {
      this.tellFailure();
      return false;
    }
    this.content().horarioFrom = current.map(
      (schedule) =>
        new ScheduleSwapItem({ TIPO: asText(schedule?.Type), CODIGO: asText(schedule?.Code) }),
    );
    return true;
  }
}
