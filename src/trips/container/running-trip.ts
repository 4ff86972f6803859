import type { COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { backTo } from '@/services/navigation'
import { congratulate, follow, isFollowed, listRunning } from '../running-trip'

/** The container trip that the phone runs: the one it knows of, or the last one that the server lists. */
export async function runningContainerID(): Promise<number | undefined> {
  const held = apiService.getIDCOTOMaster()
  if (held && held > 0) return held
  const found = (await listRunning('Container_MasterList')).at(-1)?.ID
  if (found) apiService.setIDCOTOMaster(found)
  return found
}

/** From now on the phone runs this trip. */
export function takeUpContainerTrip(trip: COTOMaster) {
  apiService.setIDCOTOMaster(trip.ID)
  apiService.setCOTOMaster(trip.Code)
  follow(trip)
}

/** The trip is over: the phone follows it no longer, and the driver is asked how it went, or told. */
export function finishContainerTrip(trip: COTOMaster, settings: SysSetting, text?: string) {
  if (isFollowed(trip)) apiService.setComplete()
  backTo('container_accept')
  congratulate(trip, settings, 'container_rating_trip', text)
}
