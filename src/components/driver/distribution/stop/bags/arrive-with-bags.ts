import { stopStatus } from '@/records/distribution'
import { loading } from '@/services/dialogs/toast'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { takeStep } from '../../../trip/stop/take-step'

/** A driver who scans bags at a stop has arrived there: the arrival follows by itself, with all of its guards. */
export async function arriveWithBags(session: AtStop, names: string) {
  const { trip } = session
  const wasPlanned = statusOf(session) === stopStatus.planned
  await session.reload()
  // The driver has left the screen, or the trip did not load and he has been told.
  if (session.trip === trip || !wasPlanned || statusOf(session) !== stopStatus.planned) return
  loading.show({ template: `Tự động vào điểm, khi scan ${names}`, timehide: 1000 })
  await takeStep(session, 'locationcome')
}
