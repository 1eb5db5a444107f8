import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { mayComeBack } from '../lost-read';
import type { ApiResponse } from './api-response';

interface Write {
  area: string;
  ended: Promise<void>;
}

/**
 * Every request that changes something. It belongs to the area whose screen sent it, and what that
 * area's screens have read before its end may be older.
 */
@Injectable({ providedIn: 'root' })
export class Writes {
  readonly #router = inject(Router);
  readonly #underWay = new Set<Write>();
  readonly #stored = new Subject<string>();

  /** The area of each write that the server has not refused, before its sender hears the reply. */
  readonly stored = this.#stored.asObservable();
  /** How many writes the server has not refused. What was read at another count may be older. */
  count = 0;
  /** How many of these writes nobody knows for certain to have been stored. */
  readonly unanswered = signal(0);
  /** Emits when the user wants to see what has become of those. */
  readonly checked = new Subject<void>();

  /** For `HttpApiService`. Gives the function that takes the reply, or nothing where none came. */
  begin(): (reply?: ApiResponse) => void {
    let end!: () => void;
    const write = { area: this.openArea(), ended: new Promise<void>((resolve) => (end = resolve)) };
    this.#underWay.add(write);
    return (reply) => {
      if (!this.#underWay.delete(write)) return;
      end();
      if (reply && reply.status <= 0 && !mayComeBack(reply)) return;
      if (!reply || reply.status <= 0 || reply.bare) this.unanswered.update((count) => count + 1);
      this.tellStored(write.area);
    };
  }

  /** Whether a press of the user's, on whatever screen, still awaits its answer. */
  isAnyUnderWay(): boolean {
    return this.#underWay.size > 0;
  }

  /** Whether what the open area shows may be changing right now. */
  isUnderWay(): boolean {
    return this.#here().length > 0;
  }

  /** Gives the question whether anything may have been stored since, or is about to be. */
  watch(): () => boolean {
    const before = this.count;
    return () => before !== this.count || this.isUnderWay();
  }

  /** For whoever shows a record: its read waits until nothing changes any more what the area shows. */
  async after<T>(read: () => Promise<T>): Promise<T> {
    while (this.isUnderWay()) await Promise.all(this.#here().map(({ ended }) => ended));
    return read();
  }

  /** Whoever shows the area reads it again. */
  tellStored(area = this.openArea()): void {
    this.count++;
    this.#stored.next(area);
  }

  #here(): Write[] {
    const area = this.openArea();
    return [...this.#underWay].filter((write) => write.area === area);
  }

  /** "Despesas" of "/fenwa/Despesas/Relatorio". */
  openArea(): string {
    return this.#router.url.split(/[/?#]/)[2] ?? '';
  }
}
