import dayjs from 'dayjs';
import { multipart } from '@core/http/multipart';
import { ISO_MASK } from '@framework/values/date-formats';
import { asText } from '@framework/values/texts';
import { compactDay, formatDay } from '../markings/server-day';

const SLASHED = 'YYYY/MM/DD';

type Id = string | number;

/** An employee's availability for extra work or the on-call roster, with the server's names. */
export class AvailabilityRecord {
  declare id?: Id;
  declare nre?: Id;
  declare nome?: string;
  declare param_desc?: string;
  declare available_type?: string;
  declare available_type_desc?: string;
  declare avail_grp_id?: Id;
  declare group_desc?: string;
  declare time_start?: string;
  declare time_end?: string;
  declare status_desc?: string;
  declare rej_record?: string;
  declare rej_record_desc?: string;
  declare created_by?: string;
  declare created_date?: string;
  declare modified_by?: string;
  declare modified_date?: string;

  constructor(
    public avail_param_id?: Id,
    public date_time_start?: string,
    public date_time_end?: string,
    public status?: string,
    public reason?: string,
    public dt_reason?: string,
    public obs?: string,
  ) {}
}

export interface AvailabilityRule {
  id: Id;
  description: string;
  code: string;
}

export interface AvailableEmployee {
  CAD_NRE_EMPLOYEE: Id;
  CAD_NRE_EMPLOYEE_NOME_COMP: string;
}

/**
 * One record as a form edits it. Its days start as texts, and the form may turn them into dates.
 */
export class AvailabilityForm {
  id: Id;
  availParamId?: AvailabilityRule;
  dateTimeStart: unknown;
  dateTimeEnd: unknown;
  reason: string;
  dtReason: unknown;
  obs: string;
  colaboradores: AvailableEmployee[];
  horaInicio?: string;
  horaFim?: string;

  constructor(record: AvailabilityRecord = {}) {
    const rule = record.avail_param_id;
    this.id = record.id ?? '';
    if (rule) this.availParamId = { id: rule, description: '', code: '' };
    this.dateTimeStart = formatDay(record.date_time_start ?? dayjs(), ISO_MASK);
    this.dateTimeEnd = formatDay(record.date_time_end ?? dayjs(), ISO_MASK);
    this.reason = record.reason ?? '';
    this.dtReason = record.dt_reason ?? '';
    this.obs = record.obs ?? '';
    this.colaboradores = [
      { CAD_NRE_EMPLOYEE: record.nre ?? '', CAD_NRE_EMPLOYEE_NOME_COMP: record.nome ?? '' },
    ];
  }

  toJsonData(): object {
    const employees = this.#employees();
    return {
      id: this.id || '',
      ...(employees.length > 0 && { colaboradores: employees }),
      ...this.#subject(),
      timeStart: asText(this.horaInicio),
      timeEnd: asText(this.horaFim),
      dtReason: formatDay(this.dtReason, ISO_MASK),
      obs: asText(this.obs),
    };
  }

  #employees(): Id[] {
    return this.colaboradores.map((row) => row.CAD_NRE_EMPLOYEE);
  }

  #subject() {
    return {
      availParamId: asText(this.availParamId?.id),
      dateStart: formatDay(this.dateTimeStart, SLASHED),
      dateEnd: formatDay(this.dateTimeEnd, SLASHED),
      reason: asText(this.reason),
    };
  }

  // Public API: organisations' own screens use these.

  toData(): FormData {
    return multipart({
      id: this.id || '',
      parrCadNre: this.#employees(),
      ...this.#subject(),
      dtReason: formatDay(this.dtReason || dayjs(), ISO_MASK),
      obs: this.obs,
    });
  }
}

/** Records that are grouped, rejected or deleted together. */
export class AvailabilityList {
  readonly lista: Pick<AvailabilityRecord, 'id'>[];

  constructor(records: readonly Pick<AvailabilityRecord, 'id'>[] = []) {
    this.lista = [...records];
  }

  toIdsData(): { recordIds: string[] } {
    return { recordIds: this.lista.map(({ id }) => asText(id)) };
  }

  // Public API: organisations' own screens use these.

  toIdsDataGroup(desc: string | undefined, availType: string): object {
    const today = dayjs();
    return {
      ...this.toIdsData(),
      date: today.format(SLASHED),
      desc: desc || `${availType}_${compactDay(today)}`,
      availType,
      status: 'P',
    };
  }
}
