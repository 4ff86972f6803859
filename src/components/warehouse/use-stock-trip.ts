import { ref, shallowRef } from 'vue'
import type { StockReply } from '@/records/warehouse'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { attempt, whileLoading } from '@/services/api/read'
import { wrapped, type Making, type StepOptions } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { top, useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'
import { isGone, postStock, refuseStock, stockCall, type StockWork } from './stock-requests'

/** The trip that the screen's parameters name, and the requests about it. */
export function useStockTrip<Trip extends { ID: number }>(work: StockWork) {
  const visit = useVisit()
  const hasLeft = () => top.value !== visit
  const id = Number(visit.params.masterID)
  const trip = shallowRef<Trip>()
  /** True if the server refused to load the trip: the screen then offers to try again. */
  const isMissing = ref(false)
  const about = () => ({ MasterID: id, ...(work === 'checking' && { ActionDate: new Date() }) })

  const ask = () => apiService.call<StockReply<Trip> | undefined>(stockCall(work, 'getMaster', about()))
  const errorOf = (reply?: StockReply<Trip>) => reply?.Error || reply?.ErrorMessage

  /**
   * For a step that the user has confirmed, the trip is read even if he leaves meanwhile. In the background he hears of a
   * refusal only if the trip is gone.
   */
  async function load(reason?: 'step' | 'background') {
    const reply = await whileLoading(ask())
    if (hasLeft() && reason !== 'step') return undefined
    const error = errorOf(reply) || (reply?.MasterItem ? '' : 'Không tìm thấy chuyến!')
    isMissing.value = !!error && !trip.value
    if (!error) return (trip.value = reply!.MasterItem!)
    if (reason !== 'background' || isGone(reply)) void refuseStock(work, error, reply ?? {}, hasLeft)
    return undefined
  }
  useRenewal(() => load('background'))

  return {
    id,
    trip,
    isMissing,
    reload: () => attempt(load(), dialogService.alertErr, { quiet: true }),
    post: <Reply extends StockReply>(ActionType: string, fields: object | Making = {}, how?: StepOptions<Reply>) =>
      postStock<Reply>(
        work,
        ActionType,
        wrapped(fields, made => ({ ...about(), ...made })),
        how,
      ),
    /** Reads the trip again just before a post about it. Rejects if it does not come, after the user has been told. */
    async present(): Promise<Trip> {
      const now = await load('step')
      if (!now) throw alreadyTold
      return now
    },
    /** The trip as the server has it, for searches after a lost answer. */
    async stored(): Promise<Trip | null> {
      const reply = await ask()
      const error = errorOf(reply)
      if (error) throw new Failure({ ErrorMessage: error })
      return reply?.MasterItem ?? null
    },
  }
}
