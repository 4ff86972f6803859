import { computed } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, getParams } from '@/services/navigation'
import { isSending, whileSending } from '../../stop/order-actions'

/** Leads back to the stop of the request, wherever the driver has come from. */
export const onGoBack = () => backTo('distribution_meridox_showStatusLocation', { ID: getParams().ID })

/** Keeps the phone's position out of a post. */
export const noPosition = { Lat: undefined, Lng: undefined }

interface Sending {
  /** Why the entries can't be sent as they are. */
  refusal?: () => string | undefined
  question: string
  post: () => Promise<unknown>
}

/**
 * Sends the driver's entries for some orders, after a question. Each `post` itself has to make sure that it arrives
 * only once.
 */
export function useSending(orders: () => number[]) {
  const sentOrders = () => orders().map(OrderID => ({ OrderID }))
  const waits = computed(() => isSending(sentOrders()))

  async function send({ refusal, question, post }: Sending): Promise<boolean> {
    const refused = refusal?.()
    if (refused) return dialogService.deny(refused)
    return (
      (await dialogService.confirm({ title: 'Xác nhận', message: question })) &&
      !!(await whileSending(sentOrders(), post()))
    )
  }
  return { waits, send }
}
