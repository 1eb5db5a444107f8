export interface EmployeeRow {
  CAD_NRE_EMPLOYEE?: string | number;
  CAD_NRE_EMPLOYEE_NOME_COMP?: string;
  PHOTOURL?: string;
}

/** One employee that the user may act on. */
export class EmployeeListItem {
  readonly cadNre: string | number | undefined;
  readonly nomeCompleto: string;
  readonly foto: string;

  constructor(row: EmployeeRow, server: string) {
    this.cadNre = row.CAD_NRE_EMPLOYEE;
    this.nomeCompleto = row.CAD_NRE_EMPLOYEE_NOME_COMP ?? '';
    this.foto = server + (row.PHOTOURL ?? '');
  }

  // Public API: organisations' own screens use these.

  getValue(): string {
    return `${this.nomeCompleto} - ${this.cadNre}`;
  }
}

export interface EmployeeList {
  lista: EmployeeListItem[];
}
