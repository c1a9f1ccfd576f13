import { defineConfig } from '@playwright/test';

/** One of its own for each run, which the workers inherit: runs beside each other do not meet. */
const port = (process.env['ZELVORA_PORT'] ??= String(20_000 + (process.pid % 10_000)));

export default defineConfig({
  testDir: '.',
  testMatch: '**/*.e2e.ts',
  outputDir: '../test-results',
  fullyParallel: true,
  workers: 3,
  timeout: 90_000,
  expect: { timeout: 20_000 },
  reporter: process.env['PLAYWRIGHT_JSON_OUTPUT_NAME'] ? [['list'], ['json']] : [['list']],
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    geolocation: { latitude: 41.41, longitude: -81.69 },
    permissions: ['geolocation'],
    launchOptions: { executablePath: process.env['ZELVORA_BROWSER'] ?? '/usr/bin/chromium' },
    trace: 'off',
  },
  webServer: {
    command: `node e2e/serve.mjs ${port}`,
    cwd: '..',
    port: Number(port),
    reuseExistingServer: false,
  },
});
