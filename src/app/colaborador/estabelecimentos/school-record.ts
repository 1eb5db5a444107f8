import type { RecordList } from '../bases/record-list';
import { asReceived, date, datesSet, recordWith } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { type ServerRow } from '@core/http/read-reply';

export interface SchoolEstablishment {
  id: string;
  desc: string;
}

export type SchoolRecordList = RecordList<SchoolRecord>;

const FIELDS = {
  id: 'ID',
  nre: 'NRE',
  /** On a pending record: the id of the record that it changes, or "" for a new school. */
  initialId: asReceived('INITIAL_ID'),
  dataInicio: date('DT_INI'),
  dataFim: date('DT_FIM'),
};

/** A school that an employee attends or attended. */
export class SchoolRecord extends recordWith(FIELDS) {
  readonly isPrt = this.initialId !== undefined;
  estabelecimento?: SchoolEstablishment;
  removido = 'N';
  /** On a pending record in a list: the current record that it changes, or {} for a new one. */
  old?: SchoolRecord;

  constructor(row: ServerRow = {}) {
    super(row);
    const id = asText(row['ESTAB_ENSINO_ID']);
    if (id) this.estabelecimento = { id, desc: asText(row['ESTAB_DESC']) };
  }

  clone(): SchoolRecord {
    const { id, desc } = this.estabelecimento ?? {};
    return new SchoolRecord({ ...this.toRow(), ESTAB_ENSINO_ID: id, ESTAB_DESC: desc });
  }

  /** `pv_id` is the pending record's id, if any, and `pv_initial_id` that of the current one. */
  toData(): Record<string, string> {
    return {
      pv_id: this.isPrt ? this.id : '',
      pv_initial_id: asText(this.isPrt ? this.initialId : this.id),
      pv_nre: this.nre,
      pv_estab_ensino_id: this.estabelecimento?.id ?? '',
      ...datesSet({ pv_dt_ini: this.dataInicio, pv_dt_fim: this.dataFim }),
    };
  }

  // Public API: organisations' own screens use these.

  isRemovido(): boolean {
    return this.removido === 'S';
  }
}
