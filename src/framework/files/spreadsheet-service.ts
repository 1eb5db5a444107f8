import { HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import type { ApiResponse, ReadRequestOptions } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { FileMobileService } from './file-mobile-service';

const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const AS_FILE: ReadRequestOptions = {
  headers: new HttpHeaders({ 'Content-Type': 'application/json' }),
  responseType: 'blob',
  write: false,
};

/** Requests workbooks from the server's spreadsheet service, and informs the user of failures. */
@Injectable({ providedIn: 'root' })
export class SpreadsheetService {
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #files = inject(FileMobileService);
  readonly #noWorkbook = ownTexts({
    pt: 'Não foi possível criar o ficheiro Excel. Tente mais tarde.',
    en: "The Excel file couldn't be created. Try again later.",
  });

  /** The service's address: `xlsxApi` if it is configured, or else "/xlsx" on the HR server's host. */
  getAddress(): string {
    const { xlsxApi, server = '' } = this.#config.getConfig();
    const [scheme, , host] = server.split('/');
    return xlsxApi || `${scheme}//${host}/xlsx`;
  }

  /**
   * Saves the data at `dataAddress` as a workbook with the layout `modelName`. Resolves to `false`
   * if that fails.
   */
  async exportModel(modelName: string, dataAddress: string, name: string): Promise<boolean> {
    const workbook = await this.get(this.modelAddress(modelName, dataAddress), name);
    return !!workbook && this.save(workbook);
  }

  modelAddress(modelName: string, dataAddress: string): string {
    const service = this.getAddress().replace(/\/*$/, '/');
    return `${service}getXlsx?modelName=${modelName}&url=${dataAddress}`;
  }

  /** The workbook at that address, or `undefined` after a failure. */
  async get(address: string, name: string): Promise<File | undefined> {
    return this.#toWorkbook(await firstValueFrom(this.#http.read(address, {}, AS_FILE)), name);
  }

  /** The workbook that the service creates from `body`, or `undefined` after a failure. */
  async post(query: string, body: object, name: string): Promise<File | undefined> {
    const reply = await firstValueFrom(this.#http.post(this.getAddress() + query, body, AS_FILE));
    return this.#toWorkbook(reply, name);
  }

  /** Adds ".xlsx" to the workbook's name, and downloads it in a browser or opens it on a phone. */
  save(workbook: File): Promise<boolean> {
    return this.#files.createFile(
      new File([workbook], `${workbook.name}.xlsx`, { type: WORKBOOK }),
    );
  }

  async #toWorkbook({ status, message: [content] }: ApiResponse, name: string) {
    if (status <= 0) return undefined;
    if (content instanceof Blob && (await mayBeWorkbook(content))) {
      return new File([content], name, { type: WORKBOOK });
    }
    this.#http.handleErrorMessage(this.#noWorkbook(), {}, 0);
    return undefined;
  }
}

/**
 * Whether the content may be a workbook. It may also be a gateway's error page, which can come with
 * status 200 and the wrong MIME type.
 */
async function mayBeWorkbook(content: Blob): Promise<boolean> {
  if (/html|json/.test(content.type)) return false;
  return /^\s*[^\s<{[]/.test(await content.slice(0, 256).text());
}
