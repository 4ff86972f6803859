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

/** The checker's entries that the server does not have yet. They survive every load of the trip. */
const noWork = () => ({
  marks: new Map<number, Mark>(),
  /** Why the goods leave all the same. */
  reason: undefined as { ReasonID: number; ReasonNote: string } | undefined,
  /** Lines to which the server objects: for them it wants a reason. */
  listID: [] as number[],
})

/** The check of one trip: every flow of the page takes it. Nothing shows before the trip and the settings are there. */
export function useTripCheck() {
  const { kept } = useVisit()
  const work = reactive((kept.check ??= noWork()) as ReturnType<typeof noWork>)
  const { id, trip: loaded, isMissing, reload, post, shows } = useStockTrip<CheckedTrip>('checking')
  const settings = shallowRef<SysSetting | undefined>(session.sysSetting)
  useSysSetting().ready.then(now => (settings.value = now), dialogService.alertErr)
  useUnsent(() => found.value.length)
  void reload()

  /** With what has been changed here since it was loaded. */
  const trip = shallowRef<CheckedTrip>()
  watch(loaded, now => (trip.value = now), { flush: 'sync' })
  const lines = computed(() => trip.value?.ListOPSGroup ?? [])
  /** What the next hand-over is about. */
  const found = computed(() => lines.value.filter(line => !isHandedOver(line) && work.marks.has(line.OrderID)))
  const isDriverFirst = computed(() => !!settings.value?.IsMobileTruckConstraintDriverConfirmPick)
  const change = (ListOPSGroup: StockLine[]) => void (trip.value = { ...trip.value!, ListOPSGroup })

  /** How far the check is. */
  const standing = computed(() => {
    if (isDriverFirst.value) return { total: 0, checked: 0, ...byDriver(lines.value) }
    const total = ordersIn(lines.value)
    const checked = ordersIn(lines.value.filter(line => isChecked(line, work.marks)))
    // After a hand-over this check is over, also if the last order stays behind.
    const before = loaded.value?.ListOPSGroup ?? []
    const isOver = ordersIn(before) === ordersIn(before.filter(isHandedOver))
    return { total, checked, isOver, isComplete: !isOver && checked === total }
  })

  const check = reactive({
    id,
    trip,
    lines,
    found,
    /** The driver confirms his goods before the warehouse lets them go. */
    isDriverFirst,
    standing,
    /** Lines may leave in part. */
    splits: computed(() => !!settings.value?.MobileTruckUseEPOD_AllowSplitOpsGroup),
    work,
    post,
    shows,

    /** Reads the trip again. The reason was given for how it stood. */
    reload() {
      work.reason = undefined
      return reload()
    },
    mark(orders: number[]) {
      const { Lat: ScanLat, Lng: ScanLng } = heldPosition()
      for (const order of orders) work.marks.set(order, { ScanAt: new Date(), ScanLat, ScanLng })
    },
    /** Customer service has cancelled these lines: their orders have to be checked again, or to stay here. */
    uncheck(cancelled: StockLine[]) {
      const now = ({ ID }: StockLine) => cancelled.find(line => line.ID === ID)
      for (const line of lines.value) if (now(line)) work.marks.delete(line.OrderID)
      change(
        lines.value.map(line => {
          const { ConfirmStatusID, ReasonCancelNote } = now(line) ?? line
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
