import dayjs from 'dayjs';
import { multipart } from '@core/http/multipart';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { maskedDay, toDay, type Day, type Sent } from '../frame/request-rows';

export interface ScheduleRecord {
  CdHor: string;
  Desc?: string;
  /** "S" weekly, "T" shifts. */
  Tipo?: string;
  /** Entry and exit of the first and of the second period. */
  HE1?: string;
  HS1?: string;
  HE2?: string;
  HS2?: string;
}

export interface FlexRuleRecord {
  CD_FLEX: string;
  DS_REDZ?: string;
  DS_ABRV?: string;
}

export interface CurrentSchedule {
  Type?: string;
  Code?: string;
}

export class ScheduleSwapRowInput {
  DATA_INICIO: unknown = '';
  DATA_FIM: unknown = '';
  DATA_COMUNICACAO: unknown = '';
  TROCA_PREMIO = '';
  TIPO = '';
  CODIGO: ScheduleRecord | string = '';
  REGRAS_FLEX: FlexRuleRecord | string = '';
  MARCACOES: string | number = '';
  MARCACOES_MAX: string | number = '';
  OBSERVACOES = '';
}

export class ScheduleSwapItem {
  trocarHorarioDataInicio: Day;
  trocarHorarioDataFim: Day;
  trocarHorarioDataComunicacao: Day;
  trocarHorarioPremio: string;
  trocarHorarioTipo: { value: string } | '';
  /** The chosen schedule, or "". In `horarioFrom`, the code of the current schedule. */
  trocarHorarioCodigo: ScheduleRecord | string;
  trocarHorarioRegraF: FlexRuleRecord | string;
  trocarHorarioMarcacoes: string | number;
  trocarHorarioMarcacoesMax: string | number;
  observacoes: string;

  constructor(values: Partial<ScheduleSwapRowInput> = {}) {
    const row = { ...new ScheduleSwapRowInput(), ...values };
    this.trocarHorarioDataInicio = toDay(row.DATA_INICIO);
    this.trocarHorarioDataFim = toDay(row.DATA_FIM);
    this.trocarHorarioDataComunicacao = toDay(row.DATA_COMUNICACAO || dayjs());
    this.trocarHorarioPremio = row.TROCA_PREMIO;
    // Must be "" and not an empty record, or the select would not choose its first value.
    this.trocarHorarioTipo = row.TIPO ? { value: row.TIPO } : '';
    this.trocarHorarioCodigo = row.CODIGO;
    this.trocarHorarioRegraF = row.REGRAS_FLEX;
    this.trocarHorarioMarcacoes = row.MARCACOES;
    this.trocarHorarioMarcacoesMax = row.MARCACOES_MAX;
    this.observacoes = row.OBSERVACOES;
  }
}

export class ScheduleSwapRequest {
  id: string | number = '';
  /** The current schedules that the request replaces, in the order of the rows. */
  horarioFrom: ScheduleSwapItem[] = [];

  constructor(public horario: Sent<ScheduleSwapItem>[] = []) {}

  toData(employee: string): FormData {
    return multipart(
      ...this.horario.map((_, index) => {
        const row = this.#textsOf(index);
        return {
          parr_cad_nre: employee,
          parr_dt_start: row.start,
          parr_dt_end: row.end,
          parr_prem_change: row.premium,
          parr_cod_to: row.code,
          parr_cod_from: row.formerCode,
          parr_marcacoes: row.markings,
          parr_marcacoes_max: row.mostMarkings,
          parr_tp_to: row.type,
          parr_tp_from: row.formerType,
          parr_cd_flex: row.rule,
          parr_dt_com: row.notice,
          parr_obs: row.notes,
        };
      }),
    );
  }

  #textsOf(index: number) {
    const row = this.horario.at(index) ?? {};
    const former = this.horarioFrom.at(index);
    return {
      start: maskedDay(row.trocarHorarioDataInicio),
      end: maskedDay(row.trocarHorarioDataFim),
      notice: maskedDay(row.trocarHorarioDataComunicacao || dayjs()),
      premium: asText(row.trocarHorarioPremio),
      code: asText(fieldOf(row.trocarHorarioCodigo, 'CdHor')),
      // The row may have no type, for example if the server has refused the list of types. Then the
      // type of the schedule is sent.
      type: asText(
        fieldOf(row.trocarHorarioTipo, 'value') || fieldOf(row.trocarHorarioCodigo, 'Tipo'),
      ),
      formerCode: asText(former?.trocarHorarioCodigo),
      formerType: asText(fieldOf(former?.trocarHorarioTipo, 'value')),
      rule: asText(fieldOf(row.trocarHorarioRegraF, 'CD_FLEX')),
      markings: asText(row.trocarHorarioMarcacoes),
      mostMarkings: asText(row.trocarHorarioMarcacoesMax),
      notes: asText(row.observacoes),
    };
  }

  // Public API: organisations' own screens use these.

  /** Only the first row, with the parameters for `AttendanceService.setTrocaHorario`. */
  toParams(): Record<string, string> {
    const row = this.#textsOf(0);
    return {
      pv_dt_com: row.notice,
      pv_cod_to: row.code,
      pv_tp_to: row.type,
      pv_dt_start: row.start,
      pv_dt_end: row.end,
      pv_prem_change: row.premium || 'N',
      pv_cod_from: row.formerCode,
      pv_tp_from: row.formerType,
      pv_cd_flex: row.rule,
      pv_marcacoes: row.markings,
      pv_marcacoes_max: row.mostMarkings,
      pv_observacoes: row.notes,
    };
  }
}
