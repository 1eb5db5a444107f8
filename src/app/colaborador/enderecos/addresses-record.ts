import type { Country, PostalCode } from '@framework/lookups/geo/places';
import { recordWith, text, type Coded } from '@framework/records/record-fields';
import { multipart } from '@core/http/multipart';

// Don't correct the odd spellings: approvals and organisations' own screens may use these names.
const FIELDS = {
  id: 'ID',
  cadNre: 'CAD_NRE',

  morada1: 'MORADA_1',
  morada2: 'MORADA_2',
  localidade: text('LOCALIDADE', 'DS_AREA_POSTAL'),
  cdPostal: 'CD_POSTAL',
  cdPostalId: 'ID_COD_POSTAL',
  nrOrdemPostal: 'NR_ORDEM_POSTAL',
  dsAreaPostal: 'DS_AREA_POSTAL',
  cdPaisResidencia: 'CD_PAIS_RES',
  paisResidenciaDescricao: 'PAIS_RES_DESC',
  idPaisResidencia: 'ID_COUNTRY_RES',

  moradaCorrespondencia1: 'MORADA_CORR_1',
  moradaCorrespondencia2: 'MORADA_CORR_2',
  localCorrespondencia: text('LOCAL_CORR', 'DS_AREA_POSTAL_CORRESP'),
  cdPostalCorrespondencia: 'CD_POSTAL_CORRESP',
  cdPostalIdCorrespondencia: 'ID_COD_POSTAL_CORRESP',
  nrOordemPostalCorrespondencia: 'NR_ORDEM_POSTAL_CORRESP',
  dsAreaPostalCorrespondencia: 'DS_AREA_POSTAL_CORRESP',
  cdpaisCorresp: 'CD_PAIS_CORRESP',
  paisCorrespDescricacao: 'PAIS_CORRESP_DESC',
  idpaisCorresp: 'ID_COUNTRY_CORRESP',

  moradaRecibo1: 'MOR_REC_1',
  moradaRecibo2: 'MOR_REC_2',
  localRecibo: text('LOCAL_REC', 'DS_AREA_POSTAL_RECIBO'),
  cdPostalRecibo: 'CD_POSTAL_RECIBO',
  nrOodemPostalRecbibo: 'NR_ORDEM_POSTAL_RECIBO',
  cdPostalIdRecibo: 'ID_COD_POSTAL_RECIBO',
  dsAreaPostalRecibo: 'DS_AREA_POSTAL_RECIBO',
  cdPaisRecibo: 'CD_PAIS_RECIBO',
  paisReciboDescricao: 'PAIS_RECIBO_DESC',
  idPaisRecibo: 'ID_COUNTRY_RECIBO',

  telefoneProf: 'TELEF_EMPREG',
  extensao: 'EXTENSAO_INT',
  telefonePessoal: 'TELEF_RESI',
  telemovelPessoal: 'TELEF_FERIAS',
  telefoneEmerg: 'TELEF_EMERG',
  contactoEmerg: 'CONTACTO_EMERG',
  telemovelProf: 'TELEM_PROF',
  emailProf: 'EMAIL_PROF',
  emailPessoal: 'EMAIL_PESS',
  fileDesc: 'FILE_DESC',
  wfProcId: 'WF_PROC_ID',
  reciboEmailVal: 'RECIBO_MAIL',
  reciboEmailDesc: 'RECIBO_MAIL_DESC',
  docPassword: 'DOC_PASSWORD',
};

const LINE_LENGTH = 40;

/**
 * An employee's contact details and three addresses, current or pending. An empty `cadNre` means
 * that there is no such record. `clone` loses the user's changes to the fields below.
 */
export class AddressesRecord extends recordWith(FIELDS) {
  moradaResid = joinLines(this.morada1, this.morada2);
  codigoPostResid = postalCode(this.cdPostalId, this.cdPostal, this.nrOrdemPostal, this.localidade);
  paisResid = country(this.idPaisResidencia, this.cdPaisResidencia, this.paisResidenciaDescricao);

