import { reactive } from 'vue'
import { act, type ActOptions } from '../actions'
import type { AtStop } from '../stop/stop-session'

type Orders = { OrderID: number }[]

/** Orders of which the server is just being told, also where the driver has closed the form meanwhile: their buttons wait. */
const underWay = reactive(new Set<number>())
export const isUnderWay = (orders: Orders) => orders.some(({ OrderID }) => underWay.has(OrderID))

/** Takes to the server what the driver says of these orders. Undefined: refused or failed, and he has been told. */
export const tell = (
  session: AtStop,
  action: Parameters<typeof act>[1],
  orders: Orders,
  fields: object,
  how?: ActOptions,
) =>
  whileTold(orders, act(session.trip, action, fields, { stop: session.stop, done: 'Thao tác thành công !!!', ...how }))

export function whileTold<Answer>(orders: Orders, answer: Promise<Answer>): Promise<Answer> {
  orders.forEach(({ OrderID }) => underWay.add(OrderID))
  return answer.finally(() => orders.forEach(({ OrderID }) => underWay.delete(OrderID)))
}
