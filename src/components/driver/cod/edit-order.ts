import { reactive } from 'vue'
import type { CODOrder } from '@/records/cod'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import EditOrderPopup from './edit-order.popup.vue'

/** Edits the status and the payment of an order's cash. True if the server has accepted the change. */
export async function editOrder(order: CODOrder): Promise<boolean> {
  const item = reactive({ ...order })
  const save = async () =>
    !!(await write(apiService.url.DOD.Distribution_DriverCOD_Save, { item }, { done: 'Thao tác thành công !!!' }))
  const { closed } = dialogService.popup({
    title: 'Chi tiết đơn hàng',
    body: EditOrderPopup,
    popupdata: item,
    buttons: [{ text: 'Quay lại' }, { text: 'Lưu', main: true, onTap: save }],
  })
  return (await closed) === true
}
