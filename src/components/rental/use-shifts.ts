import { computed, reactive, shallowRef, watch } from 'vue'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import type { ItemRental, RentalReply } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { wrapped, write, type Making, type WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import { shiftTexts, type Side } from './shift-facts'

interface Step extends Pick<WriteOptions<RentalReply>, 'accepted' | 'refusal'> {
  /** What the user has entered. All other fields come from the newest record. */
  entries?: Partial<ItemRental>
  /** Further fields, which depend on the newest record. */
  fill?: (now: ItemRental) => Partial<ItemRental>
  /** Whether the newest record still waits for the step. By default its status has to be the one that the user saw. */
  waits?: (now: ItemRental) => unknown
  /** The step must not be taken twice. */
  isOnce?: boolean
  /** Runs just before the step goes out. */
  begun?: () => void
}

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
  const load = useRenewal(async () => {
    if (isPast.value) return list.renew()
    const number = ++loads
    const [now] = await Promise.all([current(), more])
    // An earlier request may be answered last.
    if (number === loads) shift.value = now
  })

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

  /** Posts a copy of the record, so that the screen's own record stays unchanged if the post fails. */
  const post = (ActionType: string, item: ItemRental | Making, how?: WriteOptions<RentalReply>) =>
    write<RentalReply>(
      url('Action'),
      wrapped(item, Item => ({ action: { ActionType, Item: { ...Item, ...shiftTexts(Item as ItemRental) } } })),
      { refusal: 'close', ...how },
    )

  /**
   * Reads a shift again before the user changes a figure that the other side may have changed, too. Undefined: the flow
   * ends here.
   */
  const now = ({ ID }: ItemRental) => attempt(ask(ID))

  /**
   * Takes a step of an existing shift. The server wants the whole record, so it is read again first: an old copy
   * would undo the other side's changes.
   */
  function act(ActionType: string, { ID, StatusID }: ItemRental, step: Step = {}) {
    const { entries, fill, waits = now => now.StatusID === StatusID, isOnce, begun, ...how } = step
    const fields = Object.keys(entries ?? {}) as (keyof ItemRental)[]
    /** Whether the step is taken, and with which entries. Servers may keep 0 and false as nothing. */
    const part = (now: ItemRental) => [!waits(now), ...fields.map(field => String(now[field] || '').trim())]
    let before: unknown[]
    const body = ifOffered(async () => {
      const now = await ask(ID)
      if (!waits(now)) return false
      before = part(now)
      begun?.()
      return { ...now, ...fill?.(now), ...entries }
    })
    const find = (lost: Partial<ItemRental>) => {
      const isMade = (now: unknown[]) => `${now}` === `${[true, ...part(lost as ItemRental).slice(1)]}`
      return changedIn({ load: () => ask(ID), part, before, isMade })()
    }
    const once = { subject: `${ActionType} of shift ${ID}`, ...(entries && { sent: entries, find }) }
    return post(ActionType, body, { ...how, ...(isOnce && { once }) })
  }

  return reactive({ side, shift, list, period, isPast, current, reload, now, post, act })
}
