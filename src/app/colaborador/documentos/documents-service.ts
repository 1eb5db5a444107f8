import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { failRead, replyTo, type ServerRow } from '@core/http/read-reply';
import { readRecordList, type RecordList } from '../bases/record-list';
import { DocumentType, HouseholdDocument, PersonalDocument } from './document-records';

/** "C" is the employee's own, "A" the household's. */
export type DocumentKind = 'C' | 'A';

type Id = string | number;

const TYPES = ['PAY_CAD_PARAM_JSON.get_tipo_documentos_json', 'TIPOS_DOCUMENTOS'] as const;
const CURRENT = ['pay_cad_ident_json.get_documentos_json', 'DOCUMENTOS'] as const;
const PENDING = ['PAY_CAD_IDENT_JSON.get_prt_docs_ident_json', 'PRT_DOCUMENTOS'] as const;

@Injectable()
export class DocumentsService {
  readonly #http = inject(HttpApiService);

  getTiposDocumentos(nre: Id) {
    return this.#read(TYPES, { pv_cad_nre: nre, pv_exclude_exist: 'N' }, DocumentType);
  }

  getDocumentos(nre: Id) {
    return this.#read(CURRENT, { pv_cad_nre: nre, pv_doc_type: 'C' }, PersonalDocument);
  }

  getDocumentosPrt(nre: Id) {
    return this.#read(PENDING, { pv_cad_nre: nre, pv_doc_type: 'C' }, PersonalDocument);
  }

  getDocumentosAgregados(nre: Id) {
    return this.getDocumentosAll(nre, 'A');
  }

  getDocumentosAgregadosPrt(nre: Id) {
    return this.#read(PENDING, { pv_cad_nre: nre, pv_doc_type: 'A' }, HouseholdDocument);
  }

  /** Finds a pending document of either kind. */
  getDocumentosAgregadosPrtByKey(id: Id) {
    return this.#read(PENDING, { pv_id: id }, HouseholdDocument);
  }

  getDocumentosAll(nre: Id, kind: DocumentKind) {
    return this.#read(CURRENT, { pv_cad_nre: nre, pv_doc_type: kind }, HouseholdDocument);
  }

  update(document: PersonalDocument | HouseholdDocument): Promise<ApiResponse> {
    const path = 'PAY_CAD_IDENT_JSON.set_prt_documentos_json';
    return replyTo(this.#http.post(path, document.toData(), { write: true }));
  }

  #read<T extends object>(
    [path, key]: readonly [string, string],
    params: object,
    model: new (row: ServerRow) => T,
  ): Promise<RecordList<T>> {
    return readRecordList(this.#http.read(path, params), key, model);
  }

  // Public API: organisations' own screens use these.

  /** Asks for the removal. Gives the reply's first record, which is a text when the call failed. */
  async del(document: PersonalDocument | HouseholdDocument): Promise<unknown> {
    const path = 'PAY_CAD_IDENT_JSON.del_prt_cad_docs_ident_json';
    const reply = await replyTo(this.#http.get(path, document.toDelete(), { write: true }));
    return reply.message[0] ?? failRead(reply, 'record');
  }

  getTiposDocumentosAgregados(nre: Id, cd: Id) {
    const params = { pv_cad_nre: nre, pv_cd_agregado: cd, pv_exclude_exist: 'N' };
    return this.#read(TYPES, params, DocumentType);
  }

  getDocumentosPrtByKey(id: Id) {
    return this.#read(PENDING, { pv_id: id, pv_doc_type: 'C' }, PersonalDocument);
  }

  updateAgregados(document: HouseholdDocument): Promise<ApiResponse> {
    return this.update(document);
  }
}
