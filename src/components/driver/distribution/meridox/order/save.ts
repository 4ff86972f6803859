/*
 * Sends the driver's figures or his note for one order and, if that succeeds, loads the trip
 * again. Both ways read the order through the form, so an accepted weight counts even while the
 * trip shows the old one. The form is marked only once the server has accepted.
 */
import { actOnOrders } from '../../stop/order-actions'
import type { StopOrder } from '../../../trip/orders/stop-orders'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isFarOff, isMeant } from '../goods/far-off'
import { isWeighed, kilograms, noteOf, orderAt, received, shownWeight, type OrderForm } from './form'

export async function onUpdateOrder(session: AtStop, form: OrderForm) {
  const order = orderAt(session, form)
  if (
    !order ||
    (order.lines.some(line => isFarOff(received(form, line), line.QuantityPlan)) && !(await isMeant('thực nhận')))
  )
    return
  const fields = {
    CATLocationID: session.stop.LocationID,
    IsStock: true,
    OrderID: order.OrderID,
    ListGroup: order.lines.map(line => ({ ID: line.ID, QuantityTranfer: received(form, line) })),
    ...(isWeighed(session) && { NumberData: kilograms(form, order) }),
  }
  // Typing replaces form.count, so marking this object leaves entries made during the sending
  // unsaved.
  const { count } = form
  const { quantities = {}, kilograms: typed } = count ?? {}
  /** All figures go out, and the dispatcher may have changed those that the driver has left alone. */
  function others(now: AtStop) {
    const found = orderAt(now, form)
    // Typed figures become false or are left out, so only changes to the others can differ.
    return [
      found?.lines.map(({ ID, QuantityTranfer }) => [ID, !(ID in quantities) && QuantityTranfer]),
      isWeighed(now) && typed === undefined && found?.CustomOrderKg,
    ]
  }
  // Fixed before sending, as `before` must be the weight that the trip showed then.
  const weight = { saved: kilograms(form, order), before: shownWeight(order) }
  await save(session, order, 'editgroupstock', ifAsSeen(session, others, fields, 'đơn hàng'), () => {
    form.weight = weight
    if (count) count.isSaved = true
  })
}

export async function onSaveOrderNote(session: AtStop, form: OrderForm) {
  const order = orderAt(session, form)
  if (!order) return
  const { note } = form
  await save(session, order, 'orderNote', { OrderID: order.OrderID, Note: noteOf(form, order) }, () => {
    if (note) note.isSaved = true
  })
}

async function save(
  session: AtStop,
  order: StopOrder,
  action: 'editgroupstock' | 'orderNote',
  fields: object,
  accepted: () => void,
) {
  if (await actOnOrders(session, action, [order], fields, { refusal: 'close', accepted })) await session.reload()
}
