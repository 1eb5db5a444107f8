import { HttpErrorResponse } from '@angular/common/http';

declare global {
  interface Window {
    /** Set by index.html. `response` resolves to `undefined` if no reply came. */
    earlyFile?: { name: string; response: Promise<Response | undefined> };
  }
}

/**
 * The content of the file, if index.html has already requested it. If that request failed, rejects
 * as `HttpClient` would. Returns the content only once, so that a retry sends a new request.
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
