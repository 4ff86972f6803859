/*
 * Shows the goods to be picked, summed by product and unit, and posts one confirmation for all of
 * them. The rows are computed from the session on each read, while the post uses the lines from
 * when the popup opened. The trip is loaded again only after an accepted post.
 */
import type { DITOGroupProduct } from '@/records/goods-lines'
import { handOver } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { sum } from '@/services/values'
import { byProduct } from '@/trips/stop/stop-goods'
import { namesProducts } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isSending, actOnOrders } from '../order-actions'
import PickedGoodsPopup from './picked-goods.popup.vue'

export interface PickedGoods {
  name: string
  unit: string
  planned: number
  isConfirmed: boolean
}

/**
 * A group takes its name and unit from its first line and is confirmed only if all its lines are.
 * A missing status counts as 0. For instance, plans of 2 and null give 2.
 */
export const pickedGoods = (lines: DITOGroupProduct[], names: boolean) =>
  byProduct(lines).map((group): PickedGoods => ({
    name: (names ? group[0].ProductName : group[0].ProductCode) ?? '',
    unit: group[0].Unit ?? '',
    planned: sum(group, 'QuantityPlan'),
    isConfirmed: group.every(({ ConfirmStatusID }) => (ConfirmStatusID ?? 0) >= handOver.byDriver),
  }))

/** The driver checks the goods that the warehouse hands over. */
export async function showPopupConfirmPickProduct(session: AtStop) {
  const { lines } = session
  // Posting it twice changes nothing.
  const confirm = async () => !!(await actOnOrders(session, 'confirmPick', lines, {}, { refusal: 'question' }))
  const isDone = await dialogService.popup({
    title: 'Xác nhận pick hàng',
    body: PickedGoodsPopup,
    // After a lost answer the ticks show the server's state.
    popupdata: { rows: () => pickedGoods(session.lines, namesProducts(session, 'RunningTrip_DriverConfirmPick')) },
    buttons: [
      { text: 'Hủy bỏ' },
      { text: 'Xác nhận tất cả', main: true, disabled: () => isSending(lines), onTap: confirm },
    ],
  }).closed
  if (isDone) await session.reload()
}
