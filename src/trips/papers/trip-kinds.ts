import type { DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { whileLoading } from '@/services/api/read'
import { runningContainerID } from '../container/running-trip'
import { runningTripID } from '../running-trip'
import { loadTrip, whole } from '../trip-record'

/** The board of each kind of trip, and how the running one is found and loaded. */
export const tripKinds = {
  DI: { name: 'Distribution', board: 'distribution_status', find: runningTripID, load: loadTrip },
  CO: {
    name: 'Container',
    board: 'container_status',
    find: runningContainerID,
    async load(id: number) {
      const trip = await whileLoading(
        apiService.call<DITOMaster | undefined>({ url: apiService.url.DOD.Container_Item, data: { id } }),
      )
      return trip && whole(trip)
    },
  },
} as const
