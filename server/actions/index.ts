import { findTrip, tripsBeside } from '../data/distribution.ts'
import { gather } from '../gather.ts'
import type { Request } from '../tenant.ts'
import { refuse, type Outcome, type Rule, type TripAction } from './rules.ts'

/** What `Distribution_Action` does, by `ActionType`. `rules.ts` says how to add an action. */
const tripActions = gather<Rule>(
  import.meta.glob(['./*.ts', '!./index.ts', '!./rules.ts', '!./*.test.ts'], { eager: true }),
)

/** Runs the action on the trip that it names, if the user may see that trip. */
export function takeAction(request: Omit<Request, 'body'>, action: TripAction): Outcome {
  const trip = findTrip(request, action.DITOMasterID)
  const rule = tripActions[action.ActionType]
  if (!trip) return refuse('Chuyến không còn tồn tại.')
  if (!rule) return refuse(`Máy chủ chưa có thao tác ${action.ActionType}.`)
  return rule({ ...request, action, trip, trips: tripsBeside(request.tenant, trip) }) ?? {}
}
