/**
 * What the actions on a container trip are made of. Every file beside this one exports those of its subject, under its own
 * name, as the files of `../actions/` do for delivery trips. `stands.ts`:
 *
 *     export const stands: Rules = {
 *       changeStand: atStop(({ stop, action }: AtStop<{ StandID?: number }>) => { … }),
 *     }
 *
 * A rule changes the records that the next `Container_Item` answers, or refuses and changes nothing.
 */
import { stopStatus, tripStatus, type COTOLocation } from '../../src/records/container.ts'
import type { ManagerCOTOMaster } from '../../src/records/managed-trips.ts'
import type { ServerReply } from '../../src/records/reply.ts'
import { now, refuse } from '../actions/rules.ts'
import type { ContainerTrip } from '../data/container.ts'
import { whyWaits } from '../data/on-the-road.ts'
import type { Request } from '../tenant.ts'

export { now, refuse, stopStatus, tripStatus }

/** What every action may carry. A rule names the further fields that it reads. */
export interface ContainerAction {
  ActionType: string
  COTOMasterID: number
  OPSLocationID?: number
}

export type Asked<Fields = unknown> = Omit<Request, 'body'> & {
  action: ContainerAction & Fields
  trip: ContainerTrip
  /** All trips of the driver. */
  trips: ContainerTrip[]
}
/** An action at a stop. */
export type AtStop<Fields = unknown> = Asked<Fields> & { stop: COTOLocation }

export type Outcome = ServerReply | void
type RuleFor<Given> = { rule(asked: Given): Outcome }['rule']
export type Rule = RuleFor<Asked>
export type Rules = Record<string, Rule>

/** Whether the driver stands at this stop. */
export const isOpen = ({ COTOLocationStatusID: status }: COTOLocation) =>
  status > stopStatus.planned && status < stopStatus.left

export const atStop =
  (rule: RuleFor<AtStop>): Rule =>
  asked => {
    const stop = asked.trip.record.ListLocation.find(({ ID }) => ID === asked.action.OPSLocationID)
    return stop ? rule({ ...asked, stop }) : refuse('Điểm không thuộc chuyến này.')
  }

/** Sends a trip on the road, unless its driver or its truck is there with another one. */
export function run({ tenant, trip, trips }: Pick<Asked, 'tenant' | 'trip' | 'trips'>, truck?: number): Outcome {
  const fault = whyWaits(tenant, trip, trips, truck)
  if (fault) return refuse(fault)
  trip.state = 'running'
  const { ATD, ListLocation } = trip.record as Partial<ManagerCOTOMaster>
  Object.assign(trip.record, { ATD: ATD ?? ListLocation?.[0]?.DateLeave ?? now() })
  trip.record.StatusOfCOTOMasterID = tripStatus.running
}

export function complete({ trip }: Pick<Asked, 'trip'>): Outcome {
  trip.state = 'completed'
  Object.assign(trip.record, {
    StatusOfCOTOMasterID: tripStatus.completed,
    StatusOfCOTOMasterName: 'Hoàn thành vận chuyển',
  })
}
