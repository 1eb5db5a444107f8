import { defineConfig } from 'vitest/config';

// The time limit is only there to end a test that hangs. Rendering a large form takes a second, and
// several seconds on a machine that is busy with the builds.
export default defineConfig({ test: { testTimeout: 30_000, silent: 'passed-only' } });
