import { chooseAction } from '@/flows/ask'
import { requestKind } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { distinctByField } from '@/services/values'
import { chooseOrder } from '../goods/receive'
import type { AtStop } from '../../../trip/stop/stop-session'
import { productReturn } from './product-return'
import { enterReturned } from './return-quantities'

/** Asks whether goods go back on their own order, or are taken back from another one. */
export async function onNavigateInputOrderReturn(session: AtStop) {
  const ways = [
    { text: 'Trả về cùng đơn', open: () => onReturnSameOrder(session) },
    { text: 'Thu hồi khác đơn', open: () => productReturn(session, true) },
  ]
  const way = await chooseAction(ways, { title: 'Lựa chọn', cancel: 'Đóng' })
  return way?.open()
}

/** Orders with a return request are not offered again. If only one is left, it opens at once. */
export async function onReturnSameOrder(session: AtStop) {
  const isAsked = ({ TypeOfActionRequestID, OrderID }: DITOGroupProduct) =>
    TypeOfActionRequestID === requestKind.returnSameOrder || session.requests.orderIDs.includes(OrderID)
  const orders = distinctByField(
    session.lines.filter(line => !isAsked(line)),
    'OrderID',
  )
  const order = orders.length === 1 ? orders[0] : await chooseOrder(orders, 'Đóng')
  return order && enterReturned(session, order.OrderID)
}

export async function onNavigateInputQuantityReturn(session: AtStop) {
  const order = await chooseOrder(session.lines, 'Đóng')
  return order && enterReturned(session, order.OrderID)
}
