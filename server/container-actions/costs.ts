import { onTheRoad } from '../actions/costs.ts'
import type { Rules } from './rules.ts'

/** As on a delivery trip. */
export const costs: Rules = { ...onTheRoad }
