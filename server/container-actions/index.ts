import { containerTripsBeside, findContainerTrip } from '../data/container.ts'
import { gather } from '../gather.ts'
import type { Request } from '../tenant.ts'
import { refuse, type ContainerAction, type Outcome, type Rule } from './rules.ts'

/**
 * What `Container_Action`, `Container_ActionAsync` and `Mobile_Container_EditLocation` do, by `ActionType`. `rules.ts` says
 * how to add an action.
 */
const containerActions = gather<Rule>(
  import.meta.glob(['./*.ts', '!./index.ts', '!./rules.ts', '!./*.test.ts'], { eager: true }),
)

/** Runs the action on the trip that it names, if the user may see that trip. */
export function takeContainerAction(request: Omit<Request, 'body'>, action: ContainerAction): Outcome {
  const trip = findContainerTrip(request, action.COTOMasterID)
  const rule = containerActions[action.ActionType]
  if (!trip) return refuse('Chuyến không còn tồn tại.')
  if (!rule) return refuse(`Máy chủ chưa có thao tác ${action.ActionType}.`)
  return rule({ ...request, action, trip, trips: containerTripsBeside(request.tenant, trip) }) ?? {}
}
