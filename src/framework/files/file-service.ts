import { inject, Injectable } from '@angular/core';
import { firstValueFrom, merge, of, type Observable } from 'rxjs';
import { returnsLate } from '@core/returns-late';
import { HttpApiService } from '@core/http/http-api-service';
import { Writes } from '@core/http/writes';
import { whenPersonChanges } from '@core/user-session';
import { nothingIfUnread, readRows } from '@core/http/read-reply';
import { KelNgUtilService } from './util-service';
import type { ProcessId, WfmDocument } from './wfm-document';

const PROCESS_DOCUMENTS = 'wfui_service_json.get_wfm_proc_documents';

export interface ProcessAttachments {
  documents: WfmDocument[];
  /** In the order of the documents. One without a link, or whose download failed, has no file. */
  files: File[];
  /** False if the list, or one of its files, could not be read. */
  complete: boolean;
  /** The documents whose download failed. */
  unread: WfmDocument[];
}

interface Process {
  documents: WfmDocument[];
  downloads: { link: string; file: File }[];
}

interface Reading {
  id: string;
  documents: Promise<WfmDocument[] | undefined>;
  process: Promise<Process | undefined>;
}

/**
 * Reads the documents of a workflow process with their files, and caches those of the latest
 * process. Each caller gets its own copy of the lists.
 */
@Injectable({ providedIn: 'root' })
export class KelNgUiFileService {
  readonly #http = inject(HttpApiService);
  readonly #util = inject(KelNgUtilService);
  #current?: Reading;
  #downloads: Process['downloads'] = [];

  constructor() {
    // Empties the cache after each save, and when the user returns after some minutes: the
    // documents may have changed, also on another device.
    merge(inject(Writes).stored, returnsLate()).subscribe(() => void this.getAttachments(''));
    whenPersonChanges(() => void this.getAttachments(''));
  }

  /** Whether the page's connection is secure. Otherwise browsers don't allow the camera. */
  static isSecure(page: Pick<Location, 'protocol' | 'hostname'> = location): boolean {
    return page.protocol === 'https:' || page.hostname === '127.0.0.1';
  }

  /** The process's documents. Call it without an id to empty the cache if they may have changed. */
  async getWfmDocuments(wfProcId: ProcessId = ''): Promise<WfmDocument[]> {
    return (await this.getAttachments(wfProcId)).documents;
  }

  /**
   * The documents with their files, even if another process is requested meanwhile. `tellList` gets
   * the documents as soon as they are known, before their files have loaded.
   */
  async getAttachments(
    wfProcId: ProcessId,
    tellList: (documents: WfmDocument[]) => void = () => {},
  ): Promise<ProcessAttachments> {
    const id = String(wfProcId || '');
    if (id !== this.#current?.id) {
      this.#downloads = [];
      this.#current = id ? this.#read(id) : undefined;
    }
    const asked = this.#current;
    tellList((await asked?.documents) ?? []);
    const process = await asked?.process;
    const documents = [...(process?.documents ?? [])];
    const files = process?.downloads.map(({ file }) => file) ?? [];
    const unread = documents.filter(
      ({ link }) => link && !process?.downloads.some((download) => download.link === link),
    );
    const complete = !id || (!!process && !unread.length);
    if (asked === this.#current) {
      if (process) this.#downloads = process.downloads;
      // A failure is not kept, so the next call asks again.
      if (!complete) this.#current = undefined;
    }
    return { documents, files, complete, unread };
  }

  #read(id: string): Reading {
    const request = this.#http.read(PROCESS_DOCUMENTS, { pv_ins_mdl_id: id });
    const documents = readRows<WfmDocument>(request, 'documents', { blank: 'fails' }).catch(
      nothingIfUnread,
    );
    return { id, documents, process: documents.then((list) => list && this.#fetch(list)) };
  }

  async #fetch(documents: WfmDocument[]): Promise<Process> {
    const downloads = await Promise.all(
      documents.map(async (document) => {
        if (!document.link) return [];
        const file = await firstValueFrom(this.#download(document));
        return file ? [{ link: document.link, file }] : [];
      }),
    );
    return { documents, downloads: downloads.flat() };
  }

  #download({ link, fileName, extension }: WfmDocument): Observable<File | undefined> {
    return this.#util.getFile(link, { filename: fileName, mimetype: extension });
  }

  // Public API: organisations' own screens use these.

  static isIE(): boolean {
    return KelNgUtilService.isIE();
  }

  /**
   * Emits once: the file, or `undefined` if it could not be read. While files of a process are
   * cached, it finds only those.
   */
  getFile(document: WfmDocument): Observable<File | undefined> {
    if (!this.#downloads.length) return this.#download(document);
    // Documents are matched by link, since several photos may have the same name.
    const cached = this.#downloads.find(({ link }) => link === document.link);
    return of(cached?.file);
  }

  getFiles(): File[] {
    return this.#downloads.map(({ file }) => file);
  }
}
