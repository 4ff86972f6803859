import type { COTOContainer } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { actOnContainer } from '../actions'

/** The number breaks the international rule. */
const notValid = 'ContNotValid'
const question = {
  title: 'Xác nhận',
  message: 'Số cont sai định dạng so với quy tắc quốc tế, bạn có chắc muốn lưu lại không?',
}

/** Saves the numbers of containers. One that the server doubts is saved all the same if the driver is sure of it. Answers whether the server has them. */
export async function updateOrderCont(
  trip: { ID: number },
  ListContainer: COTOContainer[],
  IsSaveContNotValid = false,
): Promise<boolean> {
  const reply = await actOnContainer(
    trip,
    'UpdateOrderCont',
    { ListContainer, IsSaveContNotValid },
    { codes: [notValid] },
  )
  if (!reply?.Error) return !!reply
  return (await dialogService.confirm(question)) && updateOrderCont(trip, ListContainer, true)
}
