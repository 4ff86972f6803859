/*
 * Leads from the choice of delivery points through a reason to a last confirmation, and then posts
 * the cancellation. The choice travels as a list of location IDs, where an empty list stands for
 * the whole stop. `cancel` runs as the save step of the reason form, and the session reloads only
 * if that form's result is truthy.
 */
import { chooseRows } from '@/flows/ask'
import { stopStatus } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField } from '@/services/values'
import { act } from '../actions'
import { askReasonOf } from '../reasons'
import { statusOf } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'
import { hasToWait, tellOnce } from '../stop/tell-once'
import { isTold } from './settle'

/** Goods are not picked up: all of them or, once the driver is there, those for some of the delivery points. */
export async function locationCancelGetByLocationTo(session: AtStop) {
  // An empty array is truthy and passes the next check, so a planned stop goes straight to the
  // reason; only a missing answer ends here.
  const points = statusOf(session) === stopStatus.planned ? [] : await choosePoints(session)
  if (!points) return
  const isCancelled = await askReasonOf('App_GroupGetReason_List', {
    title: 'Lý do không nhận được hàng',
    agree: 'Lưu',
    missing: 'Vui lòng nhập lý do hủy lấy hàng trước.',
    save: reason =>
      cancel(
        session,
        points.map(({ CATLocationToID }) => CATLocationToID),
        reason,
      ),
  })
  if (isCancelled) await session.reload()
}

/**
 * Lines that share a delivery point make one row: open lines to 7, 7 and 9 give two.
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

/** No points: all goods of the stop. */
async function cancel(
  session: AtStop,
  ListID: number[],
  { ReasonID, ReasonNote }: { ReasonID: number; ReasonNote: string },
) {
  const { trip, stop } = session
  if (ReasonID < 1) return dialogService.deny('Vui lòng ghi nhận lý do trước.')
  if (hasToWait(stop)) return false
  // With points 7 and 9, this holds if the stop is finished or no line leads to either; with an
  // empty list, only if it is finished. True skips the confirmation and the post.
  if (isTold(session, ListID.length ? ({ CATLocationToID }) => ListID.includes(CATLocationToID) : undefined))
    return true
  const message = ListID.length
    ? 'Xác nhận HỦY GIAO HÀNG cho các điểm giao hàng này?'
    : 'Xác nhận HỦY NHẬN HÀNG tại điểm nhận hàng này?'
  const agreed = await dialogService.confirm({ title: 'Thông báo', message, takesAway: true })
  const fields = { ListID, ReasonID, ReasonNote: ReasonNote || undefined }
  // `act` is reached only after agreement, so a declined question sends nothing.
  return agreed && tellOnce(stop, act(trip, 'locationcancelgetbylocationto', fields, { stop, refusal: 'close' }))
}
