import { tripStatus as containerStatus } from '@/records/container'
import type { DITOMaster } from '@/records/distribution'
import { act } from '@/trips/actions'
import { isComplete } from '@/trips/trip-record'
import { actOnContainer } from '../container/actions'
import { tripKinds } from '../distribution/stop/papers/trip-kinds'

/** A trip of either kind: a container trip has a status of its own. */
export type CostedTrip = DITOMaster & { StatusOfCOTOMasterID?: number }

/**
 * The differences between delivery trips and container trips in matters of money on the road. `costs`: the kinds of
 * costs that a driver may have.
 */
export const costedTrips = {
  DI: {
    ...tripKinds.DI,
    costs: 38,
    act,
    isFinished: isComplete,
    feesLocked: (trip: CostedTrip) => trip.IsMobileTruckDisableStationAction,
  },
  CO: {
    ...tripKinds.CO,
    costs: 39,
    act: actOnContainer,
    isFinished: (trip: CostedTrip) => (trip.StatusOfCOTOMasterID ?? 0) >= containerStatus.completed,
    feesLocked: (trip: CostedTrip) => trip.IsMobileContDisableStationAction,
  },
} as const

export type CostedKind = (typeof costedTrips)['DI' | 'CO']
