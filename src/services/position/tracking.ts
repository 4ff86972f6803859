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

/** Follows the phone's position while somebody is signed in, and sends the positions that are still waiting. */
export function installTracking() {
  onSession('started', startTracking)
  onSession('ended', stopTracking)
  onRunningPosition(checkGEO)
  onRunningPosition(checkListStation)
  void flushBackgroundPositions()
  void onReturn(catchUp)
  // Without waiting for 'started', which comes with the user's rights: after a restart without a connection, never.
  if (session.trip.running) void startTracking()
}

function stopTracking() {
  apiService.interval.stopGPS()
  void stopRunBackground()
}

function catchUp() {
  void flushBackgroundPositions()
  // A driver who comes back from the map taps at once, and the last position is from before he left.
  if (mgr.getUser()) apiService.setGPS()
}

async function startTracking() {
  if (platform.name() === 'android' && !(await mayFollow())) return
  apiService.interval.startGPS()
  apiService.setGPS()
  const { gpscodemobile, inBackground } = session.trip
  if (gpscodemobile && inBackground) activeRunBackground(gpscodemobile)
}

let isAsking = false

/** Whether the app may follow the position. Android demands that the app explains the use before the system asks. */
async function mayFollow(): Promise<boolean> {
  // While the location services are off, the phone can't tell. The loop may run: it finds nothing until they are on.
  if (await position.allowed().catch(() => true)) return true
  if (isAsking) return false
  isAsking = true
  const popup = dialogService.popup({
    title: 'Truy cập thông tin vị trí của bạn',
    body: LocationPopup,
    notice: true,
    buttons: [{ text: 'Đóng' }, { text: 'Đồng ý', main: true, onTap: () => true }],
  })
  const agreed = await popup.closed
  isAsking = false
  return agreed === true && position.ask().catch(() => false)
}
