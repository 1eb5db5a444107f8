import { signal } from '@angular/core';
import { FormControl } from '@angular/forms';
import { multipart, type Parts } from '@core/http/multipart';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { maskedDay, type Day, type Sent } from '../frame/request-rows';

export interface TaskRecord {
  ID: string;
  CODE?: string;
  FULL_DESC?: string;
}

export interface QualifierRecord {
  ID: string;
  LABEL?: string;
  STRUCT_GROUPS_TYPES_ID?: string;
  group_father_id?: string;
  /** The qualifier whose chosen value decides this one's list. */
  PARENT_ID?: string;
  REQUIRED?: string;
}

export interface QualifierValue {
  ID: string;
  VALUE?: string;
}

/**
 * One qualifier of a row's task. Its control isn't part of the form, so its errors never prevent a
 * save.
 */
export class TaskQualifierField {
  /** `undefined` until the values have first loaded. */
  readonly valores = signal<QualifierValue[] | undefined>(undefined);
  readonly controller = new FormControl<QualifierValue | ''>('');
  /** The id of the parent's value, which decides `valores`. Missing until it's known. */
  parentValueId?: string;
  parent?: TaskQualifierField;
  isRequired = false;
  /** The value that the user has chosen. Each new list that contains it selects it again. */
  userChoiceId?: string;

  constructor(
    readonly qualificador: QualifierRecord,
    values: QualifierValue[] | undefined,
    readonly index: number,
  ) {
    if (values) this.offer(values);
    this.parentValueId = asText(qualificador.group_father_id) || undefined;
  }

  /**
   * Shows new values. Selects the user's choice if it is among them, and otherwise the first value.
   */
  offer(values: QualifierValue[]): void {
    this.valores.set(values);
    this.isRequired ||= this.qualificador.REQUIRED === 'Y' && values.length > 0;
    const own = values.find(({ ID }) => asText(ID) === this.userChoiceId);
    this.controller.reset(own ?? values[0] ?? '', { emitEvent: false });
  }

  chosenId(): string {
    return asText(fieldOf(this.controller.value, 'ID'));
  }

  isBelow(other: TaskQualifierField): boolean {
    return this === other || !!this.parent?.isBelow(other);
  }
}

export class TaskRequestItem {
  constructor(
    public tarefas: TaskRecord | '' = '',
    public dataInicio: Day = '',
    public dataFim: Day = '',
    public horaInicio = '',
    public horaFim = '',
    public horasImputaveis = '',
    public desdobraRegisto: DomainValue | '' = '',
    public observacoes = '',
    public qualificadores: TaskQualifierField[] = [],
    public upload: File[] = [],
    public fileDesc = '',
  ) {}
}

export class TaskRequest {
  id: string | number = '';

  constructor(public eventos: Sent<TaskRequestItem>[] = []) {}

  toData(employee: string): FormData {
    return multipart(...this.eventos.flatMap((row) => partsOf(row, employee)));
  }
}

function partsOf(row: Sent<TaskRequestItem>, employee: string): Parts[] {
  const pairs = (row.qualificadores || [])
    .filter((field) => field.chosenId())
    .map((field) => ({ parr_task_param_id: field.qualificador.ID, parr_qual: field.chosenId() }));
  return [
    {
      parr_cad_nre: employee,
      parr_task_id: asText(fieldOf(row.tarefas, 'ID')),
      parr_date_start: maskedDay(row.dataInicio),
      parr_date_end: maskedDay(row.dataFim),
      parr_time_start: row.horaInicio,
      parr_time_end: row.horaFim,
      parr_nr_min_imput: row.horasImputaveis,
      parr_obs: row.observacoes,
      parr_desdobr: asText(fieldOf(row.desdobraRegisto, 'value')),
      parr_desc_doc: row.fileDesc,
      parr_doc: row.upload || [],
    },
    ...pairs,
    { parr_nr_qualif: pairs.length },
  ];
}
