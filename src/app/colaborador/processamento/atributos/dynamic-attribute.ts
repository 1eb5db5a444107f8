import { recordWith } from '@framework/records/record-fields';
import type { RecordList } from '../../bases/record-list';

export const ATTRIBUTES_VIEW = 'FenwaColaborador_atributosDinamicos';

export type DynamicAttributeList = RecordList<DynamicAttribute>;

/**
 * A payroll detail for which the payroll record has no field of its own. Its dates stay texts, as
 * received.
 */
export class DynamicAttribute extends recordWith({
  id: 'ID',
  nre: 'NRE',
  nomeAtributo: 'NOME_ATRIBUTO',
  dataCriacao: 'DT_CRIACAO',
  linha: 'LINHA',
  mes: 'MES',
  matNomeAtributo: 'MAT_NOME_ATRIBUTO',
  codCaracteristica: 'CD_CARACT',
  ano: 'ANO',
  codMotivoRemuneracao: 'CD_MOTIVO_REMUNERACAO',
  valor: 'VALOR',
  nrOrdem: 'NR_ORDEM',
  dtFim: 'DT_FIM',
  codSituacao: 'CD_SITUACAO',
  descSituacao: 'DS_SITUACAO',
  hasProc: 'HAS_PROC',
  descProc: 'HAS_PROC_DESC',
  descLinha: 'DS_LINHA',
  obs: 'OBS',
}) {}
