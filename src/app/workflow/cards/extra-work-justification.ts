import dayjs from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { ISO_MASK } from '@framework/values/date-formats';
import { asText } from '@framework/values/texts';

type JustificationRecord = Partial<
  Record<'id' | 'dt_fundamentacao' | 'fundamentacao' | 'tipo_plan', unknown>
>;

function dayOrToday(value: unknown): string {
  const day = KelNgDateService.getDateMoment(value);
  return (day?.isValid() ? day : dayjs()).format(ISO_MASK);
}

/** Why extra work was needed, as its form edits it. */
export class ExtraWorkJustification {
  id: string;
  /** "YYYY-MM-DD"; it may come back from the form as a date. */
  dataFundamentacao: unknown;
  fundamentacao: string;
  tpPlaneamento?: DomainValue;

  constructor(record: JustificationRecord = {}) {
    this.id = asText(record.id);
    this.dataFundamentacao = dayOrToday(record.dt_fundamentacao);
    this.fundamentacao = asText(record.fundamentacao);
    this.tpPlaneamento = new DomainValue({ value: asText(record.tipo_plan) });
  }

  toJsonData() {
    return {
      id: asText(this.id),
      dtFundamentacao: dayOrToday(this.dataFundamentacao),
      fundamentacao: asText(this.fundamentacao),
      tpPlaneamento: asText(this.tpPlaneamento?.value),
    };
  }
}
