import type { Country, District, Municipality, Parish } from '@framework/lookups/geo/places';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import {
  asReceived,
  coded,
  date,
  datesSet,
  described,
  recordWith,
} from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { type ServerRow } from '@core/http/read-reply';
import { multipart } from '@core/http/multipart';

const FIELDS = {
  id: 'ID',
  cadNre: 'CAD_NRE',
  fotoOrigin: 'PHOTOURL',
  nomeCompleto: 'NOME_COMP',
  nomeReduzido: 'NOME_REDZ',
  nomeAbreviado: 'NOME_ABRV',
  estadoCivilId: 'EST_CIVIL',
  estadoCivilDescricao: 'EST_CIVIL_DESC',
  dataEstadoCivil: date('DT_EST_CIVIL'),
  sitCdSituacao: 'SIT_CD_SITUACAO',
  sitDsCompleto: 'SIT_DS_COMP',
  sitDsReduzido: 'SIT_DS_REDZ',
  sitDsAbreviado: 'SIT_DS_ABRV',
  dataSituacao: date('DT_SITUACAO'),
  sexo: 'SEXO',
  sexoDescricao: 'SEXO_DESC',
  dataNascimento: date('DT_NASC'),
  habilitacoesLiterariasCdHabilitacoesLiterarias: 'HAB_LIT_CD_HAB_LIT',
  habilitacoesLiterariasDsCompleto: 'HAB_LIT_DS_COMP',
  habilitacoesLiterariasDsReduzido: 'HAB_LIT_DS_REDZ',
  habilitacoesLiterariasDsAbreviado: 'HAB_LIT_DS_ABRV',
  nivelEscolarDsCompleto: 'NV_ESCOLAR_DS_COMP',
  nivelEscolarDsReduzido: 'NV_ESCOLAR_DS_REDZ',
  nivelEscolarDsAbreviado: 'NV_ESCOLAR_DS_ABRV',
  distritoCdDistrito: 'DISTR_CD_DISTR',
  distritoDsDistrito: 'DISTR_DS_DISTR',
  concelhoCdConcelho: 'CONC_CD_CONC',
  concelhoDsConcelho: 'CONC_DS_CONC',
  freguesiaCdFreguesia: 'FREG_CD_FREG',
  freguesiaDsCompleto: 'FREG_DS_COMP',
  cdMotivo: 'CD_MOTIVO',
  numCartao: 'NR_CARTAO_PNT',
  paisId: asReceived('ID_COUNTRY'),
  paisCdPais: 'PAIS_CD_PAIS',
  paisDsPais: 'PAIS_DS_PAIS',
  managerCod: 'MANAGER_COD',
  chefiaDireta: 'MANAGER_NOME_COMP',
  numIdentificacaoInterna: 'NR_ID_INTER',
  titulo: 'TITULO',
  dataTitulo: date('DT_TITULO'),
  sitMilitar: 'SIT_MILITAR',
  sitMilitarDescricao: 'SIT_MILITAR_DESC',
  cdPaisNacional: 'CD_PAIS_NACIONAL',
  dataSitMil: date('DT_SIT_MIL'),
  dirCdDirector: 'DIR_CD_DIRECTOR',
  director: 'DIR_NOME_COMP',
  cdMotivoEntrada: 'CD_MOTIVO_ENTRADA',
  identificacaoExterna: 'COD_IDENT_EXTERNA',
  statusIdentificacaoExterna: 'STATUS_IDENT_EXTERNA',
  diasVisivelActivo: 'DIAS_VISIVEL_ACTIVO',
  pinPnt: 'PIN_PNT',
  hasProc: 'HAS_PROC',
  hasPocDESCricao: 'HAS_PROC_DESC',
  fileDesc: 'FILE_DESC',
  wfProcId: 'WF_PROC_ID',
};

/**
 * An employee's identification, current or pending. An empty `cadNre` means that there is no such
 * record. The form edits the choices below, and `toData` sends them. `clone` rebuilds most of them
 * from `FIELDS`, without the user's edits.
 */
export class IdentificationRecord extends recordWith(FIELDS) {
  estadoCivil = coded(this.estadoCivilId, this.estadoCivilDescricao);
  genero = coded(this.sexo, this.sexoDescricao);
  habilitacoesLiterarias = described(
    this.habilitacoesLiterariasCdHabilitacoesLiterarias,
    this.habilitacoesLiterariasDsCompleto,
  );
  pais: Country | '' = this.paisCdPais && {
    ID: (this.paisId ?? '') as string,
    ALPHA_2: this.paisCdPais,
    NAME: this.paisDsPais,
  };
  distrito: District | '' = this.distritoCdDistrito && {
    CD_DISTR: this.distritoCdDistrito,
    DS_DISTR: this.distritoDsDistrito,
  };
  concelho: Municipality | '' = this.concelhoCdConcelho && {
    CD_CONC: this.concelhoCdConcelho,
    DS_CONC: this.concelhoDsConcelho,
  };
  freguesia: Parish | '' = this.freguesiaCdFreguesia && {
    CD_FREG: this.freguesiaCdFreguesia,
    DS_COMP: this.freguesiaDsCompleto,
  };
  showBirthday: DomainValue;
  foto: string;
  upload: File[] | '' = '';

  constructor(
    row: ServerRow = {},
    readonly server = '',
  ) {
    super(row);
    this.foto = this.fotoOrigin && server + this.fotoOrigin;
    this.showBirthday = new DomainValue({
      value: asText(row['SHOW_BIRTHDAY_DAY']),
      meaning: asText(row['SHOW_BIRTHDAY_DAY_DESC']),
    });
  }

  clone(): IdentificationRecord {
    const { value, meaning } = this.showBirthday || {};
    const row = { ...this.toRow(), SHOW_BIRTHDAY_DAY: value, SHOW_BIRTHDAY_DAY_DESC: meaning };
    return new IdentificationRecord(row, this.server);
  }

  toData(): FormData {
    const country = this.pais && this.pais.ALPHA_2;
    return multipart({
      pv_id: this.id,
      pv_nre: this.cadNre,
      pv_cd_situacao: this.sitCdSituacao,
      pv_nome_comp: this.nomeCompleto,
      pv_nome_redz: this.nomeReduzido,
      pv_nome_abrv: this.nomeAbreviado,
      pv_sexo: this.genero && this.genero.value,
      pv_est_civil: this.estadoCivil && this.estadoCivil.value,
      pv_cd_motivo: this.cdMotivo,
      pv_cd_hab_lit: this.habilitacoesLiterarias && this.habilitacoesLiterarias.id,
      pv_cd_conc: this.concelho && this.concelho.CD_CONC,
      pv_cd_distr: this.distrito && this.distrito.CD_DISTR,
      pv_cd_freg: this.freguesia && this.freguesia.CD_FREG,
      pv_cd_pais: country,
      pv_nr_id_inter: this.numIdentificacaoInterna,
      pv_nr_cartao_pnt: this.numCartao,
      pv_titulo: this.titulo,
      pv_sit_militar: this.sitMilitar,
      pv_cd_pais_nacional: country,
      pv_cod_ident_externa: this.identificacaoExterna,
      pv_desc_file: this.fileDesc,
      pv_show_birthday_day: this.showBirthday?.value || 'S',
      ...datesSet({
        pv_dt_nasc: this.dataNascimento,
        pv_dt_situacao: this.dataSituacao,
        pv_dt_est_civil: this.dataEstadoCivil,
        pv_dt_titulo: this.dataTitulo,
        pv_dt_sit_mil: this.dataSitMil,
      }),
      parr_file_just: this.upload || [],
    });
  }
}
