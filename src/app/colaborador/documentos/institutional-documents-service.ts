import { inject, Injectable } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows } from '@core/http/read-reply';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { RecordList } from '../bases/record-list';
import { InstitutionalDocument } from './document-records';

@Injectable()
export class InstitutionalDocumentsService {
  readonly #http = inject(HttpApiService);
  readonly #colleagues = inject(KelColaboradorService);

  /**
   * The organisation's documents or, with `showCadDocs`, those that are kept on the selected
   * employee's record as proofs.
   */
  async getDocumentos(showCadDocs: boolean): Promise<RecordList<InstitutionalDocument>> {
    const flag = showCadDocs ? 'Y' : 'N';
    const request = this.#http.read('PAY_CAD_JSON.get_inst_documents_json', {
      pv_cad_nre: this.#colleagues.getSelectedOrOwn(),
      pv_show_cad_documents: flag,
      pv_only_show_cad_documents: flag,
    });
    const rows = await readRows(request, 'DOCUMENTOS', { refusal: 'empty' });
    const server = this.#http.getHttpServer();
    return new RecordList(rows.map((row) => new InstitutionalDocument(row, server)));
  }
}
