/*
 * Carries out what a driver can do with a trip on its card: accept, reject or resume it, and open
 * its stops or troubles. Questions are asked first, then the action is sent, and the screen
 * changes or the list reloads only if it succeeded. The list is passed in for one fact, whether a
 * trip is running, which decides if accepting may also start the trip.
 */
import { reactive } from 'vue'
import { askText } from '@/flows/ask'
import type { DITOLocation, DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialog.service'
import { goState } from '@/services/navigation'
import { settingService } from '@/services/setting.service'
import { act, hasPosition } from '@/trips/actions'
import { startTrip } from '@/trips/start-trip'
import DriverInfoPopup from './driver-info.popup.vue'

/** What the driver does with a trip from its card. */
export function useTripListActions(list: { HasRunning: boolean }, loadData: () => Promise<void>) {
  // Any question that is not agreed to ends the whole thing without a request. The position is
  // checked again after the confirmation, because dialogs can stay open for long and it may be
  // gone by then.
  async function accept(trip: DITOMasterRow) {
    if (!hasPosition(trip)) return
    const asksDriver = trip.IsMobileTruckAllowChangeDriverTel || trip.IsMobileTruckAllowChangeDriverName
    // A trip that lets neither name nor phone be changed is accepted with the ones that it already
    // has.
    const driver = asksDriver ? await askDriver(trip) : trip
    if (!driver) return
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn nhận lệnh này?' })) || !hasPosition(trip)) return
    const { DriverTel1, DriverName1 } = driver
    const starts = trip.IsMobileTruckAutoStartOnAccept
    // Starting replaces the plain acceptance, so nothing below runs. With another trip running,
    // this one is accepted only, and the note says why.
    if (starts && !list.HasRunning) return startTrip({ ...trip, DriverTel1, DriverName1 }, 'accept')
    const ActionNote = starts ? 'Nhận lệnh khi không thể bắt đầu chuyến nhanh vì có chuyến đang chạy' : 'Nhận lệnh (view danh sách lệnh mới)'
    if (await act(trip, 'accept', { ActionNote, InputString: DriverTel1, InputString1: DriverName1 })) goState('distribution_accept')
  }

  /** Name and phone of whoever drives today. What the trip does not ask for is sent empty. */
  async function askDriver(trip: DITOMasterRow): Promise<{ DriverTel1: string; DriverName1: string } | undefined> {
    // The popup writes into this object, and the same object is the result once it is confirmed.
    const popupdata = reactive({
      DriverTel1: '',
      DriverName1: '',
      IsMobileTruckAllowChangeDriverTel: trip.IsMobileTruckAllowChangeDriverTel,
      IsMobileTruckAllowChangeDriverName: trip.IsMobileTruckAllowChangeDriverName,
    })
    const confirmed = await dialogService.popup({
      title: 'XÁC NHẬN THÔNG TIN TÀI XẾ',
      body: DriverInfoPopup,
      popupdata,
      buttons: [{ text: 'Hủy' }, { text: 'Xác nhận', main: true, onTap: () => hasPosition(trip) && saysWhoDrives(popupdata) }],
    }).closed
    // Undefined stands for a popup that was not confirmed; accept then stops.
    return confirmed ? popupdata : undefined
  }

  async function reject(trip: DITOMasterRow) {
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn từ chối lệnh này?' }))) return
    const rejected = await askText({
      title: 'Lí do không nhận lệnh',
      agree: 'Lưu',
      close: 'Hủy Bỏ',
      placeholder: 'Nhập lý do',
      // An empty reason is passed on as undefined, not as an empty text.
      save: reason => act(trip, 'reject', { ReasonNote: reason || undefined }),
    })
    // Undefined means that nothing was rejected, so the list can stay as it is.
    if (rejected !== undefined) await loadData()
  }

  async function resume(trip: DITOMasterRow) {
    // The trip resumes at its first stop. If the action fails, popups and screen stay as they are.
    if (!(await act(trip, 'unPauseTrip', {}, { stop: trip.ListLocation[0], refusal: 'close' }))) return
    dialogService.closeAllPopup()
    goState('distribution_status')
  }

  /** The stops of some completed trips open from the card. */
  const opensStops = (trip: DITOMasterRow) => !!trip.IsMobileTruckAllowLocationPODFileCompletedTrip || !!settingService.data.Is7pk

  function openStop(trip: DITOMasterRow, stop: DITOLocation) {
    // The trip's own flag goes before the 7pk setting: where both hold, the photo screen opens.
    if (trip.IsMobileTruckAllowLocationPODFileCompletedTrip) {
      goState('distribution_pod_image', {
        masterID: trip.ID, locationID: stop.LocationID, opsLocationID: stop.ID, isNotAllowChange: trip.IsMobileConstraintPODImageLockedMaster,
        isHasPODInfo: stop.HasPODInfo, PODInfo: stop.PODInfo, isStock: stop.IsStock,
      })
    } else goState('distribution_ran_detail', { ID: stop.ID, masterId: trip.ID })
  }

  const openTroubles = (trip: DITOMasterRow) => goState(settingService.data.IsViewTroubleNew ? 'distribution_trouble' : 'distribution_trouble_old', { ID: trip.ID })

  return { accept, reject, resume, opensStops, openStop, openTroubles }
}

interface DriverInfo {
  DriverTel1: string
  DriverName1: string
  IsMobileTruckAllowChangeDriverTel?: boolean
  IsMobileTruckAllowChangeDriverName?: boolean
}

/**
 * Checks only what the trip asks for, and missing entries before the form of the number. A phone
 * needs ten characters beginning with 0: '0912345678' passes, '091234567' gets the second message.
 * A name of mere spaces counts as missing.
 */
export function saysWhoDrives({ DriverTel1, DriverName1, IsMobileTruckAllowChangeDriverTel: asksTel, IsMobileTruckAllowChangeDriverName: asksName }: DriverInfo): boolean {
  const message =
    (asksName && !DriverName1.trim()) || (asksTel && !DriverTel1)
      ? 'Vui lòng điền đầy đủ thông tin tài xế.'
      : asksTel && !/^0.{9}$/.test(DriverTel1)
        ? 'Số điện thoại bạn nhập không chính xác. Vui lòng nhập lại.'
        : undefined
  // The alert is not waited for, so the button gets its answer at once.
  if (message) void dialogService.alert({ title: 'Thông báo', message })
  return !message
}
