import { inject } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import type { ServerRequest } from '@core/http/read-reply';
import { injectTellSave, readSave } from '@core/http/save-result';

/**
 * Returns a function that waits for a write, and resolves to whether the server has stored it. If
 * so, shows `doneText` to the user. Call it in an injection context.
 */
export function injectConfirmWrite() {
  const http = inject(HttpApiService);
  const tell = injectTellSave();
  return async (request: ServerRequest, doneText: string): Promise<boolean> => {
    const result = await readSave(request, 'envelope');
    if (result.status > 0) http.handleSuccessMessage(doneText);
    // For all other failures, `HttpApiService` has already shown a message.
    else if (result.unconfirmed) tell(result);
    return result.status > 0;
  };
}
