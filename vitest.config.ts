/*
 * Sorts the tests into three projects by folder, which share the path aliases and time zone
 * through `extends: true`. A test file that matches no `include` pattern does not run.
 */
import { defineConfig } from 'vitest/config';

/**
 * Limits are in milliseconds: a journey's 180 seconds leave room for several polls that wait their
 * full 30.
 */
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    // A zone with a clock change, so that date rules are tried against one.
    env: { TZ: 'Europe/Berlin' },
    projects: [
      {
        extends: true,
        test: { name: 'rules', include: ['src/**/*.test.ts', 'tools/**/*.test.ts'], testTimeout: 30_000 },
      },
      {
        extends: true,
        test: { name: 'backend', include: ['backend/**/*.test.ts'], testTimeout: 30_000, hookTimeout: 60_000 },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/support/globalSetup.ts',
          expect: { poll: { timeout: 30_000 } },
          testTimeout: 180_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
