import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { MessageBar } from '@core/message-bar/message-bar';
import { withExtension } from './file-facts';
import { FileMobileService } from './file-mobile-service';
import { KelNgUtilService, type FileDescriptor } from './util-service';

/**
 * Returns a function that shows `notice`, fetches a file, and opens it on a phone or saves it in a
 * browser. The function informs the user of most failures, and ignores a call for a file that is
 * already loading.
 */
export function injectDownload() {
  const bar = inject(MessageBar);
  const util = inject(KelNgUtilService);
  const device = inject(FileMobileService);
  const underWay = new Set<string>();

  return async (address: string, descriptor: FileDescriptor, notice = ''): Promise<void> => {
    if (underWay.has(address)) return;
    underWay.add(address);
    try {
      // On a phone, the opened file covers the page.
      if (notice) bar.show({ message: notice, status: 0, isPassing: true });
      const file = await firstValueFrom(util.getFile(address, descriptor));
      if (file) await device.createFile(withExtension(file));
    } finally {
      underWay.delete(address);
    }
  };
}
