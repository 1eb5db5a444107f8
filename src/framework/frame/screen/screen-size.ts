import { BreakpointObserver } from '@angular/cdk/layout';
import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';

export type ScreenAlias = 'xs' | 'sm' | 'md' | 'lg' | 'xl';

const WIDEST_FIRST: [ScreenAlias, string][] = [
  ['xl', '(min-width: 1920px)'],
  ['lg', '(min-width: 1280px)'],
  ['md', '(min-width: 960px)'],
  ['sm', '(min-width: 600px)'],
];

/**
 * How wide the window is. That doesn't tell the phone app from a browser: tablets are wide, and a
 * browser's window may be narrow.
 */
@Injectable({ providedIn: 'root' })
export class ScreenSize {
  readonly #observer = inject(BreakpointObserver);

  readonly alias = toSignal(
    this.#observer.observe(WIDEST_FIRST.map(([, query]) => query)).pipe(map(() => this.#measure())),
    { initialValue: this.#measure() },
  );

  /** From 960 px: "md" and above. */
  readonly isWide = computed(() => this.alias() !== 'xs' && this.alias() !== 'sm');

  #measure(): ScreenAlias {
    return WIDEST_FIRST.find(([, query]) => this.#observer.isMatched(query))?.[0] ?? 'xs';
  }
}