  moradaCorresp = joinLines(this.moradaCorrespondencia1, this.moradaCorrespondencia2);
  codigoPostCorresp = postalCode(
    this.cdPostalIdCorrespondencia,
    this.cdPostalCorrespondencia,
    this.nrOordemPostalCorrespondencia,
    this.localCorrespondencia,
  );
  paisCorresp = country(this.idpaisCorresp, this.cdpaisCorresp, this.paisCorrespDescricacao);

  moradaRecibo = joinLines(this.moradaRecibo1, this.moradaRecibo2);
  codigoPostRecibo = postalCode(
    this.cdPostalIdRecibo,
    this.cdPostalRecibo,
    this.nrOodemPostalRecbibo,
    this.localRecibo,
  );
  paisRecibo = country(this.idPaisRecibo, this.cdPaisRecibo, this.paisReciboDescricao);

  reciboEmail: Coded = { value: this.reciboEmailVal || 'N', meaning: this.reciboEmailDesc };
  upload: File[] | '' = '';

  clone(): AddressesRecord {
    return new AddressesRecord(this.toRow());
  }

  /** Also splits each changed address into two lines again. */
  toData(): FormData {
    [this.morada1, this.morada2] = linesOf(this.moradaResid, this.morada1, this.morada2);
    [this.moradaCorrespondencia1, this.moradaCorrespondencia2] = linesOf(
      this.moradaCorresp,
      this.moradaCorrespondencia1,
      this.moradaCorrespondencia2,
    );
    [this.moradaRecibo1, this.moradaRecibo2] = linesOf(
      this.moradaRecibo,
      this.moradaRecibo1,
      this.moradaRecibo2,
    );
    return multipart({
      pv_id: this.id,
      pv_cad_nre: this.cadNre,
      pv_morada_1: this.morada1,
      pv_morada_2: this.morada2,
      pv_sc_postal_code_id: idOf(this.codigoPostResid),
      pv_sc_countries_id: idOf(this.paisResid),
      pv_morada_corr_1: this.moradaCorrespondencia1,
      pv_morada_corr_2: this.moradaCorrespondencia2,
      pv_sc_countries_id_corresp: idOf(this.paisCorresp),
      pv_sc_postal_code_id_corresp: idOf(this.codigoPostCorresp),
      pv_mor_rec_1: this.moradaRecibo1,
      pv_mor_rec_2: this.moradaRecibo2,
      pv_sc_countries_id_recibo: idOf(this.paisRecibo),
      pv_sc_postal_code_id_recibo: idOf(this.codigoPostRecibo),
      pv_tel_emprg: this.telefoneProf,
      pv_tel_res: this.telefonePessoal,
      pv_tel_fer: this.telemovelPessoal,
      pv_tel_emerg: this.telefoneEmerg,
      pv_contacto_emerg: this.contactoEmerg,
      pv_telemovel: this.telemovelProf,
      pv_extensao: this.extensao,
      pv_internet: this.emailProf,
      pv_email_pess: this.emailPessoal,
      pv_desc_file: this.fileDesc,
      pv_recibo_mail: this.reciboEmail?.value || 'N',
      pv_doc_password: this.docPassword,
      parr_file_just: this.upload || [],
    });
  }
}

/** A first line of full length may have been cut within a word, so add no space after it. */
function joinLines(first: string, second: string): string {
  return [first, second].filter(Boolean).join(first.length === LINE_LENGTH ? '' : ' ');
}

/**
 * Splits an address into the two lines that the server stores. An unchanged address keeps its
 * lines. A changed one fills the first line before the second, as `joinLines` expects, and the
 * user's own line breaks become spaces.
 */
function linesOf(typed: string | null, first: string, second: string): [string, string] {
  if (!typed) return ['', ''];
  if (typed === joinLines(first, second)) return [first, second];
  const address = typed.replace(/\s*\n\s*/g, ' ');
  return [address.slice(0, LINE_LENGTH), address.slice(LINE_LENGTH)];
}

function postalCode(ID: string, code: string, order: string, LOCALIDADE: string): PostalCode | '' {
  return ID && { ID, CD_POSTAL: `${code} ${order}`.trim(), LOCALIDADE };
}

function country(ID: string, ALPHA_2: string, NAME: string): Country | '' {
  return ID && { ID, ALPHA_2, NAME };
}

function idOf(choice: PostalCode | Country | '') {
  return choice && choice.ID;
}
