import { LEFT_OUT, multipart } from '@core/http/multipart';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { maskedDay, toDay, type Day, type Sent } from '../frame/request-rows';

export const EXTRA_WORK = 'T';
export const HOUR_BANK = 'B';

export interface ExtraWorkReasonRecord {
  value?: string;
  meaning?: string;
  cdArtigo?: string;
}

export interface AllocationAccount {
  ID: string;
  VALUE: string;
}

export class ExtraWorkTypeOption {
  readonly id: string;
  readonly descricao: string;

  constructor({ value, meaning }: { value?: string; meaning?: string }) {
    this.id = asText(value);
    this.descricao = asText(meaning);
  }

  // Public API: organisations' own screens use these.

  toData() {
    return { pv_id: this.id, pv_desc: this.descricao };
  }
}

export class ExtraWorkReasonOption extends ExtraWorkTypeOption {
  readonly cdArtigo: string;

  constructor(reason: ExtraWorkReasonRecord) {
    super(reason);
    this.cdArtigo = asText(reason.cdArtigo);
  }
}

export class ExtraWorkRowInput {
  dataInicio: unknown = '';
  dataFim: unknown = '';
  horaInicio = '';
  horaFim = '';
  observacoes = '';
  motivoTrabalhoSuplementarId = '';
  motivoTrabalhoSuplementarDesc = '';
  tipoTrabalhoSuplementarId = '';
  tipoTrabalhoSuplementarDesc = '';
  contaImputacao: AllocationAccount | '' = '';
  despacho = '';
  dt_despacho: unknown = '';
  fundamentacao = '';
  dt_fundamentacao: unknown = '';
  tipo_plan: DomainValue | '' = '';
  displacement = '';
}

/** The order matters: the form fills these fields in, and runs their rules, in this order. */
export class ExtraWorkRequestItem {
  horaInicio: string;
  horaFim: string;
  motivo: ExtraWorkReasonOption | '';
  tipo: ExtraWorkTypeOption;
  observacoes: string;
  dataInicio: Day;
  dataFim: Day;
  /** "" if none is chosen. Missing in requests for the hour bank. */
  contaImputacao?: AllocationAccount | string;
  premio: DomainValue | '' = new DomainValue({ value: 'N' });
  artigo = '';
  despacho: string;
  dtDespacho: Day;
  fundamentacao: string;
  dtFundamentacao: Day;
  tipoPlan: DomainValue | '';
  displacement: DomainValue | '';

  constructor(values: Partial<ExtraWorkRowInput> = {}) {
    const row = { ...new ExtraWorkRowInput(), ...values };
    this.horaInicio = row.horaInicio;
    this.horaFim = row.horaFim;
    this.motivo = new ExtraWorkReasonOption({
      value: row.motivoTrabalhoSuplementarId,
      meaning: row.motivoTrabalhoSuplementarDesc,
    });
    this.tipo = new ExtraWorkTypeOption({
      value: row.tipoTrabalhoSuplementarId,
      meaning: row.tipoTrabalhoSuplementarDesc,
    });
    this.observacoes = row.observacoes;
    this.dataInicio = toDay(row.dataInicio);
    this.dataFim = toDay(row.dataFim);
    this.contaImputacao = row.contaImputacao;
    this.despacho = row.despacho;
    this.dtDespacho = toDay(row.dt_despacho);
    this.fundamentacao = row.fundamentacao;
    this.dtFundamentacao = toDay(row.dt_fundamentacao);
    this.tipoPlan = row.tipo_plan;
    // Must be "" and not an empty record, or the select would not choose its first value.
    this.displacement = row.displacement ? new DomainValue({ value: row.displacement }) : '';
  }
}

const part = (record: unknown, name: string) => asText(fieldOf(record, name));

export class ExtraWorkRequest {
  id: string | number = '';

  constructor(public trabalhos: Sent<ExtraWorkRequestItem>[] = []) {}

  toData(employee: string): FormData {
    return multipart(
      ...this.trabalhos.map((row) => ({
        pv_dt_ini: maskedDay(row.dataInicio),
        pv_dt_end: maskedDay(row.dataFim),
        pv_hr_ini: row.horaInicio,
        pv_hr_end: row.horaFim,
        pv_obs: row.observacoes,
        pv_motivo: part(row.motivo, 'id'),
        pv_tipo: part(row.tipo, 'id'),
        pv_conta_imputacao: part(row.contaImputacao, 'ID'),
        pv_artigo: row.artigo ? '1' : '2',
        pv_premio_chamada: part(row.premio, 'value') || 'N',
        pv_cad_nre: employee,
        pv_despacho: row.despacho,
        pv_dt_despacho: maskedDay(row.dtDespacho),
        pv_fundamentacao: row.fundamentacao,
        pv_dt_fundamentacao: maskedDay(row.dtFundamentacao),
        pv_displacement: part(row.displacement, 'value'),
        pv_tipo_plan: part(row.tipoPlan, 'value') || LEFT_OUT,
      })),
    );
  }
}
