import { gather } from '../gather.ts'
import type { Operations } from '../tenant.ts'

/** Every file of the rooms beside this one exports the operations of its subject, under its own name: `general.ts` exports `general`. */
export const operations: Operations = gather(import.meta.glob(['./*/*.ts', '!./*/*.test.ts'], { eager: true }))
