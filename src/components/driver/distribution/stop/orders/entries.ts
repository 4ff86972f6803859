import { redelivery } from '@/records/distribution'
import { keptOnBoard } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { hasPosition } from '@/trips/actions'
import { isPickedUp } from '../failures/close-stop'
import { stillHolds } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'
import { canEnd, ordersAt, type Ending } from '../../../trip/orders/order-work'
import { endStop, leaveStop } from './end-stop'

/** The buttons of a stop whose orders are closed one by one. */

export const mayBegin = async (session: AtStop) => (await isPickedUp(session)) && hasPosition(session.trip)

const begin = (ending: Ending) => async (session: AtStop) => {
  if (await mayBegin(session)) session.work.view = ending
}
export const locationRedelivery7pkView1 = begin('putOff')
export const locationCancelDelivery7pkView1 = begin('cancel')

export async function confirmDelivery7pkView1(session: AtStop) {
  if (!(await mayBegin(session))) return
  const { stop, work } = session
  if (stop.RedeliveryStatusID === redelivery.toStock || stop.IsLocationHub || stop.IsLocationDCReturn)
    return handBack(session)
  if (!ordersAt(session).some(order => canEnd(order, 'deliver'))) return endStop(session, true)
  work.view = 'deliver'
}

/** Goods that come back, or go on from a hub, are handed over as a whole. */
export async function handBack(session: AtStop) {
  // The post goes by what he sees now, since the stop may be read again before he is asked.
  const run = runOf(session)
  const isAsked = () => session.lines.some(line => line.StatusKeepInVehicleConfirmID === keptOnBoard.asked)
  if (await stillHolds(isAsked)) return dialogService.tell('Vui lòng chờ điều phối phê duyệt hẹn giao trước.')
  if (await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn có chắc chắn xác nhận giao hàng không?' }))
    await leaveStop(session, run)
}
