import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { from, Observable, of, switchMap, throwError } from 'rxjs';
import { readDataUrl } from '@device/data-url';
import { KelNgUtilService } from '../util-service';

/**
 * Shows a picture that the server sends only to signed-in users: an `img` element itself would
 * request it without the session. The picture is requested only when it comes into view. After a
 * failure there is no message, but the element's `error` event.
 */
@Directive({ selector: 'img[serverPicture]' })
export class ServerPicture {
  /** Its address on the HR server. */
  readonly serverPicture = input.required<string>();

  constructor() {
    const files = inject(KelNgUtilService);
    const { nativeElement: image } = inject<ElementRef<HTMLImageElement>>(ElementRef);
    const fetchPicture = (address: string) =>
      files
        .getFile(address, { filename: 'picture', quiet: true })
        .pipe(switchMap((file) => (file ? from(readDataUrl(file)) : throwError(() => 'missing'))));

    effect((onCleanup) => {
      const address = this.serverPicture();
      const loading = whenInView(image)
        .pipe(switchMap(() => fetchPicture(address)))
        .subscribe({
          next: (content) => (image.src = content),
          error: () => image.dispatchEvent(new Event('error')),
        });
      onCleanup(() => loading.unsubscribe());
    });
  }
}

function whenInView(element: Element): Observable<unknown> {
  if (!('IntersectionObserver' in window)) return of(true);
  return new Observable((subscriber) => {
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      subscriber.next(true);
    });
    observer.observe(element);
    return () => observer.disconnect();
  });
}
