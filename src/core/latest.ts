/**
 * Tells whether a request is still the latest one, since replies may arrive in any order:
 *
 *     const isLatest = this.#reads.begin();
 *     const rows = await read();
 *     if (isLatest()) this.rows.set(rows);
 */
export class Latest {
  #turn = 0;

  /**
   * Starts a request, which makes all earlier ones outdated. Returns a function that tells whether
   * this one is still the latest.
   */
  begin(): () => boolean {
    this.drop();
    return this.join();
  }

  /** For a further step of the latest request. It becomes outdated together with that request. */
  join(): () => boolean {
    const turn = this.#turn;
    return () => turn === this.#turn;
  }

  /** Makes all requests outdated that are under way. */
  drop(): void {
    this.#turn++;
  }
}
