import type { ApiResponse } from '@core/http/api-response';

export interface ParameterRow {
  id?: string;
  nome?: string;
  valor?: string;
}

/** A named setting of the installation, such as "FW_DATE_MASK". */
export class ParameterValue {
  id: string;
  name: string;
  value: string;
  /** Whether the read has ended, even without success. */
  set = false;
  /** The server's reply, if the parameter couldn't be read. */
  declare failed?: ApiResponse;

  constructor(nameOrRow: string | ParameterRow) {
    const row: ParameterRow = typeof nameOrRow === 'string' ? { nome: nameOrRow } : nameOrRow;
    this.id = row.id ?? '';
    this.name = row.nome ?? '';
    this.value = row.valor ?? '';
  }

  // Public API: organisations' own screens use these.

  toJsonData() {
    return { ...(this.id ? { idValorParametro: this.id } : {}), valor: this.value, ordem: 1 };
  }
}
