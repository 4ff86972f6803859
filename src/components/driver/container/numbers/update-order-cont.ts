import { dialogService } from '@/services/dialogs/dialog.service'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { actOnContainer } from '../actions'
import type { ContainerCopies } from './copies'

/** The server's code for a number that breaks the international rule. */
const notValid = 'ContNotValid'
const question = {
  title: 'Xác nhận',
  message: 'Số cont sai định dạng so với quy tắc quốc tế, bạn có chắc muốn lưu lại không?',
}

/**
 * Saves the numbers that were changed here. What others have changed meanwhile stays as it is; of another number in the
 * same field the driver is told first. A number that breaks the rule is saved if he insists. True: the server has
 * accepted. Posting the same numbers twice changes nothing.
 */
export async function updateOrderCont(
  trip: { ID: number },
  copies: ContainerCopies,
  IsSaveContNotValid = false,
): Promise<boolean> {
  const fields = ifOffered(async () => {
    const now = (await loadContainerTrip(trip.ID))?.ListContainer ?? []
    const news = copies.news(now)
    if (news.length) tellNews('số cont/seal', news)
    const ListContainer = copies.containers.filter(({ ID }) => now.some(container => container.ID === ID))
    return ListContainer.length > 0 && { ListContainer, IsSaveContNotValid }
  })
  const reply = await actOnContainer(trip, 'UpdateOrderCont', fields, { codes: [notValid] })
  if (reply?.ErrorCode !== notValid) return !!reply
  return (await dialogService.confirm(question)) && updateOrderCont(trip, copies, true)
}
