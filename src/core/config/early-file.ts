import { HttpErrorResponse } from '@angular/common/http';

declare global {
  interface Window {
    /** Set by index.html. A request that failed has no response. */
    earlyFile?: { name: string; response: Promise<Response | undefined> };
  }
}

/**
 * The content of the file, if index.html has asked for it already. It fails as a request of ours
 * does, and is given only once, so that a retry asks anew.
 */
export function takeEarlyFile(name: string): Promise<unknown> | undefined {
  const early = window.earlyFile;
  window.earlyFile = undefined;
  if (early?.name !== name) return undefined;
  return early.response.then(async (response) => {
    // eslint-disable-next-line @typescript-eslint/only-throw-error -- Angular's HTTP failures are no Errors
    if (!response?.ok) throw new HttpErrorResponse({ status: response?.status });
    return JSON.parse((await response.text()) || 'null');
  });
}
