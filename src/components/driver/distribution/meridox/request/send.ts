import { computed } from 'vue'
import type { DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, getParams } from '@/services/navigation'
import { isUnderWay, whileTold } from '@/trips/money/tell'
import type { AtStop } from '@/trips/stop/stop-session'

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

/** Takes what the driver says about these orders to the server, and no order twice. */
export function useSending(session: AtStop, orders: () => number[]) {
  const told = () => orders().map(OrderID => ({ OrderID }))
  const waits = computed(() => isUnderWay(told()))
  /** The trip as it was known when the last try failed: the server may have taken that all the same. */
  let doubted: DITOMaster | undefined

  async function send({ refusal, question, post }: Sending): Promise<boolean> {
    const refused = refusal?.()
    if (refused) return dialogService.deny(refused)
    if (doubted === session.trip) {
      await session.reload()
      if (doubted === session.trip || !orders().length) return false
    }
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: question }))) return false
    const isTaken = !!(await whileTold(told(), post()))
    if (!isTaken) doubted = session.trip
    return isTaken
  }
  return { waits, send }
}
