import { computed, reactive, shallowRef, watch } from 'vue'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import { shiftStatus, type ItemRental, type RentalReply } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { wrapped, write, type Making, type StepOptions, type WriteOptions } from '@/services/api/write'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { changedIn } from '@/trips/made'
import { factsOf, shiftTexts, type Side } from './shift-facts'

interface Step extends Pick<WriteOptions<RentalReply>, 'accepted' | 'refusal'> {
  /** What stands in the form. What the user has left as he saw it may be the other side's by now: then that counts. */
  entries?: Partial<ItemRental>
  /** Whether a shift waits for the step. By default it has to run. */
  waits?: (shift: ItemRental) => unknown
  /** The step must not be taken twice. */
  isOnce?: boolean
  /** Runs just before the step goes out. */
  begun?: () => void
}

export type Shifts = ReturnType<typeof useShifts>

const isRunning = ({ StatusID }: ItemRental) => StatusID === shiftStatus.running
/** Servers may keep 0 and false as nothing. */
const textOf = (value: unknown) => String(value || '').trim()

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
    withDinner(
      unrefused(await apiService.call<ItemRental | undefined>({ url: url('Item'), data: { ID } })) ?? { ID: 0 },
    )
  /** The dinner break has a record of its own. Servers need not repeat it in the shift. */
  function withDinner(now: ItemRental): ItemRental {
    const held = shift.value
    if (held?.ID !== now.ID) return now
    return { ...now, DateStart: now.DateStart || held.DateStart, DateEnd: now.DateEnd || held.DateEnd }
  }
  const listed = ({ from: DateFrom, to: DateTo }: Pick<DateWindow, 'from' | 'to'>) =>
    apiService.call<ItemRental[] | undefined>({ url: url('List'), data: { filter: { DateFrom, DateTo } } })
  /** Loads a shift again. Servers need to answer only the running one by itself: the others stand in the list. */
  async function find({ ID, ETD }: ItemRental): Promise<ItemRental | undefined> {
    const running = isPast.value ? undefined : await ask(ID)
    if (running?.ID === ID) return running
    // The running shift need not be in the period of the other tab.
    const day = !isPast.value && toDate(ETD)
    const days = day ? { from: dates.addDay(day, -1), to: dates.addDay(day, 1) } : period
    return unrefused(await listed(days))?.find(shift => shift.ID === ID)
  }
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
      apiService.setTimeFilter(period.from, period.to)
      return listed(period)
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
  const post = (ActionType: string, item: ItemRental | Making, how?: StepOptions<RentalReply>) =>
    write<RentalReply>(
      url('Action'),
      wrapped(item, Item => ({ action: { ActionType, Item: { ...Item, ...shiftTexts(Item as ItemRental) } } })),
      { refusal: 'close', ...how },
    )

  /**
   * Reads a shift again for a form with figures that the other side may have changed, too. Its status stays the one that
   * has offered the user this form. Undefined: the flow ends here.
   */
  const now = (shift: ItemRental) =>
    attempt(
      find(shift).then((found = shift) => ({
        ...found,
        StatusID: shift.StatusID,
        DOStart: found.DOStart ?? 0,
        DOEnd: found.DOEnd ?? 0,
        ExIsOverNight: !!found.ExIsOverNight,
      })),
    )

  /** What the user has sent from an open form, and what he was told there, by the shift as he had seen it. */
  const forms = new WeakMap<ItemRental, { sent: Partial<ItemRental>[]; told: ItemRental[] }>()

  /**
   * Takes a step of an existing shift, which the user has `seen` so. The server wants the whole record, so it is read
   * again first: an old copy would undo the other side's changes.
   */
  function act(ActionType: string, seen: ItemRental, step: Step = {}) {
    const { entries = {}, waits = isRunning, isOnce, begun, ...how } = step
    const { ID } = seen
    const { sent, told } = forms.get(seen) ?? { sent: [], told: [] }
    forms.set(seen, { sent, told })
    const fields = Object.keys(entries) as (keyof ItemRental)[]
    const entered = fields.filter(
      field => (entries[field] ?? '') !== (seen[field] ?? '') || sent.some(earlier => field in earlier),
    )
    /** Whether the step is taken, and with which entries. */
    const part = (now: ItemRental) => [!waits(now), ...entered.map(field => textOf(now[field]))]
    let before: unknown[]
    const body = ifOffered(async () => {
      const now = await find(seen)
      if (!now || (waits(seen) && !waits(now))) return false
      const known = [seen, entries, ...sent, ...told]
      sent.push(Object.fromEntries(entered.map(field => [field, entries[field]])))
      if (entered.some(field => !known.some(shift => textOf(shift[field]) === textOf(now[field])))) {
        told.push(now)
        const facts = [seen, now].map(shift => factsOf(shift, side, { isPast: true }))
        const changed = facts[1].filter(([, value], i) => value !== facts[0][i][1])
        tellNews(
          'chuyến',
          changed.map(([label, value]) => `${label}: ${value}`),
        )
      }
      before = part(now)
      begun?.()
      const valueOf = (field: keyof ItemRental) => (entered.includes(field) ? undefined : now[field]) ?? entries[field]
      return { ...now, ...Object.fromEntries(fields.map(field => [field, valueOf(field)])) }
    })
    const search = (lost: Partial<ItemRental>) => {
      const isMade = (now: unknown[]) => `${now}` === `${[true, ...part(lost as ItemRental).slice(1)]}`
      return changedIn({ load: async () => (await find(seen)) ?? null, part, before, isMade })()
    }
    const once = { subject: `${ActionType} of shift ${ID}`, ...(step.entries && { sent: entries, find: search }) }
    return post(ActionType, body, { ...how, ...(isOnce && { once }) })
  }

  return reactive({ side, shift, list, period, isPast, current, reload, now, post, act })
}
