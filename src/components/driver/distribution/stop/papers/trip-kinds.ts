import type { DITOMaster } from '@/records/distribution'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { loadTrip } from '@/trips/trip-record'
import { runningContainerID } from '../../../container/running-trip'
import { runningTripID } from '../../../trip/running-trip'

/** The board of each kind of trip, and how the running one is found and loaded. */
export const tripKinds = {
  DI: { name: 'Distribution', board: 'distribution_status', find: runningTripID, load: loadTrip },
  CO: {
    name: 'Container',
    board: 'container_status',
    find: runningContainerID,
    /** As a delivery trip: the screens that use this only read fields that both kinds have. */
    load: async (id: number) => (await loadContainerTrip(id)) as unknown as DITOMaster | undefined,
  },
} as const
