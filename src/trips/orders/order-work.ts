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
  /** What the dispatcher has still to answer. It can be withdrawn, not changed. */
  request?: ActionRequest
  /** When a put-off order is to be delivered. */
  later?: LaterTime
}

/** Another day, from the stock, or later the same day, from the vehicle. */
export type LaterWay = 'true' | 'false'

export interface LaterTime {
  way?: LaterWay
  /** The way that the time below goes by. Until the server's clock has been heard it may be another one. */
  timed?: LaterWay
  /** The day of the first at the hours of the others. */
  day: Date
  from: Date
  to: Date
}

export const reasonOf = (card?: OrderCard) => card?.reasons.find(({ ID }) => ID === Number(card.ReasonID))

/** What the driver is doing with the orders of a stop, and what he has filled in, by order: loading the trip again changes none of it. */
export interface OrderWork {
  /** The stop as a whole, or the orders that can end so. */
  view: 'orders' | Ending
  /** The open one, where a stop has tabs. */
  tab?: 'place' | 'goods' | 'papers'
  cards: Record<CardEnding, Record<number, OrderCard>>
  edits: Record<number, OrderEdit | undefined>
  /** A figure is being typed: nothing is known by it yet. */
  isTyping?: boolean
}

export const newWork = (): OrderWork => reactive({ view: 'orders', cards: { putOff: {}, cancel: {} }, edits: {} })

/** Whoever comes back to the screen goes on where he was. */
export function takeUpWork(session: AtStop, kept: Record<string, unknown>) {
  kept.work ??= session.work
  session.work = kept.work as OrderWork
}

/** The dispatcher has a hand in it, or nobody may change it any more. */
export const isFixed = (order: StopOrder) => hasRequest(order) || hasOutcome(order) || !!order.IsDisabledEdit
/** What was typed about an order before that does not count. */
export const editOf = ({ work }: Pick<AtStop, 'work'>, order: StopOrder) =>
  isFixed(order) ? undefined : work.edits[order.OrderID]

/** One tenant's drivers see amounts by what was delivered, as far as they have typed it. */
export function ordersAt({ lines, tenant, work }: AtStop): StopOrder[] {
  if (!tenant.IsMeridox) return ordersOf(lines)
  return ordersOf(lines, deliveredAmount).map(order => {
    const edit = editOf({ work }, order)
    return edit ? withEdit(order, edit) : order
  })
}

/** What is on its way back to the stock already can only be handed over. */
export const canEnd = (order: StopOrder, ending: Ending) =>
  ending === 'deliver' ? isWaiting(order) : order.status === orderStatus.waiting

/** Some order can still be decided here, without the dispatcher. */
export const mayEndSome = ({ lines }: AtStop) => ordersOf(lines).some(order => !hasRequest(order))

/**
 * The open card of an order. The dispatcher may have been asked since, though the answer was lost, or have answered: what the
 * card says is settled then.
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
