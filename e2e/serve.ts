/*
 * Serves the build in `.cache/www` on a free port, provides its first local address to the tests,
 * and returns the function that closes the server.
 */
import { preview } from 'vite'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    address: string
  }
}

export default async function serve(project: TestProject) {
  const server = await preview({ root: `${import.meta.dirname}/..`, build: { outDir: '.cache/www' }, preview: { port: 0, strictPort: false }, logLevel: 'error' })
  project.provide('address', server.resolvedUrls!.local[0])
  return () => server.close()
}
