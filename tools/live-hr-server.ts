import { tsImport } from 'tsx/esm/api';
import type { HrServer, startHrServer } from '../hr-server/server';
import { whenEdited } from './when-edited.mjs';

/**
 * After each edit in hr-server/, replaces `hr` with a new server. Users stay signed in, but all
 * other data is back in its first state.
 */
export function renewHrServer(hr: HrServer, log: (line: string) => void, done: () => void): void {
  const port = Number(new URL(hr.url).port);
  let renewing = Promise.resolve();

  async function renew(): Promise<void> {
    try {
      // A plain `import()` would return the old code again; `tsImport` reads the files each time.
      const edited = await tsImport('../hr-server/server.ts', import.meta.url);
      const former = hr;
      await former.close();
      hr = await (edited.startHrServer as typeof startHrServer)({ port, former, log });
      log('hr-server runs with your edit.');
      done();
    } catch (error) {
      console.error(error);
    }
  }
  whenEdited('hr-server', () => (renewing = renewing.then(renew)));
}
