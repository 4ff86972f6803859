import { chooseRows, type AskReason } from '@/flows/ask'
import { hasPosition } from '@/trips/actions'
import { askReasonOf } from '@/trips/reasons'
import { orderStatus, ordersOf, type StopOrder } from '../../../trip/orders/stop-orders'
import type { AtStop } from '../../../trip/stop/stop-session'
import { closeStop } from './close-stop'

/** The reason that was given last at a stop. The next question starts with it. */
const lastReasons = new WeakMap<AtStop, AskReason['value']>()

/** Gives up some orders of the stop. The others can still be delivered. */
export async function onProcessCancelDelivery(session: AtStop) {
  const seen = { ...session }
  const rows = ordersOf(session.lines).filter(({ status }) => status === orderStatus.waiting)
  await chooseRows({
    title: 'Chọn đơn hàng',
    rows,
    key: ({ OrderID }) => OrderID,
    text: ({ OrderCode }) => OrderCode,
    search: rows.length > 12 && 'Nhập mã đơn hàng',
    // Orders whose papers have been photographed.
    red: ({ HasUpload }) => !!HasUpload,
    close: 'Hủy bỏ',
    agree: 'Chọn',
    missing: 'Vui lòng chọn ít nhất 1 đơn hàng để tiếp tục.',
    save: chosen => giveReason(session, seen, chosen),
  })
}

const giveReason = (session: AtStop, seen: AtStop, orders: StopOrder[]) =>
  askReasonOf('App_GroupReDeliveryReason_List', {
    title: 'GIAO HÀNG KHÔNG THÀNH CÔNG',
    value: lastReasons.get(session),
    agree: 'Lưu',
    async save(reason) {
      lastReasons.set(session, reason)
      const { ReasonID, ReasonNote } = reason
      const fields = {
        ListID: orders.map(({ OrderID }) => OrderID),
        ReasonID: ReasonID > 0 ? ReasonID : undefined,
        ReasonNote,
      }
      const how = { refusal: 'ok' as const, codeRefuses: true, done: 'Thao tác thành công !!!' }
      return hasPosition(session.trip) && closeStop(seen, 'deliveryFailed', fields, how)
    },
  })
