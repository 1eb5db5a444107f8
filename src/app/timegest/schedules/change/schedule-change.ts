import dayjs, { type Dayjs } from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { asText } from '@framework/values/texts';
import { readDay } from '../../markings/server-day';
import type { ScheduleRecord } from '../../requests/schedule-swap/schedule-swap-request';

/** A request to change one employee's schedule for some days. */
export class ScheduleChange {
  id?: string | number;
  dataInicio?: Dayjs;
  dataFim?: Dayjs;
  dataComunicacao = readDay(dayjs());
  premio: DomainValue | null;
  tipo: DomainValue | null;
  horario: ScheduleRecord | null;
  nrMarcacoes: number;
  nrMarcacoesMax: number;

  /** `day` is "YYYYMMDD". */
  constructor(
    day: string,
    premium: string,
    type: string,
    code?: string,
    markings?: string | number,
    markingsMax?: string | number,
  ) {
    this.dataInicio = this.dataFim = readDay(day);
    this.premio = new DomainValue({ value: premium });
    this.tipo = new DomainValue({ value: type });
    this.horario = code ? { CdHor: code, Desc: '' } : null;
    this.nrMarcacoes = Number(markings);
    this.nrMarcacoesMax = Number(markingsMax);
  }

  toData() {
    return {
      pv_dt_start: KelNgDateService.getDateStr(this.dataInicio),
      pv_dt_end: KelNgDateService.getDateStr(this.dataFim),
      pv_dt_com: KelNgDateService.getDateStr(this.dataComunicacao),
      pv_prem_change: this.premio?.value || 'N',
      pv_tp_to: asText(this.tipo?.value),
      pv_cod_to: asText(this.horario?.CdHor),
      pv_marcacoes: Number(this.nrMarcacoes) || '',
      pv_marcacoes_max: Number(this.nrMarcacoesMax) || '',
    };
  }
}
