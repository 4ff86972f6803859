/*
 * Posts the delivered quantities of a stop, and for some trips first sends the dispatcher a
 * request that gives the reason for a short delivery. A map shared by all savers remembers, by
 * stop, the goods of the last accepted request. If the request gets through but the quantities
 * don't, the next try therefore goes straight to saving. Once the quantities are accepted, the
 * entry is removed.
 */
import { requestKind } from '@/records/action-request'
import { asker } from '@/services/dialogs/layers'
import { renewScreen } from '@/services/unsent'
import { act } from '@/trips/actions'
import { askReasonOf } from '@/trips/reasons'
import type { Shortage } from '@/flows/quantities/shortage'
import { askedOnce } from '../../../trip/requests/asked-once'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { Line } from '../../../trip/goods/columns'
import { isShort } from './by-product'

interface Reason {
  ReasonID: number
  ReasonNote: string
}

const needsApproval =
  'Bạn đã nhập sản lượng giao ít hơn sản lượng chờ. Bạn cần gửi đề nghị phê duyệt để được phép sử dụng tính năng Nhập mã xác nhận giao hàng.'

/** Some trips want a reason for what is missing. */
export const shortDelivery: Shortage<Line> = {
  isShort,
  ask: save =>
    askReasonOf('CAT_Reason_TypeOfReasonGroupProductDelivery', {
      title: 'Lý do giao hàng không đủ',
      agree: 'Lưu',
      missing: 'Vui lòng chọn lý do giao hàng không đủ trước.',
      noteMissing: 'Vui lòng nhập ghi chú thêm.',
      save,
    }),
}

/** By stop, the last request that the dispatcher has got and whose quantities are still to be saved. */
const requested = new Map<number, string>()

/**
 * Sends delivered quantities. Some trips ask the dispatcher about missing goods: the question stays open until the
 * server has accepted both.
 */
export function deliveredSaver(session: AtStop) {
  const { trip, stop } = session

  /** Sets the quantities: posting them twice changes nothing. */
  function save(ListGroup: Line[]) {
    // Once the quantities are in, the request is used up. A later short delivery at this stop asks
    // again, even with the same figures.
    const accepted = () => requested.delete(stop.ID)
    const how = { done: 'Nhập sản lượng giao thành công !!!', accepted }
    return act(trip, 'editgroupdelivery', { IsStock: false, ListGroup }, how)
  }

  function request(ListGroupProduct: object[], reason: Reason) {
    const ActionRequest = { TypeOfRequestID: requestKind.confirmShortDelivery, ...reason, ListGroupProduct }
    const { body, once } = askedOnce(session, {
      kind: requestKind.confirmShortDelivery,
      orders: [],
      sent: ActionRequest,
      fields: { ActionRequest },
    })
    // Remembered as text, so that a later try can be compared with exactly what the dispatcher was
    // sent.
    const accepted = () => requested.set(stop.ID, JSON.stringify(ListGroupProduct))
    const stored = 'Đề nghị đã được gửi, nhưng sản lượng giao chưa được lưu. Vui lòng nhập lại.'
    // The quantities follow, even if he closes the question meanwhile.
    const how = { stop, codeRefuses: true, accepted, once: { ...once, stored }, anywhere: true }
    return act(trip, 'actionRequestOTPConfirmDelivery', body, how)
  }

  return async (lines: Line[], mayAsk: () => boolean) => {
    // Only these fields go into the request and the comparison. Their fixed order matters, because
    // equal goods must give equal text; the order of the lines counts too.
    const goods = lines.map(
      ({ ID, OrderID, GroupOfProductID, ProductID, PackingID, Quantity, QuantityTranfer, QuantityBBGN }) => ({
        ID,
        OrderID,
        GroupOfProductID,
        ProductID,
        PackingID,
        Quantity,
        QuantityTranfer,
        QuantityBBGN,
      }),
    )
    // A function and not a value, because the answer changes once the request is accepted. After a
    // request with 4 delivered, a retry with 4 matches, while 5 gives another text and needs a new
    // request.
    const isRequested = () => requested.get(stop.ID) === JSON.stringify(goods)
    // Saves without a question if the trip has no such approval, if nothing is short, or if these
    // very goods were already requested.
    if (trip.IsMobileOTPConfirmDeliver_AllowCreateActionRquest !== true || !lines.some(isShort) || isRequested())
      return save(lines)
    return (
      mayAsk() &&
      askReasonOf('App_GroupDeliveryReason_List', {
        title: 'Thông báo',
        text: needsApproval,
        agree: 'Gửi đề nghị',
        missing: 'Vui lòng chọn lý do',
        note: trip.IsMobileTruckRecordReasonDelivery ? undefined : false,
        async save(reason) {
          // Taken before the first await, while the question is still the current one. It tells
          // afterwards whether the driver has left it.
          const { hasLeft } = asker()
          // The order matters: a failed request stops here, so no short quantities are posted
          // without it. If only the saving fails, the next try skips the request.
          const saved = (isRequested() || (await request(goods, reason))) && (await save(lines))
          if (saved && hasLeft()) void renewScreen()
          return saved
        },
      })
    )
  }
}
