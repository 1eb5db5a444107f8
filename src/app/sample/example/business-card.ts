import { multipart } from '@core/http/multipart';
import { recordWith } from '@framework/records/record-fields';

export const EXAMPLE_VIEW = 'Amostras_exemplo';

export class BusinessCard extends recordWith({
  id: 'ID',
  cadNre: 'CAD_NRE',
  nome: 'NOME',
  cargo: 'CARGO',
  email: 'EMAIL',
  extensao: 'EXTENSAO',
  fax: 'FAX',
  escalao: 'ESCALAO',
  nota: 'NOTA',
}) {
  toData(): FormData {
    return multipart({
      pv_cad_nre: this.cadNre,
      pv_cargo: this.cargo,
      pv_email: this.email,
      pv_extensao: this.extensao,
      pv_fax: this.fax,
      pv_escalao: this.escalao,
    });
  }
}
