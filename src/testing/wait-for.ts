/** Just below a unit test's own time limit, so that the error says what the test waited for. */
const LIMIT_MS = 28_000;

/**
 * Repeats `check` until it returns `undefined` or a truthy value without throwing. Waits nearly as
 * long as the test may take: while builds keep the machine busy, a dialog takes seconds to open.
 */
export function waitFor<T>(check: () => T): Promise<T> {
  const settled = () => {
    const answer = check();
    // `expect(…)` returns `undefined` when it passes.
    if (answer !== undefined && !answer) throw new Error(`Still waiting for ${check}`);
    return answer;
  };
  return vi.waitFor(settled, { timeout: LIMIT_MS, interval: 10 });
}
