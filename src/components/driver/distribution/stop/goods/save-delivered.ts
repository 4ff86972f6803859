import { requestKind } from '@/records/action-request'
import { distinct } from '@/services/values'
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

/**
 * Sends delivered quantities. Some trips ask the dispatcher about missing goods: the question stays open until the
 * server has accepted both.
 */
export function deliveredSaver(session: AtStop) {
  const { trip, stop } = session
  /** The last request to the dispatcher: the same one is not sent twice. */
  let requested: string | undefined

  /** Sets the quantities: posting them twice changes nothing. */
  const save = (ListGroup: Line[]) =>
    act(trip, 'editgroupdelivery', { IsStock: false, ListGroup }, { done: 'Nhập sản lượng giao thành công !!!' })

  async function request(ListGroupProduct: { OrderID: number }[], reason: Reason) {
    const ActionRequest = { TypeOfRequestID: requestKind.confirmShortDelivery, ...reason, ListGroupProduct }
    const accepted = () => (requested = JSON.stringify(ListGroupProduct))
    const orders = distinct(ListGroupProduct.map(({ OrderID }) => OrderID))
    const { body, once } = askedOnce(session, {
      kind: requestKind.confirmShortDelivery,
      orders,
      sent: ActionRequest,
      fields: { ActionRequest },
    })
    return !!(await act(trip, 'actionRequestOTPConfirmDelivery', body, { stop, codeRefuses: true, accepted, once }))
  }

  return async (lines: Line[]) => {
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
    const isRequested = () => requested === JSON.stringify(goods)
    if (trip.IsMobileOTPConfirmDeliver_AllowCreateActionRquest !== true || !lines.some(isShort) || isRequested())
      return save(lines)
    return askReasonOf('App_GroupDeliveryReason_List', {
      title: 'Thông báo',
      text: needsApproval,
      agree: 'Gửi đề nghị',
      missing: 'Vui lòng chọn lý do',
      note: trip.IsMobileTruckRecordReasonDelivery ? undefined : false,
      save: async reason => (isRequested() || (await request(goods, reason))) && save(lines),
    })
  }
}
