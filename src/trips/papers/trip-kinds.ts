import type { DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { runningContainerID } from '../container/running-trip'
import { loadTrip, runningTripID, whole } from '../running-trip'

/** The board of each kind of trip, and how the running one is found and loaded. */
export const tripKinds = {
  DI: { name: 'Distribution', board: 'distribution_status', find: runningTripID, load: loadTrip },
  CO: {
    name: 'Container',
    board: 'container_status',
    find: runningContainerID,
    async load(id: number) {
      const trip = await underOverlay(
        apiService.call<DITOMaster | undefined>({ url: apiService.url.DOD.Container_Item, data: { id } }),
      )
      return trip && whole(trip)
    },
  },
} as const
