import {
  computed,
  DestroyRef,
  inject,
  Injectable,
  linkedSignal,
  signal,
  untracked,
  type Signal,
  type WritableSignal,
} from '@angular/core';
import { ConfigService } from './config/config-service';

/** The time for which one person is signed in at one server. Whatever is kept of them ends with it. */
@Injectable({ providedIn: 'root' })
export class Visit {
  readonly #current = signal({ userId: -1 });
  readonly #atEnd = new Set<() => void>();

  /** A new object for each visit. `userId` is -1 between two people's visits. */
  readonly current = this.#current.asReadonly();

  constructor() {
    const config = inject(ConfigService);
    let server = untracked(() => config.getConfigValue('server'));
    config.getConfigServerChange().subscribe((next) => {
      if (next !== server) this.#begin(-1);
      server = next;
    });
  }

  /** For `AuthService`. The same person again goes on with their visit. */
  passTo(userId: number): void {
    if (userId !== untracked(this.current).userId) this.#begin(userId);
  }

  /** Gives the function that takes `work` off again. */
  atEnd(work: () => void): () => void {
    this.#atEnd.add(work);
    return () => this.#atEnd.delete(work);
  }

  #begin(userId: number): void {
    this.#current.set({ userId });
    for (const work of [...this.#atEnd]) untracked(work);
  }
}

/**
 * Gives the same value while the same person is signed in at the same server, then a new one. Call
 * it in an injection context.
 */
export function keptPerPerson<T>(create: () => T): Signal<T> {
  return computed(signalPerPerson(create));
}

/**
 * A signal that starts anew with a sign-out and with a change of identity or server. Call it in an
 * injection context.
 */
export function signalPerPerson<T>(create: () => T): WritableSignal<T> {
  return linkedSignal({ source: inject(Visit).current, computation: () => untracked(create) });
}

/** Runs `work` at each sign-out, sign-in and change of identity or server, before any screen hears of it. */
export function whenPersonChanges(work: () => void): void {
  inject(DestroyRef).onDestroy(inject(Visit).atEnd(work));
}
