import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { actOnContainer } from '../actions'
import { loadContainerTrip } from '../trip-record'
import type { ContainerCopies } from './copies'

/** The number breaks the international rule. */
const notValid = 'ContNotValid'
const question = {
  title: 'Xác nhận',
  message: 'Số cont sai định dạng so với quy tắc quốc tế, bạn có chắc muốn lưu lại không?',
}

/** Saves the numbers of containers, and none but those that were changed here. Answers whether the server has them. */
export async function updateOrderCont(trip: { ID: number }, copies: ContainerCopies): Promise<boolean> {
  const now = await attempt(loadContainerTrip(trip.ID).then(found => found ?? null))
  if (now === undefined) return false
  if (now) copies.follow(now.ListContainer)
  return post(trip, copies)
}

/** The same again changes nothing. A number that the server doubts is saved all the same if the driver is sure of it. */
async function post(
  trip: { ID: number },
  { containers: ListContainer }: Pick<ContainerCopies, 'containers'>,
  IsSaveContNotValid = false,
): Promise<boolean> {
  const reply = await actOnContainer(
    trip,
    'UpdateOrderCont',
    { ListContainer, IsSaveContNotValid },
    { codes: [notValid] },
  )
  if (!reply?.Error) return !!reply
  return (await dialogService.confirm(question)) && post(trip, { containers: ListContainer }, true)
}
