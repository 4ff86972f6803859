/*
 * Scans lists of bags at a stop, or just shows those already there. Scanning first has to pass the
 * distance check in `isNear`, then gathers the lists, and only once they are sent goes on to
 * `arriveWithBags`.
 */
import { scanList } from '@/flows/scan-list'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { heldPosition, warningNotGPS } from '@/trips/actions'
import { hubsOf, listsAt } from '@/trips/postal/bags/bags-at'
import { gatherBD10 } from '@/trips/postal/bags/bd10-list'
import { upToDate } from '@/trips/postal/bags/gather-bags'
import type { AtStop } from '../../../trip/stop/stop-session'
import { arriveWithBags } from './arrive-with-bags'

export async function scanBD10(session: AtStop) {
  const { stop } = session
  if (!isNear(session)) return
  const sent = await gatherBD10({
    // Trip and hubs are passed as functions, because the session's trip may be replaced while
    // scanning goes on.
    trip: () => session.trip,
    stop,
    hubs: () => hubsOf(session.trip, stop),
    by: 'driver',
  })
  if (sent) await arriveWithBags(session, 'BD10')
}

/** Some trips only let bags be scanned near the post office. Tells the driver if he is too far away. */
function isNear({ trip, stop }: AtStop): boolean {
  if (!trip.IsMobileTruckConstraintDistanceScanBD10) return true
  const metres = apiService.checkDistance(stop.Lat ?? undefined, stop.Lng ?? undefined)
  // -1 stands for an unknown distance. It has to be caught before the comparison below, which it
  // would pass as a very small number.
  if (metres === -1) {
    warningNotGPS()
    return false
  }
  // The limit is in kilometres: 0.5 allows up to 500 metres. A trip without a limit allows any
  // distance.
  if (metres <= (trip.MobileTruckScanBD10ConstraintDistance ?? Infinity) * 1000) return true
  const { Lat, Lng } = heldPosition()
  return dialogService.deny(`Yêu cầu tài xế đảm bảo đủ khoảng cách quy định mới có thể quét mã.\n(${Lat} - ${Lng})`)
}

export async function listBD10(session: AtStop) {
  if (!(await upToDate())) return
  const rows = listsAt(session.trip, session.stop)
  await scanList({ title: 'Danh sách BD10', column: 'MÃ BD10', rows, close: 'Đóng' })
}
