/*
 * Gives up a pick-up in up to three steps: the delivery points, the reason, and a confirmation
 * that comes before the post. The chosen points travel as a list of IDs in which an empty list
 * stands for all goods of the stop, and this meaning holds from the choice to the posted `ListID`.
 * The stop is reloaded only after a cancellation that went through, so that the next choice starts
 * from the goods that are left.
 */
import { chooseRows } from '@/flows/ask'
import { stopStatus } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct, distinctByField } from '@/services/values'
import { act } from '@/trips/actions'
import { askReasonOf } from '@/trips/reasons'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { endedOnce } from './ended-once'

/** Cancels the pick-up of all goods or, once the driver is there, of those for some delivery points. */
export async function locationCancelGetByLocationTo(session: AtStop) {
  const seen = { ...session }
  // Before the arrival there is no choice, and the empty list means everything. An empty array is
  // truthy, so it passes the next check; only a list that was closed without an answer ends here.
  const points = statusOf(seen) === stopStatus.planned ? [] : await choosePoints(seen)
  if (!points) return
  const isCancelled = await askReasonOf('App_GroupGetReason_List', {
    title: 'Lý do không nhận được hàng',
    agree: 'Lưu',
    missing: 'Vui lòng nhập lý do hủy lấy hàng trước.',
    save: reason =>
      cancel(
        seen,
        points.map(({ CATLocationToID }) => CATLocationToID),
        reason,
      ),
  })
  if (isCancelled) await session.reload()
}

/**
 * Several goods lines for one point make one row, and points whose lines are all cancelled no
 * longer show.
 */
const choosePoints = ({ lines }: AtStop) =>
  chooseRows({
    title: 'DANH SÁCH ĐIỂM GIAO HỦY GIAO HÀNG',
    heading: 'STT. Mã điểm giao, Tên điểm giao',
    rows: distinctByField(
      lines.filter(line => !line.IsCancelDelivery),
      'CATLocationToID',
    ),
    key: ({ CATLocationToID }) => CATLocationToID,
    text: ({ LocationToCode, LocationToName }) => [LocationToCode, LocationToName].filter(Boolean).join('\n'),
    numbered: true,
    close: 'HỦY THAO TÁC',
    clear: 'HỦY GIAO TOÀN BỘ',
    takesAway: true,
    agree: 'ĐỒNG Ý',
    missing: 'Vui lòng chọn điểm giao không lấy hàng giao được!',
  })

/** `ListID` has the delivery points. If it is empty, all goods of the stop are cancelled. */
async function cancel(
  seen: AtStop,
  ListID: number[],
  { ReasonID, ReasonNote }: { ReasonID: number; ReasonNote: string },
) {
  const { trip, stop, lines } = seen
  if (ReasonID < 1) return dialogService.deny('Vui lòng ghi nhận lý do trước.')
  const message = ListID.length
    ? 'Xác nhận HỦY GIAO HÀNG cho các điểm giao hàng này?'
    : 'Xác nhận HỦY NHẬN HÀNG tại điểm nhận hàng này?'
  if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return false
  // With `ListID` [7] only goods for point 7 are meant; with [] all of them are.
  const isMeant = ({ CATLocationToID }: DITOGroupProduct) => !ListID.length || ListID.includes(CATLocationToID)
  // For points 7 and 8 at stop 5, cancelling everything gives the subjects "goods for 0 from 5",
  // "goods for 7 from 5" and "goods for 8 from 5". It thus shares a subject with a post for point
  // 7 alone, and has one even if the stop has no lines.
  const { body, once } = endedOnce(seen, {
    linesOf: at => at.lines.filter(isMeant),
    chosen: ListID.length ? 'CATLocationToID' : undefined,
    ending: 'cancel',
    subject: (ListID.length ? ListID : distinct([0, ...lines.map(({ CATLocationToID }) => CATLocationToID)])).map(
      point => `goods for ${point} from ${stop.ID}`,
    ),
    fields: { ListID, ReasonID, ReasonNote: ReasonNote || undefined },
  })
  return act(trip, 'locationcancelgetbylocationto', body, { stop, refusal: 'close', once })
}
