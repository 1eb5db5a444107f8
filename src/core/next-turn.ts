import { asyncScheduler, subscribeOn, type MonoTypeOperatorFunction } from 'rxjs';

/** Runs `work` in the next turn of the event loop. All such work shares one queue and keeps its order. */
export function nextTurn(work: () => void): void {
  setTimeout(work);
}

/**
 * For a read that the screen can show without. A browser keeps six requests open to one server, and
 * this one must not take the place of those that the screen waits for.
 */
export function afterTheOthers<T>(): MonoTypeOperatorFunction<T> {
  return subscribeOn(asyncScheduler);
}
