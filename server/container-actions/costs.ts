import { changeCosts } from '../actions/costs.ts'
import type { Asked, Rule, Rules } from './rules.ts'

type Change = Parameters<(typeof changeCosts)[string]>[1]

/** What is paid on the road: as on a delivery trip. */
export const costs: Rules = Object.fromEntries(
  Object.entries(changeCosts).map(([name, change]): [string, Rule] => [name, ({ trip, action }: Asked<Change>) => change(trip.record, action)]),
)
