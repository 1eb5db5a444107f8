import { asyncScheduler, subscribeOn, type MonoTypeOperatorFunction } from 'rxjs';

/** Runs `work` in the next turn of the event loop. Several calls run in their order. */
export function nextTurn(work: () => void): void {
  setTimeout(work);
}

/**
 * Delays a read that the screen doesn't wait for. A browser sends only six requests at a time to
 * one server, and those that the screen waits for must go first.
 */
export function afterTheOthers<T>(): MonoTypeOperatorFunction<T> {
  return subscribeOn(asyncScheduler);
}
