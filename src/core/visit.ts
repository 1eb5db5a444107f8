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
  readonly #config = inject(ConfigService);
  readonly #current = signal({ userId: -1, server: this.#server() });
  readonly #atEnd = new Set<() => void>();

  /** The application itself has gone, with calls still under way. */
  #isOver = false;

  /** A new object for each visit. `userId` is -1 between two people's visits. */
  readonly current = this.#current.asReadonly();

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.#isOver = true));
    this.#config.getConfigServerChange().subscribe((server) => {
      if (server !== untracked(this.current).server) this.#begin(-1);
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

  /** Gives the question whether the server, or the person who is signed in now, has gone since. */
  watch(): () => boolean {
    const [visit, server] = [untracked(this.current), this.#server()];
    return () =>
      this.#isOver ||
      server !== this.#server() ||
      (visit.userId >= 0 && visit !== untracked(this.current));
  }

  #server(): string | undefined {
    return untracked(() => this.#config.getConfigValue('server'));
  }

  #begin(userId: number): void {
    this.#current.set({ userId, server: this.#server() });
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
