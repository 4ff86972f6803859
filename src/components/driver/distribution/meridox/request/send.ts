import { computed } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, getParams } from '@/services/navigation'
import { isUnderWay, whileTold } from '@/trips/money/tell'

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

/** Takes what the driver says about these orders to the server; each `post` sees to it that it gets there once. */
export function useSending(orders: () => number[]) {
  const told = () => orders().map(OrderID => ({ OrderID }))
  const waits = computed(() => isUnderWay(told()))

  async function send({ refusal, question, post }: Sending): Promise<boolean> {
    const refused = refusal?.()
    if (refused) return dialogService.deny(refused)
    return (
      (await dialogService.confirm({ title: 'Xác nhận', message: question })) && !!(await whileTold(told(), post()))
    )
  }
  return { waits, send }
}
