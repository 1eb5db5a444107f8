import { Injectable } from '@angular/core';
import { download } from './download';
import { isNative } from './platform';

/** The `status` of a failure when no installed application can open this type of file. */
export const NO_APPLICATION = 9;

/** Shows a saved file to the user. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneOpener() : new BrowserOpener()),
})
export abstract class DeviceOpener {
  /** Resolves to `undefined` once the file is open, else to the failure's status. */
  abstract open(address: string, file: File): Promise<{ status: number } | undefined>;
}

class BrowserOpener implements DeviceOpener {
  async open(_address: string, file: File) {
    download(file);
    return undefined;
  }
}

/** The plugin's code for what we call `NO_APPLICATION`. The plugin's '9' means "file not found". */
const TYPE_NOT_SUPPORTED = '8';

class PhoneOpener implements DeviceOpener {
  async open(filePath: string, file: File) {
    try {
      const { FileOpener } = await import('@capacitor-community/file-opener');
      await FileOpener.open({ filePath, contentType: file.type });
      return undefined;
    } catch (failure) {
      const { code } = failure as { code?: string };
      return { status: code === TYPE_NOT_SUPPORTED ? NO_APPLICATION : 0 };
    }
  }
}
