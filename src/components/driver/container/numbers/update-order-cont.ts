import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { actOnContainer } from '../actions'
import type { ContainerCopies } from './copies'

/** The server's code for a number that breaks the international rule. */
const notValid = 'ContNotValid'
const question = {
  title: 'Xác nhận',
  message: 'Số cont sai định dạng so với quy tắc quốc tế, bạn có chắc muốn lưu lại không?',
}

/**
 * Saves the numbers that were changed here. What others have changed meanwhile stays as it is. True: the server has
 * accepted.
 */
export async function updateOrderCont(trip: { ID: number }, copies: ContainerCopies): Promise<boolean> {
  // What he has confirmed goes out, even if he opens another screen meanwhile.
  const now = await attempt(
    loadContainerTrip(trip.ID).then(found => found ?? null),
    undefined,
    { anywhere: true },
  )
  if (now === undefined) return false
  if (now) copies.follow(now.ListContainer)
  return post(trip, copies)
}

/** Posting the same numbers twice changes nothing. A number that breaks the rule is saved if the driver insists. */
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
