import { onReturn } from '@/device/app-events'
import { activeRunBackground, stopRunBackground } from '@/device/background-tracking'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { apiService } from '../api/api.service'
import { checkGEO, checkListStation } from './arrival-detection'
import { dialogService } from '../dialogs/dialog.service'
import { onRunningPosition } from './position-loop'
import { flushBackgroundPositions } from './position-queue'
import { session } from '../session/session'
import { onSession } from '../session/session-events'
import { mgr } from '../session/sign-in-client'
import LocationPopup from './location.popup.vue'

/** The phone's position: followed while somebody is signed in, and sent later where that was not possible at once. */
export function installTracking() {
  onSession('started', startTracking)
  onSession('ended', stopTracking)
  onRunningPosition(checkGEO)
  onRunningPosition(checkListStation)
  void flushBackgroundPositions()
  void onReturn(catchUp)
  // The user's rights may never come where the phone was started anew in a dead spot.
  if (session.trip.running) void startTracking()
}

function stopTracking() {
  apiService.interval.stopGPS()
  void stopRunBackground()
}

function catchUp() {
  void flushBackgroundPositions()
  // Back from the map, a driver taps at once, and the phone found no position while the app was away.
  if (mgr.getUser()) apiService.setGPS()
}

async function startTracking() {
  if (platform.name() === 'android' && !(await mayFollow())) return
  apiService.interval.startGPS()
  apiService.setGPS()
  const { gpscodemobile, inBackground } = session.trip
  if (gpscodemobile && inBackground) activeRunBackground(gpscodemobile)
}

let asking = false

/** Before its own question about the position, Android wants the app to explain the use. */
async function mayFollow(): Promise<boolean> {
  // With the location services off the phone does not say: the loop finds nothing until they are on.
  if (await position.allowed().catch(() => true)) return true
  if (asking) return false
  asking = true
  const popup = dialogService.popup({
    title: 'Truy cập thông tin vị trí của bạn',
    body: LocationPopup,
    notice: true,
    buttons: [{ text: 'Đóng' }, { text: 'Đồng ý', main: true, onTap: () => true }],
  })
  const agreed = await popup.closed
  asking = false
  return agreed === true && position.ask().catch(() => false)
}
