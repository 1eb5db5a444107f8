import dayjs from 'dayjs';
import type { RecordList } from '../bases/record-list';
import {
  asReceived,
  date,
  datesSet,
  recordWith,
  type Coded,
  type Described,
} from '@framework/records/record-fields';
import { type ServerRow } from '@core/http/read-reply';
import { multipart } from '@core/http/multipart';

export const HOUSEHOLD_VIEW = 'FenwaColaborador_agregados';

export type HouseholdMemberList = RecordList<HouseholdMember>;

const FIELDS = {
  id: asReceived('ID'),
  cadNre: 'CAD_NRE',
  cdAgregado: asReceived('CD_AGREGADO'),
  nome: 'NOME_AGREGADO',
  idade: asReceived('IDADE'),
  dataNascimento: date('DT_NASC'),
  dataIni: date('DT_INI'),
  dataFim: date('DT_FIM'),
  sexoId: 'SEXO',
  sexoDescricao: 'SEXO_DESC',
  grauParentescoId: 'GRAU_PARENT',
  grauParentescoDescricao: 'GRAU_PARENT_DESC',
  afectaIrsId: 'AFECTA_IRS',
  afectaIrsDescricao: 'AFECTA_IRS_DESC',
  grauDeficienciaId: 'GRAU_DEFICIENCIA',
  grauDeficienciaDescricao: 'GRAU_DEFICIENCIA_DESC',
  subsidiosId: 'AFECTA_ACUMS',
  subsidiosDescricao: 'AFECTA_ACUMS_DESC',
  abonoFamiliaId: 'ABONO_FAM',
  abonoFamiliaDescricao: 'ABONO_FAM_DESC',
  tpSeguradoId: 'TP_SEGURADO',
  tpSeguradoDescricao: 'TP_SEGURADO_DESC',
  neCdEecolar: 'NE_CD_ESCOLAR',
  cdEscolarDescricao: 'CD_ESCOLAR_DESC',
  statusSescId: 'STATUS_SESC',
  statusSescDesc: 'STATUS_SESC_DESC',
  tpPagSescId: 'TP_PAG_SESC',
  tpPagSescDesc: 'TP_PAG_SESC_DESC',
  wfProcId: 'WF_PROC_ID',
};

/**
 * A relative who depends on an employee. The form edits the choices below, and `toData` sends them;
 * an empty object means that nothing is chosen. `clone` rebuilds them from `FIELDS`, without the
 * user's edits.
 */
export class HouseholdMember extends recordWith(FIELDS) {
  genero: Partial<Coded>;
  grauParentesco = choice(this.grauParentescoId, this.grauParentescoDescricao);
  afectaIrs = choice(this.afectaIrsId, this.afectaIrsDescricao);
  grauDeficiencia = choice(this.grauDeficienciaId, this.grauDeficienciaDescricao);
  subsidio = choice(this.subsidiosId, this.subsidiosDescricao);
  abonoFamilia = choice(this.abonoFamiliaId, this.abonoFamiliaDescricao);
  statusSesc = choice(this.statusSescId, this.statusSescDesc);
  tpPagSesc = choice(this.tpPagSescId, this.tpPagSescDesc);
  tipoSegurado = entry(this.tpSeguradoId, this.tpSeguradoDescricao);
  nivelEscolar = entry(this.neCdEecolar === '0' ? '' : this.neCdEecolar, this.cdEscolarDescricao);

  upload: File[] | '' = '';
  fileDesc?: string;
  /** Proof for the school allowance. */
  docComprovSesc: File[] | '' = '';
  /** On a pending member in a list: the current member that it changes, or {} for a new one. */
  old?: HouseholdMember;
  /** "S" after the user has asked for the removal, until the list is read again. */
  removido?: string;

  constructor(row?: ServerRow) {
    super(row);
    this.sexoId ||= 'F';
    if (this.sexoId === 'F') this.sexoDescricao ||= dayjs.locale() === 'en' ? 'Female' : 'Feminino';
    this.genero = { value: this.sexoId, meaning: this.sexoDescricao };
  }

  clone(): HouseholdMember {
    return new HouseholdMember(this.toRow());
  }

  toData(): FormData {
    // A field that the form has emptied may hold null in place of a choice.
    return multipart({
      pv_id: this.id,
      pv_nome_agregado: this.nome,
      pv_cad_nre: this.cadNre,
      pv_cd_agregado: this.cdAgregado,
      pv_nv_escolar: this.nivelEscolar?.id,
      pv_sexo: this.genero?.value,
      pv_grau_parent: this.grauParentesco?.value,
      pv_grau_deficiencia: this.grauDeficiencia?.value,
      pv_afecta_irs: this.afectaIrs?.value,
      pv_afecta_acums: this.subsidio?.value,
      pv_tp_segurado: this.tipoSegurado?.id,
      pv_abono_fam: this.abonoFamilia?.value,
      ...datesSet({
        pv_dt_nasc: this.dataNascimento,
        pv_dt_fim: this.dataFim,
        pv_dt_ini: this.dataIni,
      }),
      pv_desc_file: this.fileDesc,
      parr_file_just: this.upload || [],
      pv_status_sesc: this.statusSesc?.value,
      pv_tp_pag_sesc: this.tpPagSesc?.value,
      parr_file_sesc: this.docComprovSesc || [],
    });
  }

  toDelete() {
    return { pv_cad_nre: this.cadNre, pv_cd_agregado: this.cdAgregado ?? '' };
  }

  // Public API: organisations' own screens use these.

  isRemovido(): boolean {
    return this.removido === 'S';
  }
}

function choice(value: string, meaning: string): Partial<Coded> {
  return value ? { value, meaning } : {};
}

function entry(id: string, descricao: string): Partial<Described> {
  return id ? { id, descricao } : {};
}
