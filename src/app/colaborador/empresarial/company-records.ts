import { date, recordWith } from '@framework/records/record-fields';
import type { RecordList } from '../bases/record-list';

export type CostCentreList = RecordList<CostCentre>;
export type ContractList = RecordList<Contract>;

/** The share of an employee's cost that a cost centre bears. Its dates stay texts, as received. */
export class CostCentre extends recordWith({
  cadNre: 'CAD_NRE',
  dataInicio: 'DT_INI',
  dataFim: 'DT_FIM',
  cdEntInt: 'CD_ENT_INT',
  cdNatAnalitica: 'CD_NAT_ANALITICA',
  cdEntIntDsRedz: 'CD_ENT_INT_DS_REDZ',
  cdEntIntDsAbrv: 'CD_ENT_INT_DS_ABRV',
  cdEntIntDsComp: 'CD_ENT_INT_DS_COMP',
  percentagem: 'PERCENTAGEM',
  estadoId: 'ESTADO',
  estadoDesc: 'ESTADO_DESC',
}) {
  centroCustos = { id: this.cdEntInt, descricao: this.cdEntIntDsComp };
  estado = { id: this.estadoId, descricao: this.estadoDesc };
}

export class Contract extends recordWith({
  cadNre: 'CAD_NRE',
  dataInicio: date('DT_INI'),
  dataFim: date('DT_FIM'),
  continuoId: 'CONTINUO',
  continuoDesc: 'CONTINUO_DESC',
  cdTpContrato: 'CD_TP_CONTRATO',
  tpContratoDsComp: 'TP_CONTRATO_DS_COMP',
  tpContratoDsRedz: 'TP_CONTRATO_DS_REDZ',
  estadoId: 'ESTADO',
  estadoDesc: 'ESTADO_DESC',
}) {
  /** Whether the contract renews itself. */
  continuo = { id: this.continuoId, descricao: this.continuoDesc };
  tipoContrato = { id: this.cdTpContrato, descricao: this.tpContratoDsComp };
  estado = { id: this.estadoId, descricao: this.estadoDesc };
}
