import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { DeviceCamera } from '@device/device-camera';
import { DeviceFiles, SaveFailure, type SaveStep } from '@device/device-files';
import { DeviceOpener, NO_APPLICATION } from '@device/device-opener';
import { KelNgUtilService } from './util-service';
import { typeText } from './file-facts';
import { KelNgUiFileService } from './file-service';
import type { ProcessId, WfmDocument } from './wfm-document';

type Failure = SaveStep | 'open' | 'noApplication';

const FAILURES: Record<'pt' | 'en', Record<Failure, string>> = {
  pt: {
    permission: 'Sem permissões para gravar ficheiros',
    probe: '',
    folder: 'Falha a criar directório',
    write: 'Falha a gravar ficheiro',
    open: 'Falha a abrir o ficheiro',
    noApplication: 'Não existe aplicação instalada para abrir ficheiros to tipo',
  },
  en: {
    permission: 'No permission to save files',
    probe: '',
    folder: 'The folder could not be created',
    write: 'The file could not be saved',
    open: 'The file could not be opened',
    noApplication: 'You have no application that opens files of type',
  },
};

/**
 * Saves, opens and previews files on the device, and takes photos. The methods never reject: they
 * inform the user of most failures themselves, and `camera` only logs them.
 */
@Injectable({ providedIn: 'root' })
export class FileMobileService {
  readonly #documents = inject(KelNgUiFileService);
  readonly #util = inject(KelNgUtilService);
  readonly #http = inject(HttpApiService);
  readonly #files = inject(DeviceFiles);
  readonly #opener = inject(DeviceOpener);
  readonly #camera = inject(DeviceCamera);
  readonly #failures = ownTexts(FAILURES);

  /** Saves the file on a phone and opens it; in a browser, downloads it. False after a failure. */
  async createFile(file: File): Promise<boolean> {
    try {
      const failure = await this.#opener.open(await this.#files.save(file), file);
      if (failure?.status === NO_APPLICATION) {
        this.#tell(`${this.#failures().noApplication} ${typeText(file)}`);
      } else if (failure) {
        this.#tell(this.#failures().open);
      }
      return !failure;
    } catch (failure) {
      this.#tell(this.#failures()[failure instanceof SaveFailure ? failure.step : 'write']);
      return false;
    }
  }

  /** An address at which an image element can show the file. */
  async readFile(file: File): Promise<string | undefined> {
    try {
      return await this.#files.preview(file);
    } catch {
      this.#tell(this.#failures().write);
      return undefined;
    }
  }

  async camera(): Promise<File | undefined> {
    try {
      const picture = await this.#camera.takePicture();
      if (typeof picture !== 'string') return picture;
      const filename = picture.slice(picture.lastIndexOf('/') + 1);
      const read = this.#util.getFile(picture, { filename, mimetype: 'image/jpeg' });
      return await firstValueFrom(read);
    } catch (failure) {
      console.log(failure);
      return undefined;
    }
  }

  #tell(message: string): void {
    if (message) this.#http.handleErrorMessage(message, {}, 0);
  }

  // Public API: organisations' own screens use these.

  getFile(document: WfmDocument): Observable<File | undefined> {
    return this.#documents.getFile(document);
  }

  getFiles(): File[] {
    return this.#documents.getFiles();
  }

  getWfmDocuments(wfProcId: ProcessId = ''): Promise<WfmDocument[]> {
    return this.#documents.getWfmDocuments(wfProcId);
  }
}
