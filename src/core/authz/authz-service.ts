import { DestroyRef, inject, Injectable, signal, untracked } from '@angular/core';
import {
  defer,
  mergeMap,
  of,
  Subject,
  take,
  timer,
  type Observable,
  type Subscription,
} from 'rxjs';
import { AuthService } from '../auth/auth-service';
import { ConfigService } from '../config/config-service';
import { tellUnreadable } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { isRecord } from '../is-record';
import { Latest } from '../latest';
import { isWorthRetrying } from '../lost-read';

/** A functionality code, such as "VORMI_SUPER_USER". */
export type FunctionalityAtom = string;

/** Only the number 1 grants a code. */
export type Grants = Record<FunctionalityAtom, unknown>;

export interface AuthzProfile {
  loaded: boolean;
  profile: Grants;
}

interface NamedAtom {
  parr_vld_name: FunctionalityAtom;
}

const FIRST_TICK = 1000;
const TICK = 2000;

/** Knows which functionality codes the signed-in user holds. */
@Injectable({ providedIn: 'root' })
export class AuthzService {
  readonly #api = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #state = signal<AuthzProfile>({ loaded: false, profile: {} });
  readonly #change = new Subject<Grants>();
  #refreshCount = 0;
  #remaining = 0;
  #refresh?: Subscription;
  readonly #reads = new Latest();
  /** Codes whose request got no usable reply. They count as denied until it's repeated. */
  readonly #lost = new Set<FunctionalityAtom>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#refresh?.unsubscribe());
  }

  /**
   * Requests codes that the profile lacks. With `force`, requests all and replaces the profile. The
   * former one holds until the reply, and after a failure.
   */
  getAuthz(codes: FunctionalityAtom[], force = false): Observable<Grants> {
    return defer(() => {
      const { loaded, profile } = untracked(this.#state);
      const asked = force ? codes : codes.filter((code) => !Object.hasOwn(profile, code));
      if (loaded && !force) {
        if (this.#refreshCount && this.#remaining) {
          if (!asked.length) return of(profile);
          this.#refresh?.unsubscribe();
        }
        this.#state.set({ loaded: false, profile });
      }

      const stillCounts = this.#reads.join();
      const path = this.#config.restPath('authz/{client}/{source}/utilizador/funcionalidades');
      // A failure needs no message if no right is missing after it.
      const quiet = force || !asked.length;
      const options = { write: false, heavy: false, quiet } as const;
      return this.#api.post(path, { funcionalidades: asked }, options).pipe(
        mergeMap((reply) => {
          const { status, message } = reply;
          // The profile was emptied meanwhile, so this reply may be for the user's former identity.
          if (!stillCounts()) return this.getAuthz(codes);
          // The session was lost, but the screen stays open. Once its user has signed in again,
          // request their rights again.
          if (status <= 0 && this.#auth.held()) {
            return this.#auth.holdEnded.pipe(
              take(1),
              mergeMap((isSameUser) => (isSameUser ? this.getAuthz(codes, force) : of({}))),
            );
          }
          if (status > 0) this.#auth.confirmSession();
          for (const code of asked) {
            if (isWorthRetrying(reply) || reply.withoutEnvelope) this.#lost.add(code);
            else this.#lost.delete(code);
          }
          if (force && status > 0 && !reply.withoutEnvelope) {
            // Keep the rights that another request has brought meanwhile.
            const newer = Object.entries(untracked(this.#state).profile).filter(
              ([code]) => !Object.hasOwn(profile, code),
            );
            this.#state.set({ loaded: false, profile: Object.fromEntries(newer) });
          }
          this.setNgAuthz(status > 0 ? message[0] : undefined);
          if (reply.withoutEnvelope && this.hasUnknownRight(asked)) tellUnreadable(reply);
          return of(this.getAuthzProfile());
        }),
      );
    });
  }

  loadAuthz(atoms: NamedAtom | NamedAtom[]): Observable<Grants> {
    return this.getAuthz([atoms].flat().map((atom) => atom.parr_vld_name));
  }

  /** Whether one of the rights is unknown, since its request got no usable reply. */
  hasUnknownRight(codes: readonly FunctionalityAtom[]): boolean {
    const { profile } = untracked(this.#state);
    return codes.some((code) => this.#lost.has(code) && !Object.hasOwn(profile, code));
  }

  hasAccess(code: FunctionalityAtom): boolean {
    return this.#state().profile[code] === 1;
  }

  getAuthzProfile(): Grants {
    return this.#state().profile;
  }

  setNgAuthz(reply: unknown): void {
    const profile = { ...untracked(this.#state).profile, ...(isRecord(reply) ? reply : {}) };
    this.#state.set({ loaded: true, profile });
    this.#change.next(profile);
    if (this.#refreshCount) this.observableTimer();
  }

  /** Empties the profile. If `setTimer` is on, requests the same codes again. */
  clrAuthzProfile(): void {
    const codes = Object.keys(untracked(this.#state).profile);
    const profile = {};
    this.#reads.drop();
    this.#lost.clear();
    this.#state.set({ loaded: false, profile });
    this.#change.next(profile);
    if (!this.#refreshCount) return;
    this.#refresh?.unsubscribe();
    this.getAuthz(codes).subscribe();
  }

  /** From the next reply on, refreshes the profile every 1 + 2 × `count` seconds. 0 ends that. */
  setTimer(count: number): void {
    this.#refreshCount = count;
    if (!count) this.#refresh?.unsubscribe();
  }

  observableTimer(): void {
    this.#refresh?.unsubscribe();
    this.#refresh = timer(FIRST_TICK, TICK).subscribe((tick) => {
      this.#remaining = Math.max(this.#refreshCount - tick, 0);
      if (this.#remaining) return;
      this.#refresh?.unsubscribe();
      const codes = Object.keys(untracked(this.#state).profile);
      if (this.#refreshCount) this.getAuthz(codes, true).subscribe();
    });
  }

  // Public API: organisations' own screens use these.

  isAuthzLoaded(): boolean {
    return this.#state().loaded;
  }

  onAuthzProfileChange(): Observable<Grants> {
    return this.#change.asObservable();
  }
}
