import type { OrderPayment } from '@/records/money'
import { dialogService } from '@/services/dialogs/dialog.service'
import PaymentListPopup from './payment-list.popup.vue'
import { paymentsAt, type Standing } from './payments'
import type { AtStop } from '../stop/stop-session'

/** The orders of a stop with their money. The functions that give something read it anew whenever the stop changes. */
export interface PaymentList {
  /** How an order's code is called. */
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

/** The payments that were listed first, in their order, as they stand now: one that has been confirmed stays in its place. */
export function asListed(session: AtStop, first: OrderPayment[]): () => OrderPayment[] {
  const places = new Map(first.map(({ OrderID }, place) => [OrderID, place]))
  return () =>
    paymentsAt(session)
      .filter(({ OrderID }) => places.has(OrderID))
      .sort((a, b) => places.get(a.OrderID)! - places.get(b.OrderID)!)
}

export const showPayments = (title: string, list: PaymentList) =>
  dialogService.popup({ title, body: PaymentListPopup, popupdata: list, buttons: [{ text: 'Đóng' }] })
