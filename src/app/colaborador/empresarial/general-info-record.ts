import type { ServerRow } from '@core/http/read-reply';
import { optionalText, recordWith } from '@framework/records/record-fields';
import { PlacementRecord } from './placement-record';

const FIELDS = {
  id: optionalText('ID'),
  cadNre: optionalText('CAD_NRE'),
  cdSituacao: optionalText('CD_SITUACAO'),
  situacao: optionalText('CD_SITUACAO_DS_COMP'),
  dataSituacao: optionalText('DT_SITUACAO'),
  nrAnosSituacao: optionalText('NR_ANOS_SITUACAO'),
  dataAdmissao: optionalText('DT_ADMISS'),
  nrAnosAdmiss: optionalText('NR_ANOS_ADMISS'),
  cdMotivoEntrada: optionalText('CD_MOTIVO_ENTRADA'),
  motivo: optionalText('CD_MOTIVO_ENTRADA_DS_MOTIVO'),
  dataAntiguidade: optionalText('DT_ADMSS_ANT'),
  nrAnosAdmissAnt: optionalText('NR_ANOS_ADMISS_ANT'),
  dataDiuturnidades: optionalText('DT_DIUTURN'),
  numDiuturnidades: optionalText('NR_ANOS_DIUTURN'),
  tpPromocao: optionalText('TP_PROMOCAO'),
  tipoPromocao: optionalText('TP_PROMOCAO_DESC'),
  dataPromocao: optionalText('DT_ULT_PROMOC'),
  nrAnosUltPromoc: optionalText('NR_ANOS_ULT_PROMOC'),
  dataCessacao: optionalText('DT_CESSA'),
  igDtCessa: optionalText('IG_DT_CESSA'),
  nrAnosCessa: optionalText('NR_ANOS_CESSA'),
  motivoSaida: optionalText('MOTIVO_SAIDA_DESC'),
  chefiaDireta: optionalText('SUPERVISOR'),
  director: optionalText('DIRECTOR'),
  manGroupId: optionalText('MAN_GROUP_ID'),
  siglaEAfectoA: optionalText('SIGLA_E_AFECTO_A'),
  cdEstrutura: optionalText('CD_ESTRUTURA'),
  estruturaDsComp: optionalText('ESTRUTURA_DS_COMP'),
  cdEstab: optionalText('CD_ESTAB'),
  estabelecimento: optionalText('CD_ESTAB_DS_COMP'),
  dataColocacao: optionalText('DT_COLOC_ESTAB'),
  cdSubEstab: optionalText('CD_SUB_ESTAB'),
  codigo: optionalText('CD_SUB_ESTAB_DS_COMP'),
  cdSubEstabDsComp: optionalText('CD_SUB_ESTAB_DS_COMP'),
  cdSubEstabDsRedz: optionalText('CD_SUB_ESTAB_DS_REDZ'),
  cdSubEstabDsAbrv: optionalText('CD_SUB_ESTAB_DS_ABRV'),
  codigoAreaFuncional: optionalText('CD_AREAF'),
  areaFuncional: optionalText('DS_AREAF'),
  dataAreaFuncional: optionalText('DT_AREA_FUNC'),
  nrAnosAreaFunc: optionalText('NR_ANOS_AREA_FUNC'),
  siglarETemp: optionalText('SIGLA_E_TEMP'),
  cdEstabTemp: optionalText('CD_ESTAB_TEMP'),
  cdSubEstabTemp: optionalText('CD_SUB_ESTAB_TEMP'),
  dataIniColocTmp: optionalText('DT_INI_COLOC_TMP'),
  dataFimColocTmp: optionalText('DT_FIM_COLOC_TMP'),
  siglaSeccao: optionalText('SIGLA_SECCAO'),
  cdSeccao: optionalText('CD_SECCAO'),
  seccao: optionalText('CD_SECCAO_DESIG_'),
  dataSeccao: optionalText('DT_SECCAO'),
  FlexN1: optionalText('FLEX_N1'),
  cdGrupo: optionalText('CD_GRUPO'),
  grupo: optionalText('CD_GRUPO_DS_GRUPO'),
  dataGrupo: optionalText('DT_GRUPO'),
  nrAnosGrupo: optionalText('NR_ANOS_GRUPO'),
  cdNivel: optionalText('CD_NIVEL'),
  nivel: optionalText('CD_NIVEL_DS_NIVEL'),
  dataNivel: optionalText('DT_NIVEL'),
  nrAnosNivel: optionalText('NR_ANOS_NIVEL'),
  cdEscalao: optionalText('CD_ESCALAO'),
  escalao: optionalText('ESCALAO_DS_COMP'),
  dataEscalao: optionalText('DT_ESCALAO'),
  nrAnosEscalao: optionalText('NR_ANOS_ESCALAO'),
  dataCatProf: optionalText('DT_CAT_PROF'),
  nrAnosCatProf: optionalText('NR_ANOS_CAT_PROF'),
  dataFuncaoInt: optionalText('DT_FUNCAO_INT'),
  nrAnosFuncInt: optionalText('NR_ANOS_FUNC_INT'),
  dataIrct: optionalText('DT_IRCT'),
  nrAnosIrct: optionalText('NR_ANOS_IRCT'),
  dataFuncao: optionalText('DT_FUNCAO'),
  nrAnosFuncao: optionalText('NR_ANOS_FUNCAO'),
};

/**
 * An employee's general company data, such as admission, promotions and workplace. Its dates stay
 * texts, as received.
 */
export class GeneralInfoRecord extends recordWith(FIELDS) {
  constructor(row: ServerRow = {}) {
    super(row);
    if (Object.keys(row).length) return;
    for (const name of Object.keys(FIELDS)) Reflect.set(this, name, '');
  }

  /** A placement in which only `subEstabelecimento` and `areaFuncional` are set. */
  getColocacao(): PlacementRecord {
    return Object.assign(new PlacementRecord(), {
      subEstabelecimento: { ID: this.cdSubEstab, VALUE: this.cdSubEstabDsComp },
      areaFuncional: { CD_AREAF: this.codigoAreaFuncional, CD_AREAF_DS_COMP: this.areaFuncional },
    });
  }

  /**
   * Overwrites a placement's fields with this record's, `id` included: the server stores
   * establishment and area once for all of an employee's companies, under that `id`.
   */
  complete(placement: PlacementRecord): PlacementRecord {
    const { subEstabelecimento, areaFuncional } = this.getColocacao();
    Object.assign(placement, this, { subEstabelecimento, areaFuncional });
    return placement;
  }
}
