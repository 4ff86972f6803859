/*
 * Shows the driver the stop's cash on delivery as a popup list and posts what he answers.
 * locationConfirmCOD checks that the stop is reached, sends one tenant to confirmDelivered
 * instead, and gives the list its rows, total and handlers. Each handler checks the stop again,
 * asks for the money or a note, and posts. Only after the server has accepted does it run
 * checkStatusOfOrderCODDelivery. The session is the state that they all share.
 */
import { stopStatus } from '@/records/distribution'
import type { OrderPayment } from '@/records/money'
import type { Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { sum } from '@/services/values'
import { transferPhotos } from '../papers/stop-photos'
import { statusOf } from '../../../trip/stop/stop-facts'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { actOnOrders } from '../order-actions'
import { askPayment } from './ask-payment'
import { newCODItem } from './cod-item'
import { confirmDelivered } from './confirm-delivered'
import { chosenIn, confirmCollected, confirmNotCollected } from './confirm-payment'
import { asListed, showPayments } from './payment-list'
import {
  checkStatusOfOrderCODDelivery,
  dueAt,
  isNotConfirm,
  isPlain,
  leaveByItself,
  ofCash,
  paymentsAt,
  said,
  standing,
} from './payments'
import { allSaidOnce } from './said-once'

/**
 * When the stop is still only planned, the result is that of deny, which shows the message.
 * Callers stop on a falsy result, so deny must not give a truthy one.
 */
const isReached = (session: AtStop, otherwise: string) =>
  statusOf(session) > stopStatus.planned || dialogService.deny(otherwise)

/** Orders that the driver has not answered come first, then those whose money was not collected. */
const rank = ({ DataCOD }: OrderPayment) => (!DataCOD ? 0 : DataCOD.StatusID === said.notCollected ? 1 : 2)

/** Opens the list of cash on delivery. It is confirmed order by order, or all at once where the trip allows it. */
export function locationConfirmCOD(session: AtStop) {
  if (!isReached(session, 'Vui lòng thao tác đến điểm trước.')) return
  if (session.tenant.Is7pk) return confirmDelivered(session)
  const plain = isPlain(session)
  const perOrder = !plain && session.trip.IsMobileTruckConfirmCODDeliveryPerOrder
  // The filter makes a new array, so the sort, which works in place, can't reorder the one that
  // paymentsAt returned. Ranks 2, 0, 1 become 0, 1, 2; equal ranks keep their order.
  const listed = paymentsAt(session)
    .filter(payment => !perOrder || isNotConfirm(payment))
    .sort((a, b) => rank(a) - rank(b))
  const rows = asListed(session, listed)
  const collected = (payment: OrderPayment) => onPaymentCOD_Click(session, payment)
  // Counts only orders without an answer: with 100 and 50 open and 200 answered it gives 150. An
  // order drops out of the total as soon as its DataCOD is set.
  const total = () =>
    sum(
      rows().filter(({ DataCOD }) => !DataCOD),
      'RoutePrice',
    )

  async function notCollected(payment: OrderPayment) {
    if (!(await onNoPaymentCOD_Click(session, payment))) return
    if (!plain) list.close()
    await checkStatusOfOrderCODDelivery(session)
  }
  async function all() {
    if (!(await onPaymentCODAll_Click(session, rows()))) return
    list.close()
    await checkStatusOfOrderCODDelivery(session, true)
  }
  // The handlers above use list before this line assigns it, so showPayments must not call them
  // while it is still running. Where orders are confirmed one by one, the spread of false adds
  // nothing, and the list has neither notCollected nor all.
  const list = showPayments('Xác nhận COD', {
    order: 'Mã đơn hàng',
    rows,
    standing: plain ? ofCash : standing,
    total,
    collected,
    ...(!perOrder && { notCollected, all }),
  })
}

const tooEarly = 'Chỉ được xác nhận thanh toán khi đến điểm!'

async function onPaymentCOD_Click(session: AtStop, payment: OrderPayment) {
  if (!isReached(session, tooEarly)) return
  const { IsYUT: isYut = false, IsLorbacent: isLorbacent = false } = session.tenant
  // Two tenants want to see each transfer, and to know of orders for which nothing was paid.
  const isProved = isYut || isLorbacent
  // withNothing is left out rather than passed as false. A false would switch off the default in
  // paymentTypes, and an order whose contract says "nothing" would lose that choice.
  const given = {
    orders: [payment],
    type: payment.TypeOfContractPaymentID,
    ...(isProved && { withNothing: true }),
    marks: { isYut, isLorbacent },
  }
  const proof = isProved ? transferPhotos(session, { OrderID: payment.OrderID }) : undefined
  const item = newCODItem(session, payment.RoutePrice ?? 0, given)
  if (await confirmCollected(session, 'confirmpaymentcod', payment, { item, proof }))
    await checkStatusOfOrderCODDelivery(session)
}

const onNoPaymentCOD_Click = async (session: AtStop, payment: OrderPayment) =>
  isReached(session, tooEarly) &&
  confirmNotCollected(session, 'confirmpaymentcod', payment, {
    title: 'Xác nhận chưa thu tiền',
    label: 'Ghi chú chưa thu:',
  })

/** Confirms the money of all orders at once. The stop is then left by itself. */
async function onPaymentCODAll_Click(session: AtStop, listed: OrderPayment[]): Promise<boolean> {
  if (!isReached(session, 'Vui lòng thao tác đến điểm trước khi xác nhận thanh toán.')) return false
  const post = (fields: object | Making, sent: object) =>
    actOnOrders(session, 'confirmpaymentcodall', paymentsAt(session), fields, { once: allSaidOnce(session, sent) })
  async function agreed() {
    if (isPlain(session)) {
      // The post names no order: the office may change meanwhile what "all" is.
      const fields = ifAsSeen(session, dueAt, {}, 'các đơn hàng cần thu tiền')
      return (
        (await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn có chắc đã thu tiền tất cả?' })) &&
        post(fields, {})
      )
    }
    // newCODItem spreads the marks last, so this isConfirmAll replaces its own false. The listed
    // orders serve only to find the companies that may receive a transfer.
    const given = { orders: listed, marks: { isConfirmAll: true } }
    return askPayment(session, {
      item: newCODItem(session, sum(paymentsAt(session), 'RoutePrice'), given),
      owed: dueAt,
      save(item, ifOwed) {
        const fields = { ...chosenIn(item), Note: item.Note }
        return post(
          ifOwed(() => fields),
          fields,
        )
      },
    })
  }
  // A refusal or a closed question ends here with false, so the stop isn't left and the caller
  // keeps its list open.
  if (!(await agreed())) return false
  leaveByItself(session)
  return true
}
