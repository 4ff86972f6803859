import { gather } from '../gather.ts'
import type { Rule } from './rules.ts'

/** What `Distribution_Action` does, by `ActionType`. How one is added stands in `rules.ts`. */
export const tripActions = gather<Rule>(
  import.meta.glob(['./*.ts', '!./index.ts', '!./rules.ts', '!./*.test.ts'], { eager: true }),
)
