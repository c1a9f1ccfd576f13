import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['src/**/*.spec.ts', 'local/**/*.spec.ts', 'tools/**/*.spec.ts'],
    environment: 'node',
    setupFiles: ['tools/patient-tests.ts'],
    // Only what hangs fails, also on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
