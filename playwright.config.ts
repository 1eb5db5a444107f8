import { defineConfig } from '@playwright/test';
import { launchOptions } from './tools/chromium';

export default defineConfig({
  testDir: 'e2e',
  // `builds.spec.ts` needs the builds that ship. `npm test -- --builds` makes them first.
  testIgnore: process.env['REAL_BUILDS'] ? [] : 'builds.spec.ts',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  reporter: 'list',
  timeout: 90_000,
  expect: { timeout: 10_000 },
  use: {
    // Most tests reuse the page of the test before. Playwright resets its storage, routes and
    // emulation. After `setOffline`, `grantPermissions` or DevTools, a test must clean up itself.
    reuseContext: true,
    // A test about animations turns them on:
    // test.use({ contextOptions: { reducedMotion: 'no-preference' } })
    contextOptions: { reducedMotion: 'reduce' },
    // No traces by default, as they double the cost of a test. Turn them on with --trace=on.
    screenshot: 'only-on-failure',
    actionTimeout: 15_000,
    launchOptions: launchOptions(),
  },
});
