import { multipart } from '@core/http/multipart';
import type { ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import { date, recordWith } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { HouseholdMember, type HouseholdMemberList } from '../agregados/household-member';
import type { RecordList } from '../bases/record-list';

export class DocumentType extends recordWith({
  id: 'ID',
  docId: 'CD_DOC_ID',
  descricao: 'DS_DOC',
}) {}

/** An identification document, the employee's own or a household member's. */
abstract class IdentityDocument extends recordWith({
  id: 'ID',
  nre: 'NRE',
  cadNre: 'CAD_NRE',
  numero: 'NR_DOC_ID',
  cdDocId: 'CD_DOC_ID',
  tipoDocumentoDesc: 'DS_DOC',
  dataEmissao: date('DT_EMISS'),
  validade: date('DT_VALID'),
  entidade: 'ENT_EMISS',
  seq: 'SEQ',
  cdAgregado: 'CD_AGREGADO',
  removido: 'REMOVIDO',
  wfProcId: 'WF_PROC_ID',
}) {
  tipoDocumento = this.cdDocId ? { docId: this.cdDocId, descricao: this.tipoDocumentoDesc } : null;
  upload: File[] | '' = '';
  /** On a pending document in a list: the current one that it changes, or {} for a new one. */
  old?: this;

  constructor(row?: ServerRow) {
    super(row);
    this.removido ||= 'N';
  }

  /** A copy is a new proposal, so it has no id yet and isn't a removal. */
  protected copiedRow(): ServerRow {
    return { ...this.toRow(), ID: '', REMOVIDO: 'N' };
  }

  protected proposal(owner: { member: unknown; cadNre: string; nre: string }): FormData {
    return multipart({
      pv_id: this.id,
      pv_nr_doc_id: this.numero,
      PV_CD_DOC_ID: this.tipoDocumento?.docId,
      pv_cd_agregado: asText(owner.member),
      pv_cad_nre: owner.cadNre,
      pv_nre: owner.nre,
      pv_ent_emiss: this.entidade,
      pv_dt_emiss: KelNgDateService.getDateStr(this.dataEmissao),
      pv_dt_valid: KelNgDateService.getDateStr(this.validade),
      pv_seq: this.seq,
      parr_file: this.upload || [],
    });
  }

  protected removal(employee: string) {
    return { pv_cd_doc_id: this.cdDocId, pv_cd_agregado: this.cdAgregado, pv_cad_nre: employee };
  }
}

export class HouseholdDocument extends IdentityDocument {
  /** Empty for a document without a member. Undefined until a screen has found the member. */
  agregado?: HouseholdMember;

  constructor(row: ServerRow) {
    super(row);
    const member = row['AGREGADO'];
    if (member instanceof HouseholdMember) this.agregado = member;
    else if (isRecord(member)) this.agregado = new HouseholdMember(member);
    else if (!this.cdAgregado) this.agregado = new HouseholdMember({});
  }

  memberIn(household?: HouseholdMemberList): HouseholdMember | undefined {
    return household?.lista.find((member) => asText(member.cdAgregado) === this.cdAgregado);
  }

  /** Whether the document's member isn't in `household`: a former or a proposed member. */
  isOutside(household?: HouseholdMemberList): boolean {
    return !!household && !this.agregado && !this.memberIn(household);
  }

  clone(): HouseholdDocument {
    return new HouseholdDocument({ ...this.copiedRow(), AGREGADO: this.agregado });
  }

  toData(): FormData {
    // Without the member's code, the document would be proposed as the employee's own.
    const member = this.agregado ? this.agregado.cdAgregado : this.cdAgregado;
    return this.proposal({ member, cadNre: this.cadNre, nre: this.nre });
  }

  // Public API: organisations' own screens use these.

  toDelete() {
    return this.removal(this.cadNre);
  }
}

export class PersonalDocument extends IdentityDocument {
  /** The path of the stored file, relative to the server's address. */
  link: string;
  nome: string;
  mime_type: string;

  constructor(row: ServerRow = {}) {
    super(row);
    this.link = asText(row['LINK']);
    this.nome = asText(row['DOC_NAME']);
    this.mime_type = asText(row['MIME_TYPE']);
  }

  clone(): PersonalDocument {
    return new PersonalDocument(this.copiedRow());
  }

  toData(): FormData {
    const { cdAgregado: member, cadNre, nre } = this;
    return this.proposal(nre ? { member, cadNre, nre } : { member, cadNre: '', nre: cadNre });
  }

  // Public API: organisations' own screens use these.

  toDelete() {
    return this.removal(this.nre);
  }
}

/** A file of the organisation's, or one that is kept on the employee's record as a proof. */
export class InstitutionalDocument extends recordWith({
  id: 'ID',
  docId: 'DOC_ID',
  ano: 'YEAR',
  descricao: 'DESCRIPTION',
  tipoId: 'TP_DOC',
  tipoDescricao: 'TP_DOC_DESC',
  link: 'LINK',
  nome: 'DOC_NAME',
  mime_type: 'MIME_TYPE',
}) {
  tipoDocumento = { id: this.tipoId, descricao: this.tipoDescricao };

  constructor(row?: ServerRow, server = '') {
    super(row);
    this.link = server && this.link && server + this.link;
  }
}

// Public API: organisations' own screens use these.

export type HouseholdDocumentList = RecordList<HouseholdDocument>;
export type PersonalDocumentList = RecordList<PersonalDocument>;
