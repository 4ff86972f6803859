import { tripStatus, type COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { backTo } from '@/services/navigation'
import { loading } from '@/services/dialogs/toast'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import { congratulate, follow, followNone, isFollowed, listRunning } from '../trip/running-trip'

/** The container trip that the phone runs. If the phone knows none, it is the last one in the server's list. */
export async function runningContainerID(): Promise<number | undefined> {
  const held = apiService.getIDCOTOMaster()
  if (held && held > 0) return held
  const found = (await listRunning('Container_MasterList')).at(-1)?.ID
  if (found) apiService.setIDCOTOMaster(found)
  return found
}

/** Reads the running trip again before a post about it. Undefined: it does not run any more. */
export async function runningContainerNow({ ID }: COTOMaster): Promise<COTOMaster | undefined> {
  const now = await loadContainerTrip(ID)
  return now && now.StatusOfCOTOMasterID !== tripStatus.planned && !isContainerTripComplete(now) ? now : undefined
}

/** Makes this trip the one that the phone runs. */
export function takeUpContainerTrip(trip: COTOMaster) {
  apiService.setIDCOTOMaster(trip.ID)
  apiService.setCOTOMaster(trip.Code)
  follow(trip)
}

export const noneRuns = 'Chưa có chuyến nào đang chạy !!!'

/** Leaves the board when no container trip runs: the office may have taken it back to the plan. */
export function leaveNoContainerTrip() {
  followNone('CO')
  backTo('container_accept')
  loading.show({ template: noneRuns })
}

/**
 * Leaves a trip that has ended. The phone stops following it, and the driver is congratulated, or asked how the trip
 * went.
 */
export function finishContainerTrip(trip: COTOMaster, settings: SysSetting, text?: string) {
  if (isFollowed(trip)) apiService.setComplete()
  backTo('container_accept')
  congratulate(trip, settings, 'container_rating_trip', text)
}
