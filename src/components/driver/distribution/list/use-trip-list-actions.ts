/*
 * Carries out what the driver taps on a trip's card. Accepting, rejecting and resuming each pass
 * their checks and questions first, then post through act, and change the screen or reload the
 * list only if that went well. Accepting may detour through a popup for the driver's name and
 * phone, which comes back to the same take step. The rows and the running state come from
 * useTripList, so both work on one list.
 */
import { reactive } from 'vue'
import { askText } from '@/flows/ask'
import type { DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { act, hasPosition } from '@/trips/actions'
import { takenFrom } from '@/trips/made'
import { startTrip } from '../../trip/start-trip'
import DriverInfoPopup from './driver-info.popup.vue'
import type { useTripList } from './use-trip-list'

/** The actions behind the buttons of a trip's card. */
export function useTripListActions({ list, loadData, ifListed }: ReturnType<typeof useTripList>) {
  const asksDriver = (trip: DITOMasterRow) =>
    !!(trip.IsMobileTruckAllowChangeDriverTel || trip.IsMobileTruckAllowChangeDriverName)

  async function accept(trip: DITOMasterRow) {
    if (!hasPosition(trip)) return
    if (asksDriver(trip)) askDriver(trip)
    else await take(trip, trip)
  }

  async function take(
    trip: DITOMasterRow,
    { DriverTel1, DriverName1 }: Pick<DITOMasterRow, 'DriverTel1' | 'DriverName1'>,
  ) {
    // The position is checked again after the question, as it may have been lost while the dialog
    // was open.
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn nhận lệnh này?' })) || !hasPosition(trip))
      return
    const starts = trip.IsMobileTruckAutoStartOnAccept
    // Accepting and starting in one go is possible only while no other trip runs. The entries
    // replace the trip's own driver fields.
    if (starts && !list.HasRunning) return startTrip({ ...trip, DriverTel1, DriverName1 }, 'accept')
    // The note tells the dispatcher's side why a trip meant to start at once was merely accepted.
    const ActionNote = starts
      ? 'Nhận lệnh khi không thể bắt đầu chuyến nhanh vì có chuyến đang chạy'
      : 'Nhận lệnh (view danh sách lệnh mới)'
    const driver = { InputString: DriverTel1, InputString1: DriverName1 }
    // With entries of the driver, a repeated try is recognised by what was sent and by looking the
    // trip up among the new ones, so a lost answer doesn't lead to a second post.
    const once = asksDriver(trip) ? { sent: driver, find: takenFrom('Distribution_MasterList', trip, ['new']) } : {}
    // A paused trip yields false instead of fields, since it is to be resumed, not accepted.
    const fields = ifListed(trip, ({ IsPaused }) => !IsPaused && { ActionNote, ...driver })
    if (await act(trip, 'accept', fields, { once })) goState('distribution_accept')
  }

  /** Asks for name and phone of today's driver. Fields that the trip does not ask for are sent empty. */
  function askDriver(trip: DITOMasterRow) {
    const { IsMobileTruckAllowChangeDriverTel, IsMobileTruckAllowChangeDriverName } = trip
    const popupdata: DriverInfo = reactive({
      DriverTel1: '',
      DriverName1: '',
      IsMobileTruckAllowChangeDriverTel,
      IsMobileTruckAllowChangeDriverName,
    })
    async function confirm() {
      // take puts its own question, so cancelling there leads back to the popup with its entries.
      if (hasPosition(trip) && checkDriver(popupdata)) await take(trip, popupdata)
      // The popup keeps the entries until the accepted trip opens its screen, which closes it.
      return false
    }
    dialogService.popup({
      title: 'XÁC NHẬN THÔNG TIN TÀI XẾ',
      body: DriverInfoPopup,
      popupdata,
      buttons: [{ text: 'Hủy' }, { text: 'Xác nhận', main: true, onTap: confirm }],
    })
  }

  async function reject(trip: DITOMasterRow) {
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn từ chối lệnh này?', takesAway: true })))
      return
    const rejected = await askText({
      title: 'Lí do không nhận lệnh',
      agree: 'Lưu',
      close: 'Hủy Bỏ',
      placeholder: 'Nhập lý do',
      takesAway: true,
      // An empty reason becomes undefined, so no empty note is sent.
      save: reason =>
        act(
          trip,
          'reject',
          ifListed(trip, () => ({ ReasonNote: reason || undefined })),
          { once: { sent: reason, find: takenFrom('Distribution_MasterList', trip, ['new', 'accepted']) } },
        ),
    })
    // Undefined means that the driver gave up, and the list is left as it is.
    if (rejected !== undefined) await loadData()
  }

  async function resume(trip: DITOMasterRow) {
    // The reverse of accepting: only a paused trip gives fields, here an empty record.
    const fields = ifListed(trip, ({ IsPaused }) => !!IsPaused && {})
    const how = { stop: trip.ListLocation[0], refusal: 'close', once: {} } as const
    if (!(await act(trip, 'unPauseTrip', fields, how))) return
    dialogService.closeAllPopup()
    goState('distribution_status')
  }

  /** Whether the stops of a completed trip can be opened from its card. */
  const opensStops = (trip: DITOMasterRow) =>
    !!trip.IsMobileTruckAllowLocationPODFileCompletedTrip || !!settingService.data.Is7pk

  function openStop(trip: DITOMasterRow, id: number) {
    // Without the photo permission the stop opens in its detail screen; with it, the photo screen
    // gets all it needs as parameters.
    if (!trip.IsMobileTruckAllowLocationPODFileCompletedTrip)
      return goState('distribution_ran_detail', { ID: id, masterId: trip.ID })
    // The id must belong to a stop of this very trip, or reading its fields throws.
    const { LocationID, HasPODInfo, PODInfo, IsStock } = trip.ListLocation.find(({ ID }) => ID === id)!
    goState('distribution_pod_image', {
      masterID: trip.ID,
      locationID: LocationID,
      opsLocationID: id,
      isNotAllowChange: trip.IsMobileConstraintPODImageLockedMaster,
      isHasPODInfo: HasPODInfo,
      PODInfo,
      isStock: IsStock,
    })
  }

  return { accept, reject, resume, opensStops, openStop }
}

/** The entries about the driver, and which of them the trip asks for. */
export interface DriverInfo {
  DriverTel1: string
  DriverName1: string
  IsMobileTruckAllowChangeDriverTel?: boolean
  IsMobileTruckAllowChangeDriverName?: boolean
}

/**
 * Shows the reason if the entries won't do, so callers only need the boolean.
 */
export function checkDriver(driver: DriverInfo): boolean {
  const fault = refusalOf(driver)
  return fault ? dialogService.deny(fault) : true
}

function refusalOf({
  DriverTel1,
  DriverName1,
  IsMobileTruckAllowChangeDriverTel: asksTel,
  IsMobileTruckAllowChangeDriverName: asksName,
}: DriverInfo) {
  // Completeness comes before form, so an empty phone is reported as missing and not as wrong.
  if ((asksName && !DriverName1.trim()) || (asksTel && !DriverTel1)) return 'Vui lòng điền đầy đủ thông tin tài xế.'
  if (asksTel && !/^0.{9}$/.test(DriverTel1)) return 'Số điện thoại bạn nhập không chính xác. Vui lòng nhập lại.'
}
