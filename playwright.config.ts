import { defineConfig } from '@playwright/test';
import { launchOptions } from './tools/chromium';

export default defineConfig({
  testDir: 'e2e',
  // It needs the builds that ship, which only `npm test -- --builds` makes.
  testIgnore: process.env['REAL_BUILDS'] ? [] : 'builds.spec.ts',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  reporter: 'list',
  timeout: 90_000,
  expect: { timeout: 10_000 },
  use: {
    // A worker keeps its page, whose storage, routes and emulation are set back between journeys.
    // What it changes by `setOffline`, `grantPermissions` or DevTools, a journey takes back itself.
    reuseContext: true,
    // A journey about motion asks for it: test.use({ contextOptions: { reducedMotion: 'no-preference' } }).
    contextOptions: { reducedMotion: 'reduce' },
    // A trace doubles what a journey costs: ask for one with --trace=on.
    screenshot: 'only-on-failure',
    actionTimeout: 15_000,
    launchOptions: launchOptions(),
  },
});
