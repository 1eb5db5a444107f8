import { multipart } from '@core/http/multipart';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { maskedDay, toDay, type Day, type Sent } from '../frame/request-rows';

export class MarkingRequestItem {
  marcacaoData: Day;
  marcacaoHora: string;
  /** "E" entry, "S" exit. */
  marcacaoTipo: { value: string; meaning: string } | '';

  constructor({
    data,
    hora = '',
    tipoValue,
  }: { data?: unknown; hora?: string; tipoValue?: string } = {}) {
    this.marcacaoData = toDay(data);
    this.marcacaoHora = hora;
    this.marcacaoTipo = tipoValue ? { value: tipoValue, meaning: '' } : '';
  }
}

export class MarkingRequest {
  id: string | number = '';

  constructor(public marcacoes: Sent<MarkingRequestItem>[] = []) {}

  toData(employee: string): FormData {
    return multipart(
      { pv_cad_nre: employee },
      ...this.marcacoes.map((row) => ({
        pv_mark_date: maskedDay(row.marcacaoData),
        pv_mark_type: asText(fieldOf(row.marcacaoTipo, 'value')),
        pv_mark_hour: row.marcacaoHora,
      })),
    );
  }
}
