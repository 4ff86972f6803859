import { VERSION_STRING } from '@/app/build'
import { tripStatus, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { act } from '../actions'
import { tripKinds } from '../papers/trip-kinds'

/** A trip of either kind: a container trip has a status of its own. */
export type CostedTrip = DITOMaster & { StatusOfCOTOMasterID?: number }

type CostAction = Extract<Parameters<typeof act>[1], `${string}trouble` | `${string}stationmanual`>

const actOnContainerTrip = (trip: { ID: number }, ActionType: CostAction, fields: object) =>
  write(apiService.url.DOD.Container_Action, { action: { ActionType, COTOMasterID: trip.ID, VersionString: VERSION_STRING, ...fields } })

/** In what a delivery trip and a container trip differ, as far as money on the road goes. `costs`: the kinds of costs that a driver may have. */
export const costedTrips = {
  DI: {
    ...tripKinds.DI, costs: 38, act, isFinished: (trip: CostedTrip) => trip.StatusOfDITOMasterID >= tripStatus.completed,
    feesLocked: (trip: CostedTrip) => trip.IsMobileTruckDisableStationAction,
  },
  CO: {
    ...tripKinds.CO, costs: 39, act: actOnContainerTrip, isFinished: (trip: CostedTrip) => (trip.StatusOfCOTOMasterID ?? 0) >= 112,
    feesLocked: (trip: CostedTrip) => trip.IsMobileContDisableStationAction,
  },
} as const

export type CostedKind = (typeof costedTrips)['DI' | 'CO']
