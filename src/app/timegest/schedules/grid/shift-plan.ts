import type { Dayjs } from 'dayjs';
import { multipart } from '@core/http/multipart';
import { KelNgDateService } from '@framework/dates/date-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { asText } from '@framework/values/texts';
import { readDay } from '../../markings/server-day';
import { daysOf } from '../../planner/periods';
import type { DailyScheduleOption } from '../schedule-records';

/**
 * One daily schedule for consecutive days. If `horarioDiario` is `null`, saving deletes the plans
 * for these days.
 */
export class ShiftPlan {
  dataInicio?: Dayjs;
  dataFim?: Dayjs;
  horarioDiario: DailyScheduleOption | null;
  tipoDia: DomainValue | null;

  /** The days are "YYYYMMDD". */
  constructor(first: string, last: string, dailyCode: string, dayType: string) {
    this.dataInicio = readDay(first);
    this.dataFim = readDay(last);
    this.horarioDiario = dailyCode ? { CD_HOR_DIARIO: dailyCode, DESIG: '' } : null;
    this.tipoDia = new DomainValue({ value: dayType });
  }

  toData() {
    return {
      pv_dt_start: KelNgDateService.getDateStr(this.dataInicio),
      pv_dt_end: KelNgDateService.getDateStr(this.dataFim),
      pv_cd_hor_diario: asText(this.horarioDiario?.CD_HOR_DIARIO),
      pv_dia_turno: asText(this.tipoDia?.value),
    };
  }

  toDelData(scheduleCode: string) {
    const [first, last] = [this.dataInicio, this.dataFim].map(readDay);
    const days = first && last ? daysOf([first, last]).dates : [];
    return {
      parr_data: days.map((day) => KelNgDateService.getDateStr(readDay(day))),
      parr_cd_turno: days.map(() => scheduleCode),
    };
  }

  toDelFormData(scheduleCode: string): FormData {
    return multipart(this.toDelData(scheduleCode));
  }
}
