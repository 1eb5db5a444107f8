import { recordWith } from '@framework/records/record-fields';
import type { RecordList } from '../bases/record-list';

export type TeamList = RecordList<Team>;

const FIELDS = {
  id: 'ID',
  cdCt: 'CD_CT',
  sigla: 'SIGLA_E',
  cdEquipaTrab: 'CD_EQUIPA_TRAB',
  codigoEquipaTrabalho: 'CD_EQUPA_TRAB_DESIG',
  qetDescricao: 'QET_DESCRICAO',
  nre: 'NRE',
  dataInicio: 'DT_INI',
  dataFim: 'DT_FIM',
  qttCdTipoTrab: 'QTT_CD_TIPO_TRAB',
  qttDesig: 'QTT_DESIG_',
  qttDescricao: 'QTT_DESCRICAO',
  criado: 'CRIADO',
  dataCriado: 'DT_CRIADO',
  alterado: 'ALTERADO',
  dataAlterado: 'DT_ALTERADO',
  codigoGrupoTrabalho: 'CD_GRP_TRAB',
};

/** An employee's membership of one team. */
export class Team extends recordWith(FIELDS) {
  codigo = { id: this.cdEquipaTrab, descricao: this.codigoEquipaTrabalho };
}
