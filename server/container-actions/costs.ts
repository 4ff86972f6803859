import { onTheRoad } from '../actions/costs.ts'
import type { Rules } from './rules.ts'

/** The same rules for costs on the road as on a delivery trip. */
export const costs: Rules = { ...onTheRoad }
