import type { Operations } from '../tenant.ts'

/** Every file beside this one exports the operations of its subject. */
const files = import.meta.glob<Record<string, unknown>>(['./*.ts', '!./index.ts'], { eager: true })

/** A file exports its operations under its own name: `general.ts` exports `general`. */
export const operations: Operations = Object.assign({}, ...Object.entries(files).map(([path, file]) => file[camel(path)]))

function camel(path: string) {
  return path.slice(2, -3).replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
}
