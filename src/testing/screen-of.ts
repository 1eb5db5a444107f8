import { BreakpointObserver } from '@angular/cdk/layout';
import type { Provider } from '@angular/core';
import { BehaviorSubject, map } from 'rxjs';

/** Simulates a window's width, which jsdom lacks. Pass `provider` to the test's set-up function. */
export function screenOf(pixels: number): { provider: Provider; resize(pixels: number): void } {
  const width = new BehaviorSubject(pixels);
  const limit = (query: string, name: string) => new RegExp(`${name}: ([\\d.]+)`).exec(query)?.[1];
  const fits = (query: string) =>
    query.includes('width') &&
    width.value >= Number(limit(query, 'min-width') ?? 0) &&
    width.value <= Number(limit(query, 'max-width') ?? Infinity);
  const isMatched = (queries: string | string[]) => [queries].flat().some(fits);
  const observe = (queries: string | string[]) =>
    width.pipe(map(() => ({ matches: isMatched(queries), breakpoints: {} })));
  return {
    provider: { provide: BreakpointObserver, useValue: { isMatched, observe } },
    resize: (pixels) => width.next(pixels),
  };
}
