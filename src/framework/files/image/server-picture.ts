import { Directive, effect, ElementRef, inject, Injectable, input, untracked } from '@angular/core';
import { from, Observable, of, switchMap, tap, throwError } from 'rxjs';
import { keptPerPerson } from '@core/user-session';
import { readDataUrl } from '@device/data-url';
import { KelNgUtilService } from '../util-service';

const MOST_KEPT = 30;

/** Keeps the last pictures in memory: a list that shows again must not download them all again. */
@Injectable({ providedIn: 'root' })
class KeptPictures {
  readonly #files = inject(KelNgUtilService);
  readonly #kept = keptPerPerson(() => new Map<string, File>());

  read(address: string): Observable<File | undefined> {
    const kept = untracked(this.#kept);
    if (kept.has(address)) return of(kept.get(address));
    return this.#files.getFile(address, { filename: 'picture', quiet: true }).pipe(
      tap((picture) => {
        if (!picture) return;
        const [oldest] = kept.keys();
        if (kept.size === MOST_KEPT) kept.delete(oldest);
        kept.set(address, picture);
      }),
    );
  }

  forget(address: string): void {
    untracked(this.#kept).delete(address);
  }
}

/**
 * Shows a picture that the server sends only to signed-in users: an `img` element itself would
 * request it without the session. The picture is requested only when it comes into view. After a
 * failure there is no message, but the element's `error` event.
 */
@Directive({ selector: 'img[serverPicture]' })
export class ServerPicture {
  /**
   * Its address on the HR server. Whatever follows a "#" isn't sent, but tells a new picture from the
   * one that was at the same address before.
   */
  readonly serverPicture = input.required<string>();

  constructor() {
    const pictures = inject(KeptPictures);
    const { nativeElement: image } = inject<ElementRef<HTMLImageElement>>(ElementRef);
    const fetchPicture = (address: string) =>
      pictures
        .read(address)
        .pipe(switchMap((file) => (file ? from(readDataUrl(file)) : throwError(() => 'missing'))));

    // The file may be empty, or a gateway's own page. The next download may bring the picture.
    image.addEventListener('error', () => pictures.forget(this.serverPicture()));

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
