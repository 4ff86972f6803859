/*
 * Loads the orders of one trip, lets the user pick one from a list and opens the file screen for
 * that order. A read that gives no rows object, or a list left without a choice, ends it before
 * any popup is closed or any screen opened.
 */
import { chooseRow } from '@/flows/ask'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { getDistribution_DeliveryPODConfigList } from '@/services/files/report'

/** Lists the orders for which distributors want delivery documents, and opens the chosen one. */
export async function deliveryDocuments(masterID: number) {
  const rows = await attempt(getDistribution_DeliveryPODConfigList(masterID))
  if (!rows) return
  const order = await chooseRow({
    title: 'Chứng từ giao nhà phân phối',
    heading: 'Mã đơn hàng',
    rows,
    key: ({ OrderID }) => OrderID,
    lines: ({ OrderCode }) => [OrderCode],
    close: 'Đóng',
  })
  if (!order) return
  dialogService.closeAllPopup()
  const viewTitle = 'Danh sách chứng từ giao nhà phân phối'
  goState('distribution_master_order_file_list', {
    viewTitle,
    typeID: 'DeliveryPODConfig',
    masterID,
    orderID: order.OrderID,
  })
}
