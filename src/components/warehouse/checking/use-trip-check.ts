import { computed, reactive, shallowRef, watch } from 'vue'
import type { SysSetting } from '@/records/settings'
import type { CheckedTrip, StockLine } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useVisit } from '@/services/navigation'
import { session } from '@/services/session/session'
import { useSysSetting } from '@/services/session/sys-setting'
import { useUnsent } from '@/services/unsent'
import { heldPosition } from '@/trips/actions'
import { useStockTrip } from '../use-stock-trip'
import { byDriver, isChecked, isHandedOver, ordersIn, type Mark } from './standing'

/** The checker's entries that are not sent yet. They stay when the trip is loaded again. */
const noWork = () => ({
  marks: new Map<number, Mark>(),
  /** Why the goods are handed over in spite of the server's objection. */
  reason: undefined as { ReasonID: number; ReasonNote: string } | undefined,
  /** Lines to which the server objects, and for which it wants a reason. */
  listID: [] as number[],
})

/** The check of one trip, which all flows of the page take. `isReady` once the trip and the settings are there. */
export function useTripCheck() {
  const { kept } = useVisit()
  const work = reactive((kept.check ??= noWork()) as ReturnType<typeof noWork>)
  const { id, trip: loaded, isMissing, reload, post, present, stored } = useStockTrip<CheckedTrip>('checking')
  const settings = shallowRef<SysSetting | undefined>(session.sysSetting)
  useSysSetting().ready.then(now => (settings.value = now), dialogService.alertErr)
  useUnsent(() => found.value.length)
  void reload()

  /** The loaded trip, with the changes made here since then. */
  const trip = shallowRef<CheckedTrip>()
  watch(loaded, now => (trip.value = now), { flush: 'sync' })
  const lines = computed(() => trip.value?.ListOPSGroup ?? [])
  /** Lines that are checked but not handed over yet: those of the next hand-over. */
  const found = computed(() => lines.value.filter(line => !isHandedOver(line) && work.marks.has(line.OrderID)))
  const isDriverFirst = computed(() => !!settings.value?.IsMobileTruckConstraintDriverConfirmPick)
  const change = (ListOPSGroup: StockLine[]) => void (trip.value = { ...trip.value!, ListOPSGroup })

  /** The progress of the check. */
  const standing = computed(() => {
    if (isDriverFirst.value) return { total: 0, checked: 0, ...byDriver(lines.value) }
    const total = ordersIn(lines.value)
    const checked = ordersIn(lines.value.filter(line => isChecked(line, work.marks)))
    // Judged by the loaded trip: an order that was taken off here since then must not make the check look finished.
    const before = loaded.value?.ListOPSGroup ?? []
    const isOver = ordersIn(before) === ordersIn(before.filter(isHandedOver))
    return { total, checked, isOver, isComplete: !isOver && checked === total }
  })

  const check = reactive({
    id,
    trip,
    lines,
    found,
    /** The driver has to confirm his goods before the warehouse hands them over. */
    isDriverFirst,
    standing,
    /** Part of a line's quantity may leave. */
    splits: computed(() => !!settings.value?.MobileTruckUseEPOD_AllowSplitOpsGroup),
    work,
    post,
    present,
    stored,

    /** Reads the trip again, and drops the reason, which was given for the old state. */
    reload() {
      work.reason = undefined
      return reload()
    },
    mark(orders: number[]) {
      const { Lat: ScanLat, Lng: ScanLng } = heldPosition()
      for (const order of orders) work.marks.set(order, { ScanAt: new Date(), ScanLat, ScanLng })
    },
    /**
     * Takes the marks off orders that customer service has cancelled: they are checked again, or stay in the warehouse.
     */
    uncheck(cancelled: StockLine[]) {
      const newest = ({ ID }: StockLine) => cancelled.find(line => line.ID === ID)
      for (const line of lines.value) if (newest(line)) work.marks.delete(line.OrderID)
      change(
        lines.value.map(line => {
          const { ConfirmStatusID, ReasonCancelNote } = newest(line) ?? line
          return { ...line, ConfirmStatusID, ReasonCancelNote }
        }),
      )
    },
    takeOff(order: number) {
      work.marks.delete(order)
      change(lines.value.filter(({ OrderID }) => OrderID !== order))
    },
  })
  return { check, isReady: computed(() => !!trip.value && !!settings.value), isMissing, reload }
}

export type TripCheck = ReturnType<typeof useTripCheck>['check']
