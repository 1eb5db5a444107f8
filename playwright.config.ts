import { defineConfig } from '@playwright/test';
import { launchOptions } from './tools/chromium';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  reporter: 'list',
  timeout: 90_000,
  expect: { timeout: 10_000 },
  use: { trace: 'retain-on-failure', actionTimeout: 15_000, launchOptions: launchOptions() },
});
