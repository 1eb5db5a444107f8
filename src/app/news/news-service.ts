import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { readWholeList } from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import { KelNgUtilService } from '@framework/files/util-service';
import type { NewsDocument, NewsItem, NewsRow } from './news-item';

/** Reads the news, and passes the selected item from the list to its page. */
@Injectable({ providedIn: 'root' })
export class NewsService {
  readonly #http = inject(HttpApiService);
  readonly #util = inject(KelNgUtilService);
  readonly #item = signalPerPerson<NewsItem | undefined>(() => undefined);

  get(): Promise<NewsRow[]> {
    const request = this.#http.read('hux_mng_tools_json.get_hux_portal_noticias_active');
    return readWholeList<NewsRow>(request, { refusal: 'empty' });
  }

  /**
   * Downloads the documents, in the order of `docs`. Those that can't be downloaded are left out.
   */
  async getFiles(docs: NewsDocument[]): Promise<File[]> {
    const downloads = docs.map(({ ID, DOC_LINK, NOME, MIMETYPE }) =>
      firstValueFrom(this.#util.getFile(DOC_LINK, { id: ID, filename: NOME, mimetype: MIMETYPE })),
    );
    return (await Promise.all(downloads)).filter((file) => !!file);
  }

  setNoticia(item: NewsItem | undefined): void {
    this.#item.set(item);
  }

  getNoticia(): NewsItem | undefined {
    return this.#item();
  }
}
