import dayjs, { type Dayjs } from 'dayjs';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { asText } from '@framework/values/texts';
import { compactDay, readDay } from './server-day';

/** One clock marking as the server sends it. */
export interface MarkingRecord {
  ID?: string | number;
  Data?: string;
  /** "HH:mm". */
  Hour?: string;
  /** "E" is an entry; anything else counts as an exit. */
  Type?: string;
}

/** A day's scheduled entry and exit hours. */
export type DayHours = Partial<Record<'HE1' | 'HS1' | 'HE2' | 'HS2', string>>;

/** Each object has the markings and schedules of one or more days, by day. */
export type MarksList = Record<
  string,
  { Marks?: MarkingRecord[] | MarkingRecord; Sch?: DayHours }
>[];

/** A marking that was added in the corrections dialog, and is not stored yet. */
export class MarkingRowTemplate implements MarkingRecord {
  Hour?: string;
  Type?: string;
}

/** One marking as the correction form edits it. */
export class ClockMarking {
  id?: string | number;
  marcacoesData?: Dayjs;
  marcacoesHora?: string;
  marcacoesTipo = new DomainValue();

  constructor({ ID, Data, Hour, Type }: MarkingRecord = {}) {
    this.id = ID;
    this.marcacoesData = readDay(Data);
    this.marcacoesHora = Hour || undefined;
    this.setTipo(Type);
  }

  setTipo(type: string | undefined): void {
    this.marcacoesTipo = new DomainValue({ value: type });
  }

  toData(): Record<string, string> {
    return {
      pv_id: asText(this.id),
      pv_data: compactDay(this.marcacoesData ?? dayjs()),
      ...(this.marcacoesHora && { pv_hr: this.marcacoesHora }),
      pv_entrada_saida: asText(this.marcacoesTipo?.value),
    };
  }
}
