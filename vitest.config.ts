import { defineConfig } from 'vitest/config';

// Newer versions of Node have a `localStorage` of their own, and vitest would leave it in place of
// the test page's. Node 20 doesn't know this flag.
const NO_STORAGE = '--no-experimental-webstorage';

// The time limit is only there to end a test that hangs. Rendering a large form takes a second, and
// several seconds on a machine that is busy with the builds.
export default defineConfig({
  test: {
    testTimeout: 30_000,
    silent: 'passed-only',
    execArgv: process.allowedNodeEnvironmentFlags.has(NO_STORAGE) ? [NO_STORAGE] : [],
  },
});
