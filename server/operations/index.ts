import type { Operation } from '../../src/app/endpoints.ts'
import type { Answer, Operations } from '../tenant.ts'

/** Every file beside this one exports the operations of its subject, under its own name: `general.ts` exports `general`. */
const files = import.meta.glob<Record<string, Operations | undefined>>(['./*.ts', '!./index.ts', '!./*.test.ts'], { eager: true })

export const operations: Operations = {}

for (const [path, file] of Object.entries(files)) {
  const name = path.slice(2, -3).replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
  const own = file[name]
  if (!own) throw new Error(`${path} has to export its operations as "${name}"`)
  for (const [operation, answer] of Object.entries(own) as [Operation, Answer][]) {
    if (operations[operation]) throw new Error(`${path} answers ${operation}, which another file does too`)
    operations[operation] = answer
  }
}
