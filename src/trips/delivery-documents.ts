/*
 * Loads the trip's orders under the loading overlay, has the user pick one, and opens the file
 * list for that trip and order.
 */
import { chooseRow } from '@/flows/ask'
import { apiService } from '@/services/api.service'
import { dialogService } from '@/services/dialog.service'
import { underOverlay } from '@/services/loading.service'
import { goState } from '@/services/navigation'

interface OrderDocuments {
  OrderID: number
  OrderCode: string
}

/** The orders of a trip whose delivery documents the distributors ask for; one of them opens. */
export async function deliveryDocuments(masterID: number) {
  let orders: OrderDocuments[]
  try {
    // An answer without a list counts as an empty one, so `chooseRow` gets an array.
    orders = (await underOverlay(apiService.call<OrderDocuments[]>({ url: apiService.url.DOD.Distribution_DeliveryPODConfigList, data: { masterID } }))) ?? []
  } catch (error) {
    return dialogService.alertErr(error)
  }
  const order = await chooseRow({ title: 'Chứng từ giao nhà phân phối', rows: orders, lines: ({ OrderCode }) => [OrderCode], close: 'Đóng' })
  // Without a choice, open popups and the current screen stay as they are.
  if (!order) return
  dialogService.closeAllPopup()
  goState('distribution_master_order_file_list', { viewTitle: 'Danh sách chứng từ giao nhà phân phối', typeID: 'DeliveryPODConfig', masterID, orderID: order.OrderID })
}
