import { gather } from '../gather.ts'
import type { Rule } from './rules.ts'

/** What `Container_Action` and its two neighbours do, by `ActionType`. How one is added stands in `rules.ts`. */
export const containerActions = gather<Rule>(
  import.meta.glob(['./*.ts', '!./index.ts', '!./rules.ts', '!./*.test.ts'], { eager: true }),
)
