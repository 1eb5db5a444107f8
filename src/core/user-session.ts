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

/**
 * The time for which one person is signed in at one server. Data that services keep about them must
 * end with it: see `keptPerPerson` and `whenPersonChanges`.
 */
@Injectable({ providedIn: 'root' })
export class UserSession {
  readonly #config = inject(ConfigService);
  readonly #current = signal({ userId: -1, server: this.#server() });
  readonly #atEnd = new Set<() => void>();

  /** The app was destroyed: replies that still arrive no longer count. */
  #isOver = false;

  /** A new object for each user session. `userId` is -1 while nobody is signed in. */
  readonly current = this.#current.asReadonly();

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.#isOver = true));
    this.#config.getConfigServerChange().subscribe((server) => {
      if (server !== untracked(this.current).server) this.#begin(-1);
    });
  }

  /** For `AuthService`. Begins a new user session if the person has changed. */
  passTo(userId: number): void {
    if (userId !== untracked(this.current).userId) this.#begin(userId);
  }

  /**
   * Runs `work` whenever the signed-in person or the server changes. Returns the function that
   * stops this.
   */
  atEnd(work: () => void): () => void {
    this.#atEnd.add(work);
    return () => this.#atEnd.delete(work);
  }

  /**
   * Returns a function that tells whether the server or the signed-in person has changed since. If
   * nobody was signed in, a sign-in doesn't count.
   */
  watch(): () => boolean {
    const [session, server] = [untracked(this.current), this.#server()];
    return () =>
      this.#isOver ||
      server !== this.#server() ||
      (session.userId >= 0 && session !== untracked(this.current));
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
 * A writable signal that gets a new value from `create` whenever the signed-in person or the server
 * changes. Call it in an injection context.
 */
export function signalPerPerson<T>(create: () => T): WritableSignal<T> {
  return linkedSignal({
    source: inject(UserSession).current,
    computation: () => untracked(create),
  });
}

/** Runs `work` whenever the signed-in person or the server changes, before screens react. */
export function whenPersonChanges(work: () => void): void {
  inject(DestroyRef).onDestroy(inject(UserSession).atEnd(work));
}
