import { reactive } from 'vue'
import { codStatus, wayToPay, type CODOrder } from '@/records/cod'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { textOf } from '@/trips/made'
import { orderStatuses } from './cod-names'
import EditOrderPopup from './edit-order.popup.vue'
import { orderNow } from './packages'
import type { OrderFilter } from './use-cod-orders'

const isSame = (one: CODOrder, other: CODOrder, name: keyof CODOrder) => textOf(one[name]) === textOf(other[name])

/**
 * Edits the status and the payment of an order's cash. True if the server has accepted the change. `asked` is the
 * filter that found the order.
 */
export async function editOrder(order: CODOrder, asked: OrderFilter): Promise<boolean> {
  const item = reactive({ ...order })
  let seen = order
  let sent = order
  /** The order is completed as he wants it: his own answer was lost. */
  let isDone = false

  /** Accountants change the order, too. The form takes that over, but for what the driver has entered. */
  const body = ifOffered(async () => {
    const now = await orderNow(order, asked)
    if (!now) return false
    const shown = ['CODConfirmationID', 'StatusID', 'TypeOfContractPaymentID', 'ConfirmNote'] as const
    const isCompleted = now.StatusID === codStatus.completed
    isDone = isCompleted && shown.every(name => isSame(item, now, name))
    if (isDone) throw alreadyTold
    const hasNews = shown.some(name => ![seen, item, sent].some(mine => isSame(mine, now, name)))
    // Of an order in a package he changes nothing but the note.
    const entered = shown.slice(now.CODConfirmationID ? 3 : 1).filter(name => !isSame(item, seen, name))
    Object.assign(item, now, Object.fromEntries(entered.map(name => [name, item[name]])))
    seen = now
    // A completed order can't be changed any more.
    if (hasNews || isCompleted)
      tellNews('đơn hàng', [orderStatuses[now.StatusID], wayToPay(now.TypeOfContractPaymentID), now.ConfirmNote])
    sent = { ...item }
    return { item }
  }, 'đơn hàng')
  const save = async () =>
    !!(await write(apiService.url.DOD.Distribution_DriverCOD_Save, body, { done: 'Thao tác thành công !!!' })) || isDone
  const { closed } = dialogService.popup({
    title: 'Chi tiết đơn hàng',
    body: EditOrderPopup,
    popupdata: item,
    buttons: [{ text: 'Quay lại' }, { text: 'Lưu', main: true, onTap: save }],
  })
  return (await closed) === true
}
