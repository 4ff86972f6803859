import { computed, reactive, shallowRef } from 'vue'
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
  /** Lines that were taken off the trip here, and how many orders were handed over by then. Some servers still list them. */
  takenOff: new Map<number, number>(),
  /** Why the goods are handed over in spite of the server's objection. */
  reason: undefined as { ReasonID: number; ReasonNote: string } | undefined,
  /** Lines to which the server objects, and for which it wants a reason. */
  listID: [] as number[],
})

/** The check of one trip, which all flows of the page take. `isReady` once the trip and the settings are there. */
export function useTripCheck() {
  const { kept } = useVisit()
  const work = reactive((kept.check ??= noWork()) as ReturnType<typeof noWork>)
  const { id, trip, isMissing, reload, post, present, stored } = useStockTrip<CheckedTrip>('checking')
  const settings = shallowRef<SysSetting | undefined>(session.sysSetting)
  useSysSetting().ready.then(now => (settings.value = now), dialogService.alertErr)
  useUnsent(() => found.value.length || work.takenOff.size)
  void reload()

  const lines = computed(() => (trip.value?.ListOPSGroup ?? []).filter(({ ID }) => !work.takenOff.has(ID)))
  /** Lines that are checked but not handed over yet: those of the next hand-over. */
  const found = computed(() => lines.value.filter(line => !isHandedOver(line) && work.marks.has(line.OrderID)))
  const isDriverFirst = computed(() => !!settings.value?.IsMobileTruckConstraintDriverConfirmPick)

  /** The progress of the check. */
  const standing = computed(() => {
    if (isDriverFirst.value) return { total: 0, checked: 0, ...byDriver(lines.value) }
    const total = ordersIn(lines.value)
    const checked = ordersIn(lines.value.filter(line => isChecked(line, work.marks)))
    const handedOver = ordersIn(lines.value.filter(isHandedOver))
    // An order that was taken off here must not make the trip look finished: its driver waits for the hand-over.
    const isOver = handedOver === total && [...work.takenOff.values()].every(before => handedOver > before)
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
    /** The user wants to see what the server has: orders that he has taken off count again if they are still there. */
    lookAgain() {
      work.takenOff.clear()
      return check.reload()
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
      const ListOPSGroup = lines.value.map(line => {
        const { ConfirmStatusID, ReasonCancelNote } = newest(line) ?? line
        return { ...line, ConfirmStatusID, ReasonCancelNote }
      })
      trip.value = { ...trip.value!, ListOPSGroup }
    },
    takeOff(order: number) {
      work.marks.delete(order)
      const handedOver = ordersIn(lines.value.filter(isHandedOver))
      for (const { ID, OrderID } of lines.value) if (OrderID === order) work.takenOff.set(ID, handedOver)
    },
  })
  return { check, isReady: computed(() => !!trip.value && !!settings.value), isMissing, reload }
}

export type TripCheck = ReturnType<typeof useTripCheck>['check']
