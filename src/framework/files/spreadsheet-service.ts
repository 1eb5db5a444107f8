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

/** Asks the server's spreadsheet service for a workbook, and saves it. It tells every failure itself. */
@Injectable({ providedIn: 'root' })
export class SpreadsheetService {
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #files = inject(FileMobileService);
  readonly #noWorkbook = ownTexts({
    pt: 'O servidor não enviou uma folha de cálculo. Tente de novo mais tarde.',
    en: 'The server did not send a spreadsheet. Try again later.',
  });

  /** `xlsxApi`, else "/xlsx" on the server's host. */
  getAddress(): string {
    const { xlsxApi, server = '' } = this.#config.getConfig();
    const [scheme, , host] = server.split('/');
    return xlsxApi || `${scheme}//${host}/xlsx`;
  }

  /** Saves the workbook that a model makes of the data at `dataAddress`. False when that failed. */
  async exportModel(modelName: string, dataAddress: string, name: string): Promise<boolean> {
    const workbook = await this.get(this.modelAddress(modelName, dataAddress), name);
    return !!workbook && this.save(workbook);
  }

  modelAddress(modelName: string, dataAddress: string): string {
    const service = this.getAddress().replace(/\/*$/, '/');
    return `${service}getXlsx?modelName=${modelName}&url=${dataAddress}`;
  }

  /** The workbook at that address; nothing when none came. */
  async get(address: string, name: string): Promise<File | undefined> {
    return this.#toWorkbook(await firstValueFrom(this.#http.read(address, {}, AS_FILE)), name);
  }

  /** The workbook that the service makes of `body`; nothing when none came. */
  async post(query: string, body: object, name: string): Promise<File | undefined> {
    const reply = await firstValueFrom(this.#http.post(this.getAddress() + query, body, AS_FILE));
    return this.#toWorkbook(reply, name);
  }

  /** Saves it under its name and ".xlsx": a download in a browser, a file that opens on the phone. */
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

/** A gateway's error page comes with status 200 too, and not always under its true type. */
async function mayBeWorkbook(content: Blob): Promise<boolean> {
  if (/html|json/.test(content.type)) return false;
  return /^\s*[^\s<{[]/.test(await content.slice(0, 256).text());
}
