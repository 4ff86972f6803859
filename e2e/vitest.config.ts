import { defineConfig } from 'vitest/config'

/** The main roads in a real browser, against the build and the development server. */
export default defineConfig({
  test: {
    root: import.meta.dirname,
    silent: 'passed-only',
    // With half as many at once each takes half its time, and all together take no longer.
    maxWorkers: '50%',
    // Limits for a machine that is busy with others; `openPhone` sets that of a single step.
    testTimeout: 120_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 15_000 } },
  },
})
