import { hasPosition } from '@/trips/actions'
import * as deliveries from '../stop/orders/deliver-order'
import { leaveStop } from '../stop/orders/end-stop'
import type { OwnEnding } from '../stop/orders/endings'
import { handBack } from '../stop/orders/entries'
import type { StopOrder } from '../../trip/orders/stop-orders'
import { allPickUpsDone } from '../stop/guards'
import type { AtStop } from '../../trip/stop/stop-session'
import { runOf } from '../../trip/stop/take-step'
import { mayDropFigures, mayLeave } from './goods/order-edits'
import { hasAllPapers, openTab } from './orders'
import { papersOf } from './papers'

/** How orders are delivered one by one. The truck leaves the stop as soon as all of them have their papers. */
const ending: OwnEnding = {
  action: 'deliveryConfirm',
  papers: papersOf,
  cash: ({ amount }) => Math.round(amount),
  mayPhotograph: async session => (await session.profile.tasks.addReasonDeliveryLate?.(session)) ?? true,
  mayClose: (session, order) => mayDropFigures(session, 'hoàn thành đơn hàng', [order]),
  async goOn(session) {
    // If the departure is refused, the driver tries again with the button in the first tab.
    if (hasAllPapers(session) && (await mayLeave(session)) && !(await leaveStop(session))) openTab(session, 'place')
  },
}
export const confirmDelivery7pkView2 = (session: AtStop, order: StopOrder) =>
  deliveries.confirmDelivery7pkView2(session, order, ending)

/** Opens the tab with the papers, which are missing for the departure. */
export async function confirmDelivery7pkView1(session: AtStop) {
  const { trip, stop } = session
  if ((await allPickUpsDone(runOf(session))) !== 'next' || !hasPosition(trip)) return
  if (!stop.IsLocationHub && !stop.IsLocationDCReturn) openTab(session, 'papers')
  else if (await mayLeave(session)) await handBack(session)
}
