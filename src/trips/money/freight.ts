/*
 * Lists the stop's direct payments in a popup, where each is confirmed as collected or gets a note
 * on why it was not. Both paths end in the same check of the stop, but only if the confirmation
 * gave a truthy answer.
 */
import type { OrderPayment } from '@/records/distribution'
import type { AtStop } from '../stop/stop-session'
import { newCODItem, paymentTypes } from './cod-item'
import { confirmCollected, confirmNotCollected } from './confirm-payment'
import { asListed, showPayments } from './payment-list'
import { checkStatusOfOrderCODDelivery, paymentsAt } from './payments'

/** Freight that the customer pays on the spot. Only the departure asks for it. */
export function locationConfirmDirectPayment(session: AtStop) {
  async function collected(payment: OrderPayment) {
    // The order's first goods line decides; if it names no type, the first of the session's
    // payment types does, and without any the type stays undefined.
    const type = typeOf(session, payment)
    const item = newCODItem(session, payment.RoutePrice ?? 0, { orders: [payment], type })
    if (await confirmCollected(session, 'confirmpaymentorder', payment, { item, type })) await checkStatusOfOrderCODDelivery(session)
  }
  async function notCollected(payment: OrderPayment) {
    const how = { title: 'Nhập lý do chưa thu tiền', fields: (ReasonNote: string) => ({ ReasonNote }) }
    if (await confirmNotCollected(session, 'confirmnopaymentorder', payment, how)) await checkStatusOfOrderCODDelivery(session)
  }
  // `paymentsAt` is read once here, which fixes the orders and their places: one that a later
  // reload adds is not listed.
  showPayments('Xác nhận thu tiền', { order: 'Đơn hàng', rows: asListed(session, paymentsAt(session)), collected, notCollected })
}

/** How the order is to be paid, as its goods say. */
const typeOf = (session: AtStop, { OrderID }: OrderPayment) =>
  session.trip.ListGroupProduct.find(line => line.OrderID === OrderID)?.TypeOfContractPaymentID ?? paymentTypes(session)[0]?.ID
