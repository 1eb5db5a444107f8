import { multipart } from '@core/http/multipart';
import { asRows } from '@core/http/read-reply';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { maskedDay, toDay, type Day, type Sent } from '../frame/request-rows';
import type { HolidayDay } from '../holidays/holidays-service';

export const DEFAULT_ABSENCE_TYPE = 'N';
/** The type of an absence that uses up holidays which are already booked. */
export const FROM_HOLIDAYS = 'F';

/** An absence code, as the search returns it. */
export interface AbsenceCodeRecord {
  ID: string;
  CODE?: string;
  MEANING: string;
  SHORT_DESCRIPTION?: string;
  /** "H" when it counts in hours. */
  UNIDADE?: string;
}

export interface AbsenceTypeRecord {
  value?: string;
  meaning?: string;
  codes?: unknown;
}

export class AbsenceCodeOption {
  readonly ID: string;
  readonly descricao: string;

  constructor(code: { ID?: string; value?: string; MEANING?: string; meaning?: string }) {
    this.ID = asText(code.ID ?? code.value);
    this.descricao = asText(code.MEANING ?? code.meaning);
  }
}

export class AbsenceTypeOption {
  readonly id: string;
  readonly descricao: string;
  readonly codigos: AbsenceCodeOption[];

  constructor({ value, meaning, codes }: AbsenceTypeRecord) {
    this.id = asText(value);
    this.descricao = asText(meaning);
    this.codigos = (asRows<object>(codes) ?? []).map((code) => new AbsenceCodeOption(code));
  }

  // Public API: organisations' own screens use these.

  toData() {
    return { pv_id: this.id, pv_desc: this.descricao };
  }
}

export class AbsenceRowTemplate {
  dataInicio: unknown = '';
  dataFim: unknown = '';
  horaInicio = '';
  horaFim = '';
  codigoAusenciaId = '';
  codigoAusenciaDesc = '';
  tipoAusenciaId = '';
  tipoAusenciaDesc = '';
  descricao = '';
  observacoes = '';
  holidays: HolidayDay[] | '' = '';
  documentos: File[] = [];
}

/** The order matters: the form fills these fields in, and runs their rules, in this order. */
export class AbsenceRequestItem {
  horaInicio: string;
  horaFim: string;
  /** "" if none is chosen. */
  codigo: AbsenceCodeOption | AbsenceCodeRecord | string;
  tipoAusencia: AbsenceTypeOption;
  descricao: string;
  observacoes: string;
  holidays: HolidayDay[] | '';
  upload: File[];
  dataInicio: Day;
  dataFim: Day;

  constructor(values: Partial<AbsenceRowTemplate> = {}) {
    const row = { ...new AbsenceRowTemplate(), ...values };
    this.horaInicio = row.horaInicio;
    this.horaFim = row.horaFim;
    this.codigo = new AbsenceCodeOption({
      value: row.codigoAusenciaId,
      MEANING: row.codigoAusenciaDesc,
    });
    this.tipoAusencia = new AbsenceTypeOption({
      value: row.tipoAusenciaId,
      meaning: row.tipoAusenciaDesc,
    });
    this.descricao = row.descricao;
    this.observacoes = row.observacoes;
    this.holidays = row.holidays;
    this.upload = row.documentos;
    this.dataInicio = toDay(row.dataInicio);
    this.dataFim = toDay(row.dataFim);
  }
}

export class AbsenceRequest {
  id: string | number = '';

  constructor(public ausencias: Sent<AbsenceRequestItem>[] = []) {}

  toData(employee: string): FormData {
    return multipart(
      ...this.ausencias.map((row) => ({
        pv_date_start: maskedDay(row.dataInicio),
        pv_date_end: maskedDay(row.dataFim),
        pv_time_start: row.horaInicio,
        pv_time_end: row.horaFim,
        pv_obs: row.observacoes,
        pv_absent_id: asText(fieldOf(row.codigo, 'ID')),
        pv_hol_day: row.holidays ? row.holidays.map(({ DtStart }) => DtStart) : '',
        pv_desc_doc: row.descricao,
        parr_doc: row.upload || [],
        pv_cad_nre: employee,
      })),
    );
  }
}
