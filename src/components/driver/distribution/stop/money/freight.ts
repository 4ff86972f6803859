/*
 * Lists the freight to be collected at the stop and posts the driver's answer for each order.
 * locationConfirmDirectPayment picks one of two sets of handlers for the same list. withAmounts
 * goes through the payment form and the shared confirm functions, then checks the stop's status.
 * yesOrNo asks a plain question or a reason, and writes the accepted answer into the session
 * itself.
 */
import { askText } from '@/flows/ask'
import type { OrderPayment } from '@/records/money'
import { dialogService } from '@/services/dialogs/dialog.service'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { actOnOrders } from '../order-actions'
import { newCODItem, paymentTypes } from './cod-item'
import { confirmCollected, confirmNotCollected } from './confirm-payment'
import { asListed, showPayments, type PaymentList } from './payment-list'
import { checkStatusOfOrderCODDelivery, isPlain, notePayment, ofFreight, paymentsAt, said, standing } from './payments'
import { saidOnce } from './said-once'

/** What the driver can say of an order's freight. */
type Answers = Pick<PaymentList, 'standing' | 'collected' | 'notCollected'>

/** Opens the list of freight that the customer pays on the spot. Only the departure asks for it. */
export function locationConfirmDirectPayment(session: AtStop) {
  const answers = isPlain(session) ? yesOrNo(session) : withAmounts(session)
  showPayments('Xác nhận thu tiền', { order: 'Đơn hàng', rows: asListed(session, paymentsAt(session)), ...answers })
}

const reasonTitle = 'Nhập lý do chưa thu tiền'

const withAmounts = (session: AtStop): Answers => ({
  standing,
  async collected(payment) {
    // Used twice: newCODItem preselects it where the way to pay may be changed. Elsewhere the item
    // has no paymentTypeID, and chosenIn falls back to this type.
    const type = typeOf(session, payment)
    const item = newCODItem(session, payment.RoutePrice ?? 0, { orders: [payment], type })
    if (await confirmCollected(session, 'confirmpaymentorder', payment, { item, type }))
      await checkStatusOfOrderCODDelivery(session)
  },
  async notCollected(payment) {
    // The driver's text goes out twice, as the Note of the record and as ReasonNote beside it.
    const how = { title: reasonTitle, fields: (ReasonNote: string) => ({ ReasonNote }) }
    if (await confirmNotCollected(session, 'confirmnopaymentorder', payment, how))
      await checkStatusOfOrderCODDelivery(session)
  },
})

/** How the order is to be paid, as its goods say. */
const typeOf = (session: AtStop, { OrderID }: OrderPayment) =>
  session.trip.ListGroupProduct.find(line => line.OrderID === OrderID)?.TypeOfContractPaymentID ??
  paymentTypes(session)[0]?.ID

/**
 * The driver only says whether he has the money of an order. Once all orders are answered the stop can be left, without
 * loading the trip again.
 */
function yesOrNo(session: AtStop): Answers {
  function answer(payment: OrderPayment, StatusOfOrderDirectPaymentID: number, reason?: { ReasonNote: string }) {
    const action = StatusOfOrderDirectPaymentID === said.collected ? 'confirmpaymentorder' : 'confirmnopaymentorder'
    function accepted(_: object, isAsSent: boolean) {
      // If the server holds something other than what was sent, noting this answer could be wrong,
      // so the trip is loaded instead.
      if (!isAsSent) return session.reload()
      notePayment(session, payment, { StatusOfOrderDirectPaymentID })
      // Must follow notePayment, since it reads the payments again. With two open orders the first
      // answer leaves the flag true, and the second makes it false.
      session.stop = {
        ...session.stop,
        IsMobileTruckConstraintDirectPayment: paymentsAt(session).some(other => !ofFreight.statusOf(other)),
      }
    }
    // Undefined means that the order is gone, 0 that it has no answer yet, so the two don't look
    // alike when compared.
    function statusNow(now: AtStop) {
      const order = paymentsAt(now).find(({ OrderID }) => OrderID === payment.OrderID)
      return order && (order.StatusOfOrderDirectPaymentID ?? 0)
    }
    return actOnOrders(
      session,
      action,
      [payment],
      ifAsSeen(session, statusNow, { OPSLocationID: undefined, OrderID: payment.OrderID, ...reason }, 'đơn hàng'),
      {
        accepted,
        once: saidOnce(session, 'freight', payment, {
          StatusID: StatusOfOrderDirectPaymentID,
          Note: reason?.ReasonNote,
        }),
      },
    )
  }
  return {
    standing: ofFreight,
    async collected(payment) {
      if (await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn xác nhận đã thu tiền đơn hàng này?' }))
        await answer(payment, said.collected)
    },
    notCollected: payment =>
      askText({
        title: reasonTitle,
        agree: 'Lưu',
        save: ReasonNote => answer(payment, said.notCollected, { ReasonNote }),
      }),
  }
}
