import { tsImport } from 'tsx/esm/api';
import type { HrServer, startHrServer } from '../hr-server/server';
import { whenEdited } from './when-edited.mjs';

/** After each edit to hr-server, puts a new one in the place of `hr`. It starts with the first data. */
export function renewHrServer(hr: HrServer, log: (line: string) => void, done: () => void): void {
  const port = Number(new URL(hr.url).port);
  let renewing = Promise.resolve();

  async function renew(): Promise<void> {
    try {
      // What was imported once stays as it was, but each of these imports reads the files anew.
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
