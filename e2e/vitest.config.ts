import { defineConfig } from 'vitest/config'

/** The main roads in a real browser, against the build and the development server. */
export default defineConfig({
  test: { root: import.meta.dirname, globalSetup: './serve.ts', testTimeout: 60_000, hookTimeout: 60_000 },
})
