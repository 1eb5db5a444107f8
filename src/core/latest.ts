/**
 * Lets only the latest of several questions count, in whatever order their answers come:
 *
 *     const isLatest = this.#reads.begin();
 *     const rows = await read();
 *     if (isLatest()) this.rows.set(rows);
 */
export class Latest {
  #turn = 0;

  /** Overtakes what began before. The function tells whether this one still counts. */
  begin(): () => boolean {
    this.drop();
    return this.join();
  }

  /** For a later step of what began last: it overtakes nothing, and is overtaken with it. */
  join(): () => boolean {
    const turn = this.#turn;
    return () => turn === this.#turn;
  }

  /** Nothing that is under way counts any more. */
  drop(): void {
    this.#turn++;
  }
}
