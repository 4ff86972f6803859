import { computed, shallowRef, watch } from 'vue'
import { tripStatus, type DITOMaster } from '@/records/distribution'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goBack, goState, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { stored } from '@/services/storage/stored'
import { useRenewal, useUnsent } from '@/services/unsent'
import { act } from '@/trips/actions'
import { ifOffered } from '@/trips/if-offered'
import { loadTrip } from '@/trips/trip-record'
import { loadStations, runningNow, runningTripID } from '../../trip/running-trip'
import { fleetMessageRead, watchPosition } from '../../trip/trip-notices'
import { inOrder, movableStops, sortedStops } from './sorted-stop'
import { sortedStart } from './sorted-start'

/** Lets the driver sort the deliveries of a trip, before its start or on the road. */
export function useReorder() {
  const { params, kept } = useVisit()
  const { masterID = '', isFromAcceptView, isFromRunningView } = params
  const isKnown = Number(masterID) > 0
  /** Without a trip in the parameters, the running one is sorted. */
  const isRunning = isFromRunningView === 'true' || !isKnown
  const isScanned = isFromAcceptView === 'false'
  const tenant = settingService.data
  const { ready } = useSysSetting()

  const trip = shallowRef<DITOMaster>()
  const start = shallowRef<ReturnType<typeof sortedStart>>()
  /** The order that the driver left when he gave up the start, as the IDs of the stops. Empty: the server's order. */
  const draft = stored<number[]>('distributionReorderLocationComponent', `reorder_${masterID}`, [])
  /** The order in sight. It outlasts a restart of the screen, but not "back". */
  const sorted = shallowRef((kept.sorted as number[] | undefined) ?? draft.value)
  watch(sorted, now => (kept.sorted = now))
  const forget = () => void (draft.value = [])

  const stops = computed(() => {
    if (!trip.value) return []
    const end = start.value?.choices.endStand?.LocationID
    const movable = movableStops(trip.value, isRunning).filter(({ LocationID }) => LocationID !== end)
    return sortedStops(trip.value, inOrder(movable, sorted.value))
  })
  const order = () => stops.value.map(({ ID }) => ID)

  function reorderRouteItem(from: number, to: number) {
    const moved = order()
    moved.splice(to, 0, ...moved.splice(from, 1))
    sorted.value = moved
  }

  async function find() {
    const id = isKnown ? Number(masterID) : await runningTripID()
    return Promise.all([id ? loadTrip(id) : undefined, ready])
  }

  async function loadItemMaster() {
    const answers = await attempt(find(), dialogService.alertErr)
    if (!answers) return
    const [found, settings] = answers
    if (!found) {
      goState('distribution_accept', {}, { replace: true })
      return loading.show({ template: isKnown ? 'Không tìm thấy chuyến!' : 'Chưa có chuyến đang chạy !!!' })
    }
    if (!(await fleetMessageRead(found)) || !take(found)) return
    void watchPosition(found)
    if (found.IsMobileTruckAutoCheckStation) void loadStations()
    if (isRunning) return
    start.value = sortedStart(() => trip.value!, settings, goBack)
    await start.value.ask()
  }

  /**
   * Takes up a loaded trip. False: it has already started, because the answer to an earlier start was lost or came
   * late.
   */
  function take(found: DITOMaster): boolean {
    const isStarted = !isRunning && found.StatusOfDITOMasterID >= tripStatus.running
    if (isStarted) openBoard()
    else trip.value = found
    return !isStarted
  }

  function openBoard() {
    forget()
    // Removes the trip's page before the start from the way back: the trip runs now.
    if (!isScanned) goBack()
    goState('distribution_status', {}, { replace: true })
  }

  /**
   * The action that posts the stops in their order. False if the office has changed them since the driver sorted them: he
   * looks at them again first.
   */
  function actionFor(now = trip.value, fields: object) {
    const seen = `${order()}`
    trip.value = now
    return `${order()}` === seen && { ListLocation: stops.value, IsAccept: true, ...fields }
  }

  async function startTrip() {
    if (!trip.value || !haveCodeTypes()) return
    if (isRunning) {
      const ActionNote = 'Sắp xếp thứ tự điểm giao của chuyến đang chạy'
      // A repeated post does no harm, so it needs no `once`.
      const action = ifOffered(async () => {
        const now = await runningNow(trip.value!)
        return now && actionFor(now, { ActionNote })
      })
      if (await act(trip.value, 'sortLocation', action, { refusal: 'question', accepted: forget })) goBack()
    } else {
      const scanned = isScanned && { InputString: 'startByScanTripCode' }
      if (await start.value?.start((now, fields) => actionFor(now, { ...fields, ...scanned }), forget)) openBoard()
    }
  }

  /** One tenant's stops need the type of their QR code, which the office has to set up before the start. */
  function haveCodeTypes(): boolean {
    const missing = tenant.IsQuillbert ? stops.value.filter(stop => !stop.TypeOfQRCodeConstraintID) : []
    const names = missing.map(({ LocationCode, LocationName }) => `${LocationCode} - ${LocationName}`).join(', ')
    return (
      !missing.length ||
      dialogService.deny(`Ship-to ${names} chưa được thiết lập loại QR, liên hệ XUD SCM để thiết lập QR code.`)
    )
  }

  async function cancelReorder() {
    const message = tenant.IsQuillbert
      ? 'Bạn có muốn huỷ bắt đầu chuyến?\nThứ tự xếp điểm vẫn được ghi nhớ'
      : 'Bạn có muốn hủy không?'
    if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return
    draft.value = order()
    goBack()
  }

  useUnsent(() => start.value && Object.values(start.value.choices).some(Boolean))
  useRenewal(async () => {
    const found = trip.value && (await loadTrip(trip.value.ID, { quiet: true }))
    if (found) take(found)
  })
  void loadItemMaster()
  return { trip, stops, tenant, reorderRouteItem, startTrip, cancelReorder }
}
