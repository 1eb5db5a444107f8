import { Injectable } from '@angular/core';
import type { Directory } from '@capacitor/filesystem';
import { base64Of, readDataUrl } from './data-url';
import { isNative, pageAddressOf, platform, type Platform } from './platform';

export type SaveStep = 'permission' | 'probe' | 'folder' | 'write';

export class SaveFailure extends Error {
  constructor(
    readonly step: SaveStep,
    cause?: unknown,
  ) {
    super(`Saving a file failed at: ${step}`, { cause });
  }
}

@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneFiles() : new BrowserFiles()),
})
export abstract class DeviceFiles {
  /**
   * Saves the file. Replaces one with the same name, or adds a number to the name if Android doesn't
   * allow that. Resolves to the address that `DeviceOpener` takes, or rejects with a `SaveFailure`.
   */
  abstract save(file: File): Promise<string>;
  /** An address at which an image element can show the file. */
  abstract preview(file: File): Promise<string>;
  /**
   * Removes the previews and, on Android, the photos taken, of this run or an earlier one. Never
   * fails.
   */
  abstract removePictures(): Promise<void>;
}

/** Saves nothing: in a browser, `DeviceOpener` downloads the file. */
class BrowserFiles implements DeviceFiles {
  async save(file: File) {
    return file.name;
  }

  preview(file: File) {
    return readDataUrl(file);
  }

  async removePictures() {}
}

// On Android 11 and later, the plugin supports the shared documents, but not the downloads.
const SAVE_FOLDERS = {
  android: { directory: 'DOCUMENTS', target: 'TARVELO/' },
  ios: { directory: 'TEMPORARY', target: '' },
} as Record<Platform, { directory: Directory; target: string }>;
const PROBE_FILE = 'permissions.dat';
/** How many names to try. Android won't replace a file that an earlier installation has saved. */
const MOST_NAMES = 9;
const PREVIEWS = { directory: 'CACHE' as Directory, path: 'previews' };
/** Where the camera plugin leaves each photo on Android. */
const PHOTOS = { directory: 'EXTERNAL' as Directory, path: 'Pictures' };

class PhoneFiles implements DeviceFiles {
  readonly #plugin = import('@capacitor/filesystem');
  #previews = 0;

  async save(file: File) {
    const { Filesystem } = await this.#plugin;
    const { directory, target } = SAVE_FOLDERS[platform()];
    const name = plainName(file);

    const probeFile = { directory, path: PROBE_FILE };
    await step('permission', Filesystem.writeFile({ ...probeFile, data: '' }));
    await step('probe', Filesystem.deleteFile(probeFile));
    if (target) {
      const folder = { directory, path: target };
      await Filesystem.stat(folder).catch(() =>
        step('folder', Filesystem.mkdir({ ...folder, recursive: true })),
      );
    }
    const write = (number = 1): Promise<string> =>
      this.#write(directory, target + (number > 1 ? `${number}-` : '') + name, file).catch(
        (cause: unknown) =>
          number === MOST_NAMES || isFull(cause) ? Promise.reject(cause) : write(number + 1),
      );
    return step('write', write());
  }

  async preview(file: File) {
    // The previews are numbered, since phones give many pictures the same name.
    const path = `${PREVIEWS.path}/${++this.#previews}-${plainName(file)}`;
    return pageAddressOf(await this.#write(PREVIEWS.directory, path, file));
  }

  async removePictures() {
    const { Filesystem } = await this.#plugin;
    for (const folder of [PREVIEWS, PHOTOS]) {
      // Without pictures there is no such folder, and `rmdir` fails.
      await Filesystem.rmdir({ ...folder, recursive: true }).catch(() => {});
    }
  }

  async #write(directory: Directory, path: string, file: File) {
    const data = base64Of(await readDataUrl(file));
    return (
      await (await this.#plugin).Filesystem.writeFile({ directory, path, data, recursive: true })
    ).uri;
  }
}

const isFull = (cause: unknown) => String(cause).includes('ENOSPC');

function step<T>(name: SaveStep, work: Promise<T>): Promise<T> {
  return work.catch((cause: unknown) => Promise.reject(new SaveFailure(name, cause)));
}

/**
 * Drops any path from the name: other people's attachments must not be saved outside the folder.
 */
function plainName(file: File): string {
  const name = file.name.split(/[/\\]/).at(-1) ?? '';
  if (['', '.', '..'].includes(name)) throw new SaveFailure('write');
  return name;
}
