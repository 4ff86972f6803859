import { computed } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, getParams } from '@/services/navigation'
import { isSending, whileSending } from '@/trips/order-actions'

/** Back to the stop that the request is about, however the driver came here. */
export const onGoBack = () => backTo('distribution_meridox_showStatusLocation', { ID: getParams().ID })

/** Nothing here says where the phone is. */
export const noPosition = { Lat: undefined, Lng: undefined }

interface Sending {
  /** Why it can't go out as it is. */
  refusal?: () => string | undefined
  question: string
  post: () => Promise<unknown>
}

/** Sends the driver's entries for these orders. Each `post` makes sure that it arrives only once. */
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
