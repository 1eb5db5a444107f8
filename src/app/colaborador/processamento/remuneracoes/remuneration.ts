import { described, recordWith } from '@framework/records/record-fields';
import type { RecordList } from '../../bases/record-list';

export type RemunerationList = RecordList<Remuneration>;

/** One item of an employee's pay. Its amount and dates stay texts, as received. */
export class Remuneration extends recordWith({
  id: 'ID',
  nre: 'NRE',
  nomeReduzido: 'NOME_REDZ',
  dataInicioAtribuicao: 'DT_CRIACAO',
  dataFimAtribuicao: 'DT_INACTIVO',
  cdEnquadra: 'CD_ENQUADRA',
  cdEnquadraDsEnquadra: 'CD_ENQUADRA_DS_ENQUADRA',
  cdLinha: 'CD_LINHA',
  cdLinhaDsLinha: 'CD_LINHA_DS_LINHA',
  valor: 'VALOR',
  tipoValor: 'SIGLA',
  dataInicioValor: 'DT_INI_VLR',
  dataFimValor: 'DT_FIM_VLR',
  statusId: 'STATUS',
  statusDesc: 'STATUS_DESC',
  cdMotivo: 'CD_MOTIVO',
  motivoVlrEnqId: 'MOTIVO_VLR_ENQ_ID',
  cdMotivoDsABRV: 'CD_MOTIVO_DS_ABRV',
  paNomeAcum: 'PA_NOME_ACUM',
}) {
  enquadramento = described(this.cdEnquadra, this.cdEnquadraDsEnquadra);
  linha = described(this.cdLinha, this.cdLinhaDsLinha);
  status = described(this.statusId, this.statusDesc);
  motivo = described(this.cdMotivo, this.cdMotivoDsABRV);
}
