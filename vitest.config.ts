import { defineConfig } from 'vitest/config';

// The limit is there to end a test that hangs. Drawing a large form takes a second, and several
// on a machine that is busy with the builds.
export default defineConfig({ test: { testTimeout: 30_000, silent: 'passed-only' } });
