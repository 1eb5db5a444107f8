import type { HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defaultIfEmpty, forkJoin, map, mergeMap, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { download } from '@device/download';
import { tellUnreadable } from '@core/http/api-response';

export interface FileDescriptor {
  /** Sent in addition to the usual headers. */
  headers?: HttpHeaders;
  filename: string;
  mimetype?: string;
  id?: string | number;
  /** The user isn't informed of a failure. */
  quiet?: boolean;
}

export type DownloadedFile = File & Pick<FileDescriptor, 'id'>;

/** Fetches files from the server, and saves them in a browser. */
@Injectable({ providedIn: 'root' })
export class KelNgUtilService {
  readonly #http = inject(HttpApiService);

  static isIE(): boolean {
    return 'documentMode' in document && !!document.documentMode;
  }

  static downloadFile(file: File): void {
    if (KelNgUtilService.isIE()) {
      (navigator as { msSaveBlob?(data: Blob, name: string): void }).msSaveBlob?.(file, file.name);
      return;
    }
    download(file);
  }

  /** Emits once: the file, or `undefined` after a failure. It informs the user unless `quiet`. */
  getFile(
    address: string,
    descriptor: FileDescriptor,
    verb: 'GET' | 'POST' = 'GET',
  ): Observable<DownloadedFile | undefined> {
    const { filename, mimetype, id, headers, quiet } = descriptor;
    // Some servers send a file only in reply to a POST. Such a POST changes nothing, hence
    // `write: false`.
    const read = { responseType: 'blob', write: false, quiet } as const;
    const options = { ...read, ...(headers && { headers }) };
    const request =
      verb === 'GET'
        ? this.#http.read<Blob | null>(address, {}, options)
        : this.#http.post<Blob | null>(address, null, options);
    return request.pipe(
      mergeMap(async (reply) => {
        const [data] = reply.message;
        if (reply.status <= 0) return undefined;
        if (!data || (await isPageInstead(data, mimetype))) {
          tellUnreadable(reply);
          return undefined;
        }
        return Object.assign(new File([data], filename, { type: mimetype || data.type }), { id });
      }),
    );
  }

  // Public API: organisations' own screens use these.

  /** Emits once, with the files that arrived. */
  getFiles(address: string, descriptors: FileDescriptor[]): Observable<DownloadedFile[]> {
    return forkJoin(descriptors.map((descriptor) => this.getFile(address, descriptor))).pipe(
      map((files) => files.filter((file) => !!file)),
      defaultIfEmpty([]),
    );
  }
}

/** Whether the reply is HTML or JSON instead of the announced type, such as an error page. */
async function isPageInstead(data: Blob, announced = ''): Promise<boolean> {
  if (!announced || announced.includes('octet-stream')) return false;
  const kind = /html|json/.exec(data.type)?.[0];
  if (kind) return !announced.includes(kind);
  // The server may send such a page with the announced type. Then look at the content, but only for
  // images and PDFs: other files may really begin like HTML or JSON.
  if (!/^image\/|pdf/.test(announced)) return false;
  return /^\s*(<!doctype html|<html|\{\s*")/i.test(await data.slice(0, 64).text());
}
