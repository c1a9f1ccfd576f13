import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['src/**/*.spec.ts', 'local/**/*.spec.ts', 'tools/**/*.spec.ts'],
    environment: 'node',
  },
});
