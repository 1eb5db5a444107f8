/** Just below a unit test's own time limit, so that the error says what the test waited for. */
const LIMIT_MS = 28_000;

/**
 * Resolves once `check` neither throws nor returns a falsy value other than `undefined`. It waits
 * nearly as long as the test may take: while builds keep the machine busy, a dialog takes seconds.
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
