import { defineConfig } from '@playwright/test'

/** End-to-end tests drive the real program, each on a profile of its own. */
export default defineConfig({
  testDir: 'test/e2e',
  outputDir: 'test-results',
  globalSetup: './test/e2e/build.ts',
  fullyParallel: true,
  workers: 4,
  retries: process.env.CI ? 1 : 0,
  // Long enough for a machine that has other work too: what a step waits for comes much sooner.
  timeout: 120_000,
  expect: { timeout: 30_000 },
  reporter: 'list',
})
