import { multipart } from '@core/http/multipart';
import { KelNgDateService } from '@framework/dates/date-service';
import { asText } from '@framework/values/texts';
import type { NamedRow } from '../expense-rows';
import type { TravelDisplacementRecord } from './travel-part-rows';

export type TravelDisplacementList = TravelDisplacement[];

/** Null if there is no id: otherwise a description alone would satisfy a required field. */
export const namedRow = (id?: string, description?: string): NamedRow | null =>
  id ? { id, description: asText(description) } : null;

/** One leg of a travel, from one zone to another. */
export class TravelDisplacement {
  id: string;
  departure: NamedRow | null;
  destination: NamedRow | null;
  /**
   * A value of the domain PAY_EXP_TRAVEL_DISPLACEMENTS_TYPE. Once the user has chosen it in the
   * form, it has a `meaning`.
   */
  type: { value: string; desc?: string; meaning?: string } | null;
  dataBegin: unknown;
  dataEnd: unknown;
  horaBegin: string;
  horaEnd: string;

  constructor(record: TravelDisplacementRecord = {}) {
    this.id = asText(record.ID);
    this.departure = namedRow(record.ZONE_1, record.ZONE_1_DESC);
    this.destination = namedRow(record.ZONE_2, record.ZONE_2_DESC);
    this.type = record.TYPE ? { value: record.TYPE, desc: '' } : null;
    this.dataBegin = asText(record.D_START);
    this.dataEnd = asText(record.D_END);
    this.horaBegin = asText(record.H_START);
    this.horaEnd = asText(record.H_END);
  }

  /** Whether this is only the blank row that stands for an empty list. */
  isBlank(): boolean {
    return !Object.values(this).some(Boolean);
  }

  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_d_start: KelNgDateService.getDateStr(this.dataBegin),
      pv_h_start: this.horaBegin,
      pv_d_end: KelNgDateService.getDateStr(this.dataEnd),
      pv_h_end: this.horaEnd,
      pv_obs: '',
      pv_displ_type: this.type?.value,
      pv_zone_1: this.departure?.id,
      pv_zone_2: this.destination?.id,
    });
  }

  /** This displacement's fields in the form data of the whole travel. */
  toRowParts() {
    return {
      parr_displ_id: this.id,
      parr_displ_d_start: KelNgDateService.getDateStr(this.dataBegin),
      parr_displ_h_start: this.horaBegin,
      parr_displ_d_end: KelNgDateService.getDateStr(this.dataEnd),
      parr_displ_h_end: this.horaEnd,
      parr_displ_zone_1: this.departure?.id,
      parr_displ_zone_2: this.destination?.id,
      parr_displ_type: this.type?.value,
      parr_displ_obs: '',
    };
  }
}

/** One displacement for each row. A `TravelDisplacement` in `rows` is only a blank placeholder. */
export function toDisplacementList(
  rows?: (TravelDisplacementRecord | TravelDisplacement)[],
): TravelDisplacementList {
  return (Array.isArray(rows) ? rows : [{}]).map(
    (row) => new TravelDisplacement(row instanceof TravelDisplacement ? {} : row),
  );
}
