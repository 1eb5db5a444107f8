import { DOCUMENT, inject } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { asText } from '@framework/values/texts';

/** A "/" in a reference or a place would name a folder on the device. */
export const fileNameOf = (name: unknown, extension: string) =>
  `${asText(name).replaceAll('/', '-')}.${extension}`;

/** Gives the function that sends a browser window to a link below the server's address. */
export function injectOpenLink() {
  const http = inject(HttpApiService);
  const window = inject(DOCUMENT).defaultView;
  return (link: string, target: '_self' | '_blank') =>
    void window?.open(http.getHttpServer() + link, target, 'noopener');
}
