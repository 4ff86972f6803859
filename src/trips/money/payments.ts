import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { CollectedMoney, OrderPayment } from '@/records/money'
import { dialogService } from '@/services/dialogs/dialog.service'
import { taskOf } from '../stop/controls'
import { owesPhotos } from '../stop/stop-facts'
import type { AtStop, Delivery } from '../stop/stop-session'
import { isOpen } from '../stop/stop-status'

/** What the driver says about the money of an order. */
export const said = { notCollected: 1, collected: 2 } as const

export const paymentsAt = ({ stop }: AtStop): OrderPayment[] => stop.ListPaymentDirect ?? []

/** The driver has still to say whether he got the money. */
export const isNotConfirm = ({ StatusOfOrderDirectPaymentID: status, DataCOD }: OrderPayment) =>
  !status || (status === said.notCollected && !DataCOD?.StatusID)

/** What a list tells of an order's money: whatever has been said, or 0, and the words for it. */
export interface Standing {
  of: (payment: OrderPayment) => number | null | undefined
  words: [open: string, notCollected: string, collected: string]
}
const words: Standing['words'] = ['Chưa xác nhận', 'Xác nhận chưa thu tiền', 'Xác nhận đã thu tiền']
export const standing: Standing = {
  of: payment => (isNotConfirm(payment) ? 0 : payment.StatusOfOrderDirectPaymentID),
  words,
}

/** Nobody asks how an order is paid, and what has been said of its freight says nothing of its cash on delivery. */
export const isPlain = ({ profile }: AtStop) => profile.ways?.money === 'plain'
export const ofFreight: Standing = {
  of: payment => payment.StatusOfOrderDirectPaymentID,
  words: ['Chưa có xác nhận', 'Chưa thu', 'Đã thu'],
}
export const ofCash: Standing = { of: ({ DataCOD }) => DataCOD?.StatusID, words }

/** What the server has accepted shows at once, and until the trip is loaded again. */
export function notePayment(session: AtStop, order: OrderPayment, noted: Partial<OrderPayment>) {
  const ListPaymentDirect = paymentsAt(session).map(payment =>
    payment.OrderID === order.OrderID ? { ...payment, ...noted } : payment,
  )
  session.stop = { ...session.stop, ListPaymentDirect }
}
export const noteMoney = (session: AtStop, order: OrderPayment, DataCOD: CollectedMoney) =>
  notePayment(session, order, { DataCOD, StatusOfOrderDirectPaymentID: DataCOD.StatusID })

/** Still to be delivered. Of a line that says nothing about a cancellation nobody knows. */
export const isOutstanding = ({ IsCancelDelivery, DITOGroupProductStatusID }: DITOGroupProduct) =>
  IsCancelDelivery === false && DITOGroupProductStatusID !== lineStatus.delivered

/** From a stop that is behind the driver nobody departs again. */
export function leaveByItself(session: AtStop) {
  if (isOpen(session.stop)) session.leavesByItself = session.stop.ID
}

/** Two tenants' drivers leave a stop as soon as nothing is open there. */
function isSettled(session: AtStop, isAllConfirmed: boolean): boolean {
  if (!isOpen(session.stop)) return false
  if (session.tenant.Is7pk) return !session.lines.some(isOutstanding)
  return !!session.tenant.IsGwendora && (isAllConfirmed || !paymentsAt(session).some(isNotConfirm))
}

/** After each confirmation: goes on from the stop where all is settled, or shows what the server makes of it. */
export async function checkStatusOfOrderCODDelivery(session: AtStop, isAllConfirmed = false) {
  if (isSettled(session, isAllConfirmed)) {
    leaveByItself(session)
    if (owesPhotos(session)) return taskOf<Delivery>()('onNavigateMakeImage', true)(session)
    dialogService.closeAllPopup()
  }
  await session.reload()
}
