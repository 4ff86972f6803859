import { reactive } from 'vue'
import { act, type ActOptions } from '@/trips/actions'
import type { AtStop } from '../../trip/stop/stop-session'

type Orders = { OrderID: number }[]

/**
 * Orders with an action under way. Their buttons stay disabled, even if the driver has closed the form and opened it
 * again.
 */
const sending = reactive(new Set<number>())
export const isSending = (orders: Orders) => orders.some(({ OrderID }) => sending.has(OrderID))

/** Sends an action for these orders. Undefined: refused or failed, and the driver knows. */
export const actOnOrders = (
  session: AtStop,
  action: Parameters<typeof act>[1],
  orders: Orders,
  fields: object,
  how?: ActOptions,
) =>
  whileSending(
    orders,
    act(session.trip, action, fields, { stop: session.stop, done: 'Thao tác thành công !!!', ...how }),
  )

export function whileSending<Answer>(orders: Orders, answer: Promise<Answer>): Promise<Answer> {
  orders.forEach(({ OrderID }) => sending.add(OrderID))
  return answer.finally(() => orders.forEach(({ OrderID }) => sending.delete(OrderID)))
}
