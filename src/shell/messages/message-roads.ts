import type { PushMessage } from '@/records/push-message'
import { goInRole } from '@/services/navigation'
import { completedTrips } from '@/services/session/roles'
import { session } from '@/services/session/session'
import type { StateName } from '@/app/states'

/** Where the user tapped the message: in the phone's list of notifications, or in the app's own. */
type Inbox = 'phone' | 'app'

interface MessageRoad {
  /** By `MessageTypeID`. */
  types: number[]
  /** The kind of trip that the message is about: 1 delivery, 2 container. */
  trip?: 1 | 2
  /** Holds in this list alone. */
  only?: Inbox
  open: (message: PushMessage) => void
}

type RequestState =
  'driverFuelRequestDetail' | 'driverFleetRequestRepair' | 'driverFleetRequestRegistry' | 'driverFleetRequestInsurance'

const to = (state: StateName) => () => goInRole(state)
const toRequest =
  (request: RequestState, all: StateName) =>
  ({ MasterID = 0 }: PushMessage) =>
    MasterID > 0 ? goInRole(request, { id: MasterID }) : goInRole(all)
const toCompleted = () => goInRole(completedTrips(session.userInfo.ListFunction))

/** Where a tapped message leads: the first entry that fits counts. */
const roads: MessageRoad[] = [
  { types: [1], trip: 1, open: to('distribution_new') },
  { types: [1], trip: 2, open: to('container_new') },
  { types: [2, 3], trip: 1, only: 'phone', open: to('distribution_new') },
  { types: [2, 3], trip: 2, only: 'phone', open: to('container_new') },
  { types: [1, 2, 3], only: 'phone', open: () => {} },
  { types: [97], trip: 1, only: 'app', open: to('distribution_accept') },
  { types: [98], trip: 1, only: 'app', open: to('distribution_status') },
  { types: [110], trip: 2, only: 'app', open: to('container_accept') },
  { types: [111], trip: 2, only: 'app', open: to('container_status') },
  { types: [100], trip: 1, only: 'app', open: toCompleted },
  { types: [100], trip: 2, only: 'app', open: toCompleted },
  { types: [0], only: 'phone', open: to('driverMessage') },
  { types: [4], only: 'phone', open: to('driverFuel') },
  { types: [5], only: 'phone', open: to('distribution_status') },
  { types: [11, 12, 13, 14], only: 'phone', open: to('fwd_orderServiceDocument') },
  { types: [40], open: toRequest('driverFuelRequestDetail', 'driverFuelHistory') },
  { types: [41], only: 'app', open: toRequest('driverFleetRequestRepair', 'driverFleetRequest') },
  { types: [42], only: 'app', open: toRequest('driverFleetRequestRegistry', 'driverFleetRequest') },
  { types: [43], only: 'app', open: toRequest('driverFleetRequestInsurance', 'driverFleetRequest') },
]

/** Undefined: the message has no screen of its own. */
export function roadOf(message: PushMessage, inbox: Inbox): (() => void) | undefined {
  const { MessageTypeID, TypeID } = message
  const fits = ({ types, trip, only = inbox }: MessageRoad) => {
    // In the app's list, a message about a trip takes only the roads of its kind of trip.
    const isAbout = trip === TypeID || (!trip && (inbox === 'phone' || (TypeID !== 1 && TypeID !== 2)))
    return types.includes(MessageTypeID) && only === inbox && isAbout
  }
  const road = roads.find(fits)
  return road && (() => road.open(message))
}
