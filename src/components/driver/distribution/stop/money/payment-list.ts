import type { OrderPayment } from '@/records/money'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { AtStop } from '../../../trip/stop/stop-session'
import PaymentListPopup from './payment-list.popup.vue'
import { paymentsAt, type Standing } from './payments'

/**
 * The orders of a stop with their money. `rows` and `total` are functions, so that the list follows each change of the
 * stop.
 */
export interface PaymentList {
  /** The caption of an order's code. */
  order: string
  rows: () => OrderPayment[]
  standing: Standing
  /** What is still to be collected, above the orders. */
  total?: () => number
  /** Confirms all orders at once. */
  all?: () => unknown
  collected: (payment: OrderPayment) => unknown
  notCollected?: (payment: OrderPayment) => unknown
}

/**
 * The payments that were listed first, in their order, as they stand now: one that has been confirmed stays in its
 * place. Orders that the office adds come last.
 */
export function asListed(session: AtStop, first: OrderPayment[]): () => OrderPayment[] {
  const places = new Map(first.map(({ OrderID }, place) => [OrderID, place]))
  const known = new Set(paymentsAt(session).map(({ OrderID }) => OrderID))
  const placeOf = ({ OrderID }: OrderPayment) => places.get(OrderID) ?? Infinity
  return () =>
    paymentsAt(session)
      .filter(({ OrderID }) => places.has(OrderID) || !known.has(OrderID))
      .sort((a, b) => (placeOf(a) < placeOf(b) ? -1 : 1))
}

export const showPayments = (title: string, list: PaymentList) =>
  dialogService.popup({ title, body: PaymentListPopup, popupdata: list, buttons: [{ text: 'Đóng' }] })
