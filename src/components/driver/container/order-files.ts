/*
 * Shows the orders of a trip in a popup and leads on to the screen with the papers of the one
 * tapped. The orders are loaded first and handed to the popup together with the callback that
 * opens them.
 */
import type { OrderFiles } from '@/records/files'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getContMasterOrderFileList } from '@/services/files/report'
import { goState } from '@/services/navigation'
import OrderFilesPopup from './order-files.popup.vue'

/** Lists the orders of a trip. A tap on one that has papers opens them. */
export async function goToMasterOrderFileList({ ID }: { ID: number }) {
  const orders = await attempt(getContMasterOrderFileList(ID))
  // Without a result no popup opens. An empty list still gets one.
  if (!orders) return
  function open({ OrderID }: OrderFiles) {
    dialogService.closeAllPopup()
    goState('container_master_order_file_list', { masterID: ID, orderID: OrderID })
  }
  dialogService.popup({
    title: 'Chứng từ đính kèm',
    body: OrderFilesPopup,
    popupdata: { orders, open },
    buttons: [{ text: 'Đóng' }],
  })
}
