import { multipart } from '@core/http/multipart';
import type { ServerRow } from '@core/http/read-reply';
import { KelNgDateService } from '@framework/dates/date-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { coded, date, recordWith } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';

// Numbers are kept as text, since forms treat the number 0 as an empty field.
const TAX_STATUS = {
  id: 'ID',
  cadNre: 'CAD_NRE',
  tpIrs: 'TP_IRS',
  tipoIrs: 'TP_IRS_DESC',
  estadoFiscalId: 'EST_CIVIL_IRS',
  estadoFiscalDesc: 'EST_CIVIL_IRS_DESC',
  nrTitulIrs: 'NR_TITUL_IRS',
  statDefic: 'STAT_DEFIC',
  estatutoDeficienteDesc: 'STAT_DEFIC_DESC',
  totalDependentes: 'TT_DEPEND',
  totalDeficientes: 'TT_DEFIC',
  taxaFixa: 'TX_FX_IRS',
  tpGrpContab: 'TP_GRP_CONTAB',
  cdGrpContab: 'CD_GRP_CONTAB',
  cdGrpContabDsRedz: 'CD_GRP_CONTAB_DS_REDZ',
  cdGrpContabDsAbrv: 'CD_GRP_CONTAB_DS_ABRV',
};

const FIELDS = {
  ...TAX_STATUS,
  wfProcId: 'WF_PROC_ID',
  nrTitularesIrsDesc: 'NR_TITUL_IRS_DESC',
  statDeficPerc: 'STAT_DEFIC_PERC',
  statReprtIrs: 'STAT_REPRT_IRS',
  statReprtIrsDesc: 'STAT_REPRT_IRS_DESC',
  statFerias: 'STAT_FERIAS',
  statFeriasDesc: 'STAT_FERIAS_DESC',
  statNatal: 'STAT_NATAL',
  statNatalDesc: 'STAT_NATAL_DESC',
  cdRepFiscal: 'CD_REP_FISCAL',
  cdRepFiscalDsComp: 'CD_REP_FISCAL_DS_COMP',
  FormaPagamId: 'FORMA_PAGAM',
  formaPagamento: 'FORMA_PAGAM_DESC',
  iban: 'IBAN',
  bic: 'BIC_SWIFT',
  nib: 'NIB',
  cdBanco: 'CD_BANCO',
  cdBancoSigla: 'CD_BANCO_SIGLA',
  cdBancoDsComp: 'CD_BANCO_DS_COMP',
  cdBancoDsAbrv: 'CD_BANCO_DS_ABRV',
  cdBalcao: 'CD_BALCAO',
  cdBalcaoDsComp: 'CD_BALCAO_DS_COMP',
  cdBalcaoDsRedz: 'CD_BALCAO_DS_REDZ',
  dt_adc: date('DT_ADC'),
  nr_adc: 'NR_ADC',
  grupoContabilistico: 'CD_GRP_CONTAB_DS_COMP',
  cdRegra: 'CD_REGRA',
  regraVigor: 'CD_REGRA_DS_REGRA',
  AreaInflSind: 'AREA_INFL_SIND',
  AreaInflSindDsArea: 'AREA_INFL_SIND_DS_AREA',
  regimeSind: 'REGIME_SIND',
  regimeSindDesc: 'REGIME_SIND_DESC',
  dataRegSind: 'DT_REG_SIND',
  regimeDate: 'REGIME_DATE',
  tpDiuTurn: 'TP_DIUTURN',
  tpDiuTurnDesc: 'TP_DIUTURN_DESC',
  numDiuturnidades: 'NR_DIUTURN',
  numPremios: 'NR_PREM_ANT',
  compensatoria: 'COMPENSATORIA',
  fileDesc: 'FILE_DESC',
};

/**
 * An employee's payroll data: tax status, payment details, and data that the employee can only
 * read. An empty `cadNre` means that there is no such record. The forms edit the choices below, and
 * `toData` sends them.
 */
export class PayrollRecord extends recordWith(FIELDS) {
  estadoFiscal = coded(this.estadoFiscalId, this.estadoFiscalDesc);
  nrTitularesIrs = coded(this.nrTitulIrs, this.nrTitularesIrsDesc);
  estatutoDeficiente = coded(this.statDefic, this.estatutoDeficienteDesc);
  /** Whether the employer may debit the account. */
  adc?: DomainValue;
  upload: File[] | '' = '';

  constructor(row: ServerRow = {}) {
    super(row);
    this.adc = new DomainValue({
      value: asText(row['ADC']) || 'N',
      meaning: asText(row['ADC_DESC']),
    });
  }

  clone(): PayrollRecord {
    const { value = '', meaning = '' } = this.adc ?? {};
    return new PayrollRecord({ ...this.toRow(), ADC: value, ADC_DESC: meaning });
  }

  /** Always sends both tax status and payment details, even if only one of them was changed. */
  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_cad_nre: this.cadNre,
      pv_stat_defic: this.estatutoDeficiente && this.estatutoDeficiente.value,
      pv_nr_titul_irs: this.nrTitularesIrs && this.nrTitularesIrs.value,
      pv_est_civil_irs: this.estadoFiscal && this.estadoFiscal.value,
      pv_tx_fx_irs: this.taxaFixa,
      pv_iban: this.iban,
      pv_bic_swift: this.bic,
      pv_desc_file: this.fileDesc,
      pv_adc: this.adc?.value,
      pv_dt_adc: KelNgDateService.getDateStr(this.dt_adc),
      pv_nr_adc: this.nr_adc,
      parr_file_just: this.upload || [],
    });
  }
}

// Public API: organisations' own screens use these.

/** The tax status and direct debit of a `PayrollRecord`, for screens that only show them. */
export class FiscalStatusRecord extends recordWith({
  ...TAX_STATUS,
  nrTitularesIrs: 'NR_TITUL_IRS_DESC',
  cdGrpContabDsComp: 'CD_GRP_CONTAB_DS_COMP',
  adc: 'ADC',
  adcDesc: 'ADC_DESC',
}) {
  estadoFiscal = coded(this.estadoFiscalId, this.estadoFiscalDesc);
  estatutoDeficiente = coded(this.statDefic, this.estatutoDeficienteDesc);
  adcO = coded(this.adc, this.adcDesc);

  clone(): FiscalStatusRecord {
    return new FiscalStatusRecord(this.toRow());
  }
}
