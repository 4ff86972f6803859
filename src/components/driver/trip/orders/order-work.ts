import { reactive } from 'vue'
import type { Reason } from '@/flows/ask'
import type { ActionRequest } from '@/records/action-request'
import type { AtStop } from '../stop/stop-session'
import {
  deliveredAmount,
  hasOutcome,
  hasRequest,
  isWaiting,
  orderStatus,
  ordersOf,
  withEdit,
  type OrderEdit,
  type StopOrder,
} from './stop-orders'

/** How an order is closed: now, at another time, or for good. */
export type Ending = 'deliver' | 'putOff' | 'cancel'
/** An order that is not delivered now has a card of its own, which the driver fills in. */
export type CardEnding = Exclude<Ending, 'deliver'>

export interface OrderCard {
  reasons: Reason[]
  /** A text when it was chosen from the list, a number when it comes from a request. */
  ReasonID: string | number
  ReasonNote: string
  /** A request without a decision. It can be withdrawn, not changed. */
  request?: ActionRequest
  /** When a put-off order is to be delivered. */
  later?: LaterTime
}

/** 'true': another day, from the stock; 'false': later the same day, from the vehicle. */
export type LaterWay = 'true' | 'false'

export interface LaterTime {
  way?: LaterWay
  /**
   * The choice for which the time below was worked out. It may differ from `way` until the server's clock has answered.
   */
  timed?: LaterWay
  /** The agreed time is the date of `day` with the hours of `from` and `to`. */
  day: Date
  from: Date
  to: Date
}

export const reasonOf = (card?: OrderCard) => card?.reasons.find(({ ID }) => ID === Number(card.ReasonID))

/** The driver's open entries for the orders of a stop. They stay when the trip is loaded again. */
export interface OrderWork {
  /** What the screen shows: the stop as a whole, or the orders that can end in this way. */
  view: 'orders' | Ending
  /** The open tab, where a stop has tabs. */
  tab?: 'place' | 'goods' | 'papers'
  cards: Record<CardEnding, Record<number, OrderCard>>
  edits: Record<number, OrderEdit | undefined>
  /** A figure is being typed, and does not count yet. */
  isTyping?: boolean
}

export const newWork = (): OrderWork => reactive({ view: 'orders', cards: { putOff: {}, cancel: {} }, edits: {} })

/** Takes up the driver's entries again after a look at another screen. */
export function resumeWork(session: AtStop, kept: Record<string, unknown>) {
  kept.work ??= session.work
  session.work = kept.work as OrderWork
}

/** The order can't be changed: the dispatcher is asked about it or has decided, or changes are closed. */
export const isFixed = (order: StopOrder) => hasRequest(order) || hasOutcome(order) || !!order.IsDisabledEdit
/** Entries of an order that was closed in the meantime do not count. */
export const editOf = ({ work }: Pick<AtStop, 'work'>, order: StopOrder) =>
  isFixed(order) ? undefined : work.edits[order.OrderID]

/**
 * Forgets the figures that the driver has typed for an order and not sent. A chosen stock stays, and so does what he has
 * asked the dispatcher about: that may be refused.
 */
export function dropFigures({ work }: AtStop, order: StopOrder) {
  const edit = editOf({ work }, order)
  if (edit) work.edits[order.OrderID] = { lines: {}, warehouse: edit.warehouse }
}

/**
 * The orders of the stop. With one tenant their amounts follow the delivered quantities, also those that are only typed
 * yet.
 */
export function ordersAt({ lines, tenant, work }: AtStop): StopOrder[] {
  if (!tenant.IsMeridox) return ordersOf(lines)
  return ordersOf(lines, deliveredAmount).map(order => {
    const edit = editOf({ work }, order)
    return edit ? withEdit(order, edit) : order
  })
}

/** An order that is on its way back to the stock can only be delivered. */
export const canEnd = (order: StopOrder, ending: Ending) =>
  ending === 'deliver' ? isWaiting(order) : order.status === orderStatus.waiting

/** Whether the driver can still decide about one of the orders without the dispatcher. */
export const mayEndSome = ({ lines }: AtStop) => ordersOf(lines).some(order => !hasRequest(order))

/**
 * The open card of an order. There may be a request by now, even though its answer was lost, or a decision: then the
 * card can't be changed any more.
 */
export function cardOf({ work }: AtStop, order: StopOrder, ending: CardEnding): OrderCard | undefined {
  const card = work.cards[ending][order.OrderID]
  return card && !!card.request === hasRequest(order) ? card : undefined
}

/** The driver has opened the card of an order: he closes it before he goes back. */
export function hasOpenCard(session: AtStop): boolean {
  const { view } = session.work
  if (view === 'orders' || view === 'deliver') return false
  return ordersOf(session.lines).some(order => canEnd(order, view) && cardOf(session, order, view))
}

/** Back to the stop as a whole, as the server knows it now. */
export function backToView1(session: AtStop) {
  session.work.view = 'orders'
  return session.reload()
}
