import { multipart } from '@core/http/multipart';
import type { ServerRow } from '@core/http/read-reply';
import { KelNgDateService } from '@framework/dates/date-service';
import { date, optionalText, recordWith, type Described } from '@framework/records/record-fields';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { RecordList } from '../bases/record-list';

export const PLACEMENT_VIEW = 'FenwaColaborador_colocacao';

export interface SubEstablishment {
  ID?: string | number;
  VALUE?: string;
}

export interface FunctionalArea {
  CD_AREAF?: string | number;
  CD_AREAF_DS_COMP?: string;
}

export type PlacementList = RecordList<PlacementRecord>;

const FIELDS = {
  id: optionalText('ID'),
  cadNre: optionalText('CAD_NRE'),
  dataInicio: date('DT_INI'),
  dataFim: date('DT_FIM'),
  nomeCompleto: optionalText('NOME_COMP'),
  nomeReduzido: optionalText('NOME_REDZ'),
  nomeAbreviado: optionalText('NOME_ABRV'),
  siglaEDsSocial: optionalText('SIGLA_E_DS_SOCIAL'),
  cdEstrutura: optionalText('CD_ESTRUTURA'),
  estruturaDsComp: optionalText('ESTRUTURA_DS_COMP'),
  estruturaDsRedz: optionalText('ESTRUTURA_DS_REDZ'),
  estruturaDsAbrv: optionalText('ESTRUTURA_DS_ABRV'),
  nrOrdem: optionalText('NR_ORDEM'),
  estadoId: optionalText('ESTADO'),
  estadoDesc: optionalText('ESTADO_DESC'),
  cdEstabelecimento: optionalText('CD_ESTAB'),
  estabelecimentoDsComp: optionalText('CD_ESTAB_DS_COMP'),
  cdSubEstabelecimento: optionalText('CD_SUB_ESTAB'),
  subEstabelecimentoDsComp: optionalText('CD_SUB_ESTAB_DS_COMP'),
  cdAreaFuncional: optionalText('CD_AREAF'),
  areaFuncionalDsComp: optionalText('DS_AREAF'),
};

/** An employee's placement in one company. Without a row all its fields are unset. */
export class PlacementRecord extends recordWith(FIELDS) {
  empresa?: string;
  siglaEmpresa?: Partial<Described>;
  estrutura?: Partial<Described>;
  estado?: Partial<Described>;
  /** A plain description after `GeneralInfoRecord.complete`, otherwise code and description. */
  estabelecimento?: Partial<Described> | string;
  subEstabelecimento?: SubEstablishment | '';
  areaFuncional?: FunctionalArea | '';
  /** Both dates are the server's text, until the user picks a day in the form. */
  dataColocacao?: unknown;
  dataAreaFuncional?: unknown;

  constructor(row?: ServerRow) {
    super(row);
    if (!row) return;
    this.empresa = asText(row['DS_EMPR_ABRV']) || asText(row['SIGLA_E']);
    this.siglaEmpresa = { id: this.empresa, descricao: this.siglaEDsSocial };
    this.estrutura = { id: this.cdEstrutura, descricao: this.estruturaDsComp };
    this.estado = { id: this.estadoId, descricao: this.estadoDesc };
    this.estabelecimento = { id: this.cdEstabelecimento, descricao: this.estabelecimentoDsComp };
    this.subEstabelecimento = {
      ID: this.cdSubEstabelecimento,
      VALUE: this.subEstabelecimentoDsComp,
    };
    this.areaFuncional = {
      CD_AREAF: this.cdAreaFuncional,
      CD_AREAF_DS_COMP: this.areaFuncionalDsComp,
    };
    this.dataColocacao = asText(row['DT_COLOC_ESTAB']) || undefined;
    this.dataAreaFuncional = asText(row['DT_AREA_FUNC']) || undefined;
  }

  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_cad_nre: this.cadNre,
      pv_cd_sub_estab: asText(fieldOf(this.subEstabelecimento, 'ID')),
      pv_dt_sub_estab: KelNgDateService.getDateStr(this.dataColocacao),
      pv_cd_areaf: asText(fieldOf(this.areaFuncional, 'CD_AREAF')),
      pv_dt_areaf: KelNgDateService.getDateStr(this.dataAreaFuncional),
    });
  }
}

/** The description of a functional area, or else its code. Typed text is returned as it is. */
export const areaText = (area: unknown) => rowText(area, 'CD_AREAF_DS_COMP', 'CD_AREAF');

export const subEstablishmentText = (place: unknown) => rowText(place, 'VALUE', 'ID');

function rowText(row: unknown, textKey: string, codeKey: string): string {
  if (typeof row === 'string') return row;
  return asText(fieldOf(row, textKey)) || asText(fieldOf(row, codeKey));
}
