import { computed, reactive, shallowRef, watch } from 'vue'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import type { ItemRental, RentalReply } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { attempt, read, unrefused } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'
import { madeIn } from '@/trips/made'
import { shiftTexts, type Side } from './shift-facts'

interface Step {
  /** The fields that this step sets. All others come from the newest record. */
  change?: (now: ItemRental) => Partial<ItemRental>
  /** For a step that must not be taken twice: whether the shift shows that it is done. */
  shows?: (now: ItemRental) => unknown
  /** Runs once the server has accepted the step, wherever the user is by then. After a lost answer it may run twice. */
  accepted?: () => unknown
}

/** The subject by which `once` knows a step. */
export const subjectOf = (ActionType: string, ID?: number) => `${ActionType} of shift ${ID}`

export type Shifts = ReturnType<typeof useShifts>

/**
 * The shifts of rented trucks, as the driver or the sales staff see them: the running one, and those of a period.
 * `more` is a further load without which the screen can't be used.
 */
export function useShifts(side: Side, more?: Promise<unknown>) {
  const { kept } = useVisit()
  const { DOD } = apiService.url
  const url = (name: 'Item' | 'List' | 'Action') => DOD[`Mobile_${side}_VehicleRental_${name}`]

  /** Loads a shift. For null the server answers the running one. */
  const ask = async (ID: number | null): Promise<ItemRental> =>
    unrefused(await apiService.call<ItemRental | undefined>({ url: url('Item'), data: { ID } })) ?? { ID: 0 }
  const started = apiService.getSaveIDRental()
  const current = () => ask(started === -1 ? null : started)

  const shift = shallowRef<ItemRental>()
  let loads = 0
  async function load() {
    const number = ++loads
    const [now] = await Promise.all([current(), more])
    // An earlier request may be answered last.
    if (number === loads) shift.value = now
  }

  const list: Pages<ItemRental> = usePages({
    load: () => {
      const { from: DateFrom, to: DateTo } = period
      apiService.setTimeFilter(DateFrom, DateTo)
      return apiService.call({ url: url('List'), data: { filter: { DateFrom, DateTo } } })
    },
    paged: false,
  })
  const period = useDateWindow({
    start: [-7, 1],
    ordered: false,
    limit: { days: 30, text: 'Lưu ý: Chỉ lọc thời gian tối đa 30 ngày', resets: true },
    changed: list.restart,
  })

  /** Chosen in the screen's footer. */
  const isPast = computed(() => kept.tab === 'past')
  /** True if the shift was loaded and the user is still on this screen. */
  const reload = async () =>
    isPast.value
      ? void list.restart()
      : attempt(
          load().then(() => true),
          dialogService.alertErr,
        )
  watch(isPast, reload, { immediate: true })
  useRenewal(() => (isPast.value ? list.renew() : load()))

  /** Posts a copy of the record, so that the screen's own record stays unchanged if the post fails. */
  const post = (ActionType: string, Item: ItemRental, how?: WriteOptions<RentalReply>) =>
    write<RentalReply>(
      url('Action'),
      { action: { ActionType, Item: { ...Item, ...shiftTexts(Item) } } },
      { refusal: 'close', ...how },
    )

  /**
   * Takes a step of an existing shift. The server wants the whole record, so it is read again first: an old copy
   * would undo the other side's changes.
   */
  async function act(ActionType: string, { ID, ...held }: ItemRental, { change, shows, accepted }: Step = {}) {
    const answer = await read<ItemRental>(url('Item'), { ID })
    if (answer === undefined) return undefined
    const now = answer?.ID === ID ? answer : { ID, ...held }
    const sent = change?.(now)
    return post(
      ActionType,
      { ...now, ...sent },
      {
        accepted,
        once: shows && { subject: subjectOf(ActionType, ID), sent, find },
      },
    )
    async function find() {
      const found = await madeIn(() => ask(ID), shows!)()
      if (found) accepted?.()
      return found
    }
  }

  return reactive({ side, shift, list, period, isPast, current, reload, post, act })
}
