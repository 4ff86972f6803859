import { defineConfig } from 'vitest/config'

/** The main roads in a real browser, against the build and the development server. */
export default defineConfig({
  test: { root: import.meta.dirname, testTimeout: 120_000, hookTimeout: 60_000, silent: 'passed-only' },
})
