/*
 * Gathers single bags that travel on a form of their own, or shows those already at the stop. Both
 * ways share one title, column and `detail`, so a bag looks the same in either. Scanned codes are
 * read by `formCodes`, the bags are posted together, and `arriveWithBags` follows only if they
 * were sent. The kind of stop decides what else is offered: picking from a list at a delivery,
 * removal at a pick-up.
 */
import { scanList } from '@/flows/scan-list'
import type { PostalBag } from '@/records/postal'
import { when } from '@/services/values'
import { tapTimer } from '@/services/tap-timer'
import { act } from '@/trips/actions'
import { contents } from '@/trips/postal/bags/amounts'
import { formsAt, formsFor, hubsOf } from '@/trips/postal/bags/bags-at'
import { gatherBags, upToDate } from '@/trips/postal/bags/gather-bags'
import { isDelivery, isPickUp } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { arriveWithBags } from './arrive-with-bags'
import { formCodes } from './form-codes'

const names = 'BD6/BD13'
const list = { title: `Danh sách ${names}`, column: 'MÃ', detail }

/** Scans single bags on forms of their own, each with a QR code. */
export async function scanBD6_BD13(session: AtStop) {
  const { stop } = session
  const fields = { InputInt1: stop.LocationType }

  const sent = await gatherBags<PostalBag>({
    ...list,
    trip: () => session.trip,
    stop,
    // Uses the trip that is handed in, not the session's, so that the rows match the state being
    // asked about.
    saved: now => formsAt(now, stop),
    scans: [{ caption: 'SCAN QR CODE', read: formCodes({ stop, hubs: () => hubsOf(session.trip, stop) }) }],
    pick: isDelivery(session)
      ? {
          caption: `DS ${names} lên`,
          title: `DS ${names} tại điểm lên`,
          placeholder: `Nhập mã ${names}`,
          // Worked out when called, so the rows follow the trip as it is then.
          rows: () => formsFor(session.trip, stop),
        }
      : undefined,
    removal: isPickUp(session)
      ? {
          // Bags can be taken off again only at a pick-up; at other stops no removal is passed.
          question: ({ Code }) => `Bạn có chắc muốn xóa mã [${Code}] này?`,
          post: (bag, how) => act(session.trip, 'removeScanBD6_BD13', { ...fields, ListBD10: [bag] }, how),
        }
      : undefined,
    // All gathered bags go in a single post, which runs inside the tap timer.
    send: (ListBD10, how) => tapTimer.run(() => act(session.trip, 'confirmScanBD6_BD13', { ...fields, ListBD10 }, how)),
  })
  if (sent) await arriveWithBags(session, names)
}

export async function listBD6_BD13(session: AtStop) {
  // The rows are read from the session after this wait, and nothing is shown if it fails.
  if (!(await upToDate())) return
  await scanList({ ...list, rows: formsAt(session.trip, session.stop), close: 'Đóng' })
}

function detail(bag: PostalBag): [string, string][] {
  // Every other type, even a missing one, is laid out as a BD13. That form names a member of staff
  // instead of a receiving office, and its code is only joined from other fields, so no bag code
  // is shown for it.
  const isBD6 = bag.PackageType === 'BD6'
  return [
    [isBD6 ? 'Bưu cục đóng' : 'Bưu cục lập', bag.LocationFromCode ?? ''],
    isBD6 ? ['Bưu cục nhận', bag.LocationToCode ?? ''] : ['Bưu tá', bag.StaffCode ?? ''],
    ['Số chuyến thư', bag.MailTripNumber ?? ''],
    ...when<[string, string]>(isBD6, ['Mã túi', bag.Code]),
    ...contents(bag),
    ['Loại BD', bag.PackageType ?? ''],
  ]
}
