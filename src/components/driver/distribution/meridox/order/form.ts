import { reactive } from 'vue'
import { stopStatus } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { isFixed } from '../../../trip/orders/order-work'
import { ordersOf, type StopOrder } from '../../../trip/orders/stop-orders'
import { isPickUp, statusOf, takesStockByDelivery } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'

/**
 * The driver's entries for an order. They are kept apart from the trip, which is loaded again after each step, until
 * the loaded trip contains what the server has accepted. Each change replaces a part of the record.
 */
export interface OrderForm {
  OrderID: number
  tab: 'order' | 'goods' | 'papers'
  /** A figure has the focus. */
  isEditing: boolean
  count?: Count
  note?: { text: string; isSaved?: boolean }
  /** The total weight that the server has accepted. It counts as long as the trip shows the one from `before`. */
  weight?: Record<'saved' | 'before', StopOrder['CustomOrderKg']>
}

/** The loaded quantities by the IDs of the goods lines, and the total weight. */
interface Count {
  quantities: Record<number, number>
  kilograms?: number
  /** The driver has opened the fields of the figures. */
  isSeen?: boolean
  isSaved?: boolean
}

export const newForm = (OrderID: number): OrderForm => reactive({ OrderID, tab: 'goods', isEditing: false })

export const fillIn = (form: OrderForm, typed: Partial<Count>) =>
  void (form.count = { quantities: {}, ...form.count, ...typed, isSaved: false })
export const fillInQuantities = (form: OrderForm, quantities: Count['quantities']) =>
  fillIn(form, { quantities: { ...form.count?.quantities, ...quantities } })
export const writeNote = (form: OrderForm, text: string) => void (form.note = { text })

/**
 * Marks the figures as seen as soon as the driver opens them. If that waited until he leaves them, the button that he
 * is about to tap would change its name under his finger.
 */
export function openFigures(form: OrderForm) {
  form.isEditing = true
  fillIn(form, { isSeen: true })
}
export const leaveFigures = (form: OrderForm) => void (form.isEditing = false)

/** The total weight as the trip has it. */
export const shownWeight = ({ lines }: StopOrder) => lines[0].CustomOrderKg

/** The order as the server has it by now. */
export function orderAt(session: AtStop, { OrderID, weight }: OrderForm): StopOrder | undefined {
  const [order] = isPickUp(session) ? ordersOf(session.lines.filter(line => line.OrderID === OrderID)) : []
  return order && weight && shownWeight(order) === weight.before ? { ...order, CustomOrderKg: weight.saved } : order
}

export const received = ({ count }: OrderForm, { ID, QuantityTranfer }: DITOGroupProduct) =>
  count?.quantities[ID] ?? QuantityTranfer
export const kilograms = ({ count }: OrderForm, { CustomOrderKg }: StopOrder) => count?.kilograms ?? CustomOrderKg
export const noteOf = ({ note }: OrderForm, { CustomOrderNote }: StopOrder) => note?.text ?? CustomOrderNote ?? ''

/** The types of vehicles that are weighed. */
const weighed = [6, 9]
export const isWeighed = ({ trip }: AtStop) => weighed.includes(trip.TypeOfVehicleID ?? 0)

/** Whether the goods are counted by order. At other stops they are counted by their place of delivery. */
export const isCounted = (session: AtStop) => !takesStockByDelivery(session) && !session.tenant.IsTruckCustomInput

export const isLocked = (session: AtStop, order: StopOrder) =>
  statusOf(session) < stopStatus.arrived || statusOf(session) > stopStatus.loading || isFixed(order)

/**
 * Whether there are unsaved figures. A return order has to be saved as soon as the driver has opened them, even
 * unchanged.
 */
export function hasNewCount(session: AtStop, form: OrderForm): boolean {
  const order = orderAt(session, form)
  if (!order || !form.count || form.count.isSaved) return false
  return (
    (!!order.IsServiceOrderReturn && !!form.count.isSeen) ||
    order.lines.some(line => received(form, line) !== line.QuantityTranfer) ||
    (isWeighed(session) && kilograms(form, order) !== order.CustomOrderKg)
  )
}

export function hasNewNote(session: AtStop, form: OrderForm): boolean {
  const order = orderAt(session, form)
  return !!order && !form.note?.isSaved && noteOf(form, order) !== (order.CustomOrderNote ?? '')
}

/**
 * Takes up a trip that has been loaded again. Entries that it shows are saved, even if the answer was lost. It may show
 * an accepted weight late; any other weight is newer.
 */
export function forgetSaved(session: AtStop, form: OrderForm) {
  const order = orderAt(session, form)
  if (!order) return
  const { count } = form
  if (count?.isSaved) form.count = undefined
  else if (count) {
    const typed = order.lines.filter(line => received(form, line) !== line.QuantityTranfer)
    form.count = {
      isSeen: count.isSeen,
      quantities: Object.fromEntries(typed.map(({ ID }) => [ID, count.quantities[ID]])),
      kilograms: kilograms(form, order) === order.CustomOrderKg ? undefined : count.kilograms,
    }
  }
  if (!hasNewNote(session, form)) form.note = undefined
  if (shownWeight(order) !== form.weight?.before) form.weight = undefined
}
