import { inject, Injectable, type Provider } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatPaginatorIntl } from '@angular/material/paginator';
import { merge, startWith, Subject, switchMap } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { injectLostRead } from '@core/lost-read';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';

const LABELS = [
  'firstPageLabel',
  'itemsPerPageLabel',
  'lastPageLabel',
  'nextPageLabel',
  'previousPageLabel',
  'ofLabel',
] as const;

/** The texts of every paginator, from the view "UiPaginator" in the language in use. */
@Injectable({ providedIn: 'root' })
export class KelPaginatorIntl extends MatPaginatorIntl {
  // No words, so that a Portuguese user sees no English while the view is loading.
  override itemsPerPageLabel = '';
  ofLabel = '/';

  constructor() {
    super();
    const viewService = inject(KelNgViewConfigService);
    const again = new Subject<void>();
    const retryIf = injectLostRead(() => again.next());
    merge(inject(ConfigService).getConfigLocaleChange(), again)
      .pipe(
        startWith(''),
        switchMap(() => viewService.loadInterface('UiPaginator', [], [], true)),
        takeUntilDestroyed(),
      )
      .subscribe((config) => {
        retryIf(!config);
        for (const key of LABELS) this[key] = config?.view[key]?.label ?? this[key];
        this.changes.next();
      });
  }

  override getRangeLabel = (page: number, size: number, length: number): string => {
    if (!length || !size) return `0 ${this.ofLabel} ${length}`;
    const start = page * size;
    const end = start < length ? Math.min(start + size, length) : start + size;
    return `${start + 1} - ${end} ${this.ofLabel} ${length}`;
  };
}

/**
 * Put this into the `providers` of each component with a `mat-paginator`. Provided in the root, it
 * would be part of the first download.
 */
export function providePaginatorTexts(): Provider {
  return { provide: MatPaginatorIntl, useExisting: KelPaginatorIntl };
}
