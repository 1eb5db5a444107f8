import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { isWorthRetrying } from '../lost-read';
import type { ApiResponse } from './api-response';

interface Write {
  area: string;
  ended: Promise<void>;
}

/**
 * Tracks the requests with `write: true`, which change what screens show. Each belongs to the area
 * whose screen sent it: what that area's screens have read before the write ended may be out of
 * date.
 */
@Injectable({ providedIn: 'root' })
export class Writes {
  readonly #router = inject(Router);
  readonly #underWay = new Set<Write>();
  readonly #stored = new Subject<string>();

  /**
   * Emits the area of each write that ends without refusal, before the write's sender gets the
   * reply. Also emits the open area when its data has changed elsewhere.
   */
  readonly stored = this.#stored.asObservable();
  /**
   * How many writes have ended without refusal, plus the changes made elsewhere. Data read at a
   * lower count may be out of date.
   */
  count = 0;
  /** How many writes got no clear reply, and so may not have been stored. */
  readonly unanswered = signal(0);
  /** Emits when the user wants to check on the screen whether such a write was stored. */
  readonly checked = new Subject<void>();

  /**
   * For `HttpApiService`. Call the returned function when the write ends, with its reply if one
   * came.
   */
  begin(): (reply?: ApiResponse) => void {
    let end!: () => void;
    const write = { area: this.openArea(), ended: new Promise<void>((resolve) => (end = resolve)) };
    this.#underWay.add(write);
    return (reply) => {
      if (!this.#underWay.delete(write)) return;
      end();
      if (reply && reply.status <= 0 && !isWorthRetrying(reply)) return;
      if (!reply || reply.status <= 0 || reply.withoutEnvelope)
        this.unanswered.update((count) => count + 1);
      this.emitStored(write.area);
    };
  }

  /** Whether any screen's write still waits for its reply. */
  isAnyUnderWay(): boolean {
    return this.#underWay.size > 0;
  }

  /** Whether a write of the open area still waits for its reply. */
  isUnderWay(): boolean {
    return this.#here().length > 0;
  }

  /** Returns a function that tells whether anything may have been stored since, or soon will be. */
  watch(): () => boolean {
    const before = this.count;
    return () => before !== this.count || this.isUnderWay();
  }

  /**
   * Reads after all writes of the open area have ended, so that the data contains their changes.
   */
  async after<T>(read: () => Promise<T>): Promise<T> {
    while (this.isUnderWay()) await Promise.all(this.#here().map(({ ended }) => ended));
    return read();
  }

  /** Makes the area's screens read again. */
  emitStored(area = this.openArea()): void {
    this.count++;
    this.#stored.next(area);
  }

  #here(): Write[] {
    const area = this.openArea();
    return [...this.#underWay].filter((write) => write.area === area);
  }

  /** The open area, such as "Despesas" in "/fenwa/Despesas/Relatorio". */
  openArea(): string {
    return this.#router.url.split(/[/?#]/)[2] ?? '';
  }
}
