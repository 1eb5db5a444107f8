/** Just below the limit of a unit test, so that the message says what did not come. */
const LIMIT_MS = 28_000;

/**
 * Settles once `check` neither throws nor gives a falsy answer. It has the time that the test has:
 * on a machine that is busy with the builds, a dialog takes seconds.
 */
export function waitFor<T>(check: () => T): Promise<T> {
  const settled = () => {
    const answer = check();
    // An expectation answers nothing.
    if (answer !== undefined && !answer) throw new Error(`Still waiting for ${check}`);
    return answer;
  };
  return vi.waitFor(settled, { timeout: LIMIT_MS, interval: 10 });
}
