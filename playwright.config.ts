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
  // A trace doubles what a journey costs: ask for one with --trace=on.
  use: { screenshot: 'only-on-failure', actionTimeout: 15_000, launchOptions: launchOptions() },
});
