import { recordWith } from '@framework/records/record-fields';
import type { RecordList } from '../../bases/record-list';

export type WithholdingEntityList = RecordList<WithholdingEntity>;

/** An institution that receives deductions, such as social security. Its dates stay texts. */
export class WithholdingEntity extends recordWith({
  id: 'ID',
  nre: 'NRE',
  cadNre: 'CAD_NRE',
  cdClasseEd: 'CD_CLASSE_ED',
  dsClasseEd: 'DS_CLASSE_ED',
  codigoEntidade: 'CD_ED',
  dsComp: 'DS_COMP',
  numeroInscricao: 'NR_INSCR',
  implicaCompensId: 'IMPLICA_COMPENS',
  implicaCompensDesc: 'IMPLICA_COMPENS_DESC',
  correnteId: 'CORRENTE',
  correnteDesc: 'CORRENTE_DESC',
  proximaClasseSs: 'PROXIMA_CLASSE_SS',
  limiteDesconto: 'LIMITE_DESCONTO',
  tabelaIrsId: 'TABELA_IRS',
  tabelaIrsDesc: 'TABELA_IRS_DESC',
  dataFim: 'DT_FIM_1_EMPREGO',
  dataInicio: 'DT_INI',
}) {
  regime = { id: this.cdClasseEd, descricao: this.dsClasseEd };
  entidade = { id: this.codigoEntidade, descricao: this.dsComp };
  implicaCompensacao = { id: this.implicaCompensId, descricao: this.implicaCompensDesc };
  corrente = { id: this.correnteId, descricao: this.correnteDesc };
  tabelaIrs = { id: this.tabelaIrsId, descricao: this.tabelaIrsDesc };
}
