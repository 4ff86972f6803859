import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { CollectedMoney, OrderPayment } from '@/records/money'
import { dialogService } from '@/services/dialogs/dialog.service'
import { isOpen } from '@/trips/stop/stop-status'
import { taskOf } from '../../../trip/stop/controls'
import { owesPhotos } from '../../../trip/stop/stop-facts'
import type { AtStop, Delivery } from '../../../trip/stop/stop-session'

/** What the driver says about the money of an order. */
export const said = { notCollected: 1, collected: 2 } as const

export const paymentsAt = ({ stop }: AtStop): OrderPayment[] => stop.ListPaymentDirect ?? []

/** The driver has still to say whether he got the money. */
export const isNotConfirm = ({ StatusOfOrderDirectPaymentID: status, DataCOD }: OrderPayment) =>
  !status || (status === said.notCollected && !DataCOD?.StatusID)

/** How a list shows an order's money: its status, or 0, and the words for it. */
export interface Standing {
  statusOf: (payment: OrderPayment) => number | null | undefined
  words: [open: string, notCollected: string, collected: string]
}
const words: Standing['words'] = ['Chưa xác nhận', 'Xác nhận chưa thu tiền', 'Xác nhận đã thu tiền']
export const standing: Standing = {
  statusOf: payment => (isNotConfirm(payment) ? 0 : payment.StatusOfOrderDirectPaymentID),
  words,
}

/**
 * Some stop screens don't ask how an order is paid. There an answer about an order's freight does not count for its
 * cash on delivery.
 */
export const isPlain = ({ profile }: AtStop) => profile.ways?.money === 'plain'
export const ofFreight: Standing = {
  statusOf: payment => payment.StatusOfOrderDirectPaymentID,
  words: ['Chưa có xác nhận', 'Chưa thu', 'Đã thu'],
}
export const ofCash: Standing = { statusOf: ({ DataCOD }) => DataCOD?.StatusID, words }

/** What an order owes, and what was said of its cash. */
export interface Due extends Pick<OrderPayment, 'OrderID' | 'RoutePrice'> {
  status?: number
}
export function dueAt(session: AtStop): Due[] {
  const { statusOf } = isPlain(session) ? ofCash : standing
  return paymentsAt(session).map(payment => ({
    OrderID: payment.OrderID,
    RoutePrice: payment.RoutePrice,
    status: statusOf(payment) ?? 0,
  }))
}

/** Shows an accepted answer at once, until the trip is loaded again. */
export function notePayment(session: AtStop, order: OrderPayment, noted: Partial<OrderPayment>) {
  const ListPaymentDirect = paymentsAt(session).map(payment =>
    payment.OrderID === order.OrderID ? { ...payment, ...noted } : payment,
  )
  session.stop = { ...session.stop, ListPaymentDirect }
}
export const noteMoney = (session: AtStop, order: OrderPayment, DataCOD: CollectedMoney) =>
  notePayment(session, order, { DataCOD, StatusOfOrderDirectPaymentID: DataCOD.StatusID })

/** Still to be delivered. A line without `IsCancelDelivery` does not count: it may have been cancelled. */
export const isOutstanding = ({ IsCancelDelivery, DITOGroupProductStatusID }: DITOGroupProduct) =>
  IsCancelDelivery === false && DITOGroupProductStatusID !== lineStatus.delivered

/** Has the stop left by itself, if the driver is still there. */
export function leaveByItself(session: AtStop) {
  if (isOpen(session.stop)) session.leavesByItself = session.stop.ID
}

/** Two tenants' drivers leave a stop as soon as nothing is open there. */
function isNothingOpen(session: AtStop, isAllConfirmed: boolean): boolean {
  if (!isOpen(session.stop)) return false
  if (session.tenant.Is7pk) return !session.lines.some(isOutstanding)
  return !!session.tenant.IsGwendora && (isAllConfirmed || !paymentsAt(session).some(isNotConfirm))
}

/** After each confirmation: leads on from the stop if everything is settled, else loads it again. */
export async function checkStatusOfOrderCODDelivery(session: AtStop, isAllConfirmed = false) {
  if (isNothingOpen(session, isAllConfirmed)) {
    leaveByItself(session)
    if (owesPhotos(session)) return taskOf<Delivery>()('onNavigateMakeImage', true)(session)
    dialogService.closeAllPopup()
  }
  await session.reload()
}
