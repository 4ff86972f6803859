/*
 * Puts together the menu of a trip from its flags: an entry appears only if the trip allows it or
 * has something to show. `tripMenu` extends the common entries of `tripTools` with travel papers,
 * pausing and sorting. The entries hold functions that run at the tap, so building the menu itself
 * opens and sends nothing. Pausing is the one action sent from here; the others open a screen, a
 * report or a flow kept elsewhere.
 */
import { stopKind, stopStatus, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { openReport } from '@/services/files/report'
import { settingService } from '@/services/session/setting.service'
import { loading } from '@/services/dialogs/toast'
import { when } from '@/services/values'
import { act } from '@/trips/actions'
import { ifOffered } from '@/trips/if-offered'
import { deliveryDocuments } from '../stop/papers/delivery-documents'
import { letGoOfTrip, runningNow } from '../../trip/running-trip'
import { papersEntry, type MenuAction } from '../../travel-papers'
import { onDropHub, type Hub } from './hubs'
import { onNoteMaster, onViewSubDriver, subDrivers } from './trip-notes'

/** The first entries of the menu, which all boards have in common. */
export function tripTools(running: () => DITOMaster, hubs?: Hub[], hasPlainNote?: boolean): MenuAction[] {
  // This trip decides which entries exist. The notes and the co-drivers get `running` itself, so
  // they can read the trip as it is at the tap, while the other entries keep the one read here.
  const trip = running()
  return [
    { text: 'Ghi chú chuyến', run: () => onNoteMaster(running, hasPlainNote) },
    ...when(trip.ListMasterRefer?.length, {
      text: 'Chuyển hàng',
      run: () => goState('distribution_coload', { ID: trip.ID }),
    }),
    ...when(trip.IsMobileTruckAllowDropHub, {
      text: settingService.data.IsJexlar ? 'Hạ hàng' : 'Rã hàng',
      // Yards that are already loaded are passed on, which saves `onDropHub` the request.
      run: () => onDropHub(trip, hubs),
    }),
    ...when(Object.values(subDrivers(trip)).some(Boolean), { text: 'Phụ lái', run: () => onViewSubDriver(running) }),
    ...when(trip.IsHasOrderDocument, {
      text: 'Chứng từ đính kèm',
      run: () => goState('distribution_master_order_file_list', { masterID: trip.ID }),
    }),
  ]
}

/** The tools of the running trip, in the menu's order. */
export function tripMenu(running: () => DITOMaster, hubs?: Hub[]): MenuAction[] {
  const trip = running()
  return [
    ...tripTools(running, hubs),
    ...papersEntry(travelPapers(trip)),
    ...when(trip.IsMobileTruckAllowDriverPauseTrip, { text: 'Tạm dừng chuyến', run: () => onPauseTrip(trip) }),
    ...when(canDriverSortLocation(trip), {
      text: 'Sắp xếp thứ tự điểm giao',
      run: () =>
        goState('distribution_reorder_location', {
          masterID: trip.ID,
          isFromAcceptView: true,
          isFromRunningView: true,
        }),
    }),
  ]
}

/** The papers that the driver has to show on the road. */
function travelPapers(trip: DITOMaster): MenuAction[] {
  // The type tells the common file screen which papers to list, and `travelID` whose they are. The
  // title doubles as the menu text.
  const files = (viewTitle: string, typeID: string, travelID?: number) => ({
    text: viewTitle,
    run: () => goState('distribution_master_order_file_list', { viewTitle, typeID, travelID }),
  })
  // The arguments of `when` are worked out even if the condition fails. A trip without goods
  // therefore needs the `?.` after `ListGroupProduct[0]`, or building the menu would throw.
  return [
    ...when(trip.IsMobileShowDrivingLicence, files('Giấy tờ tài xế', 'Driver', trip.CUSDriverID)),
    ...when(trip.IsMobileShowAssetLicence, files('Giấy tờ phương tiện', 'CATVehicleRegister', trip.CUSVehicleID)),
    ...when(
      trip.IsMobileShowCustomerContract,
      files('Hợp đồng khách hàng', 'CATContract', trip.ListGroupProduct[0]?.ContractID),
    ),
    ...when(trip.HasDeliveryPODConfig, { text: 'Chứng từ giao nhà phân phối', run: () => deliveryDocuments(trip.ID) }),
    ...when(trip.TypeOfPrintTOMaster, {
      text: 'Giấy vận tải',
      // The `!` rests on the condition above: without a print type this entry doesn't exist.
      run: () => openReport(trip.TypeOfPrintTOMaster!, trip.ID),
    }),
  ]
}

/**
 * Whether the driver may change the order of the deliveries. Some trips allow it only until all pick-ups are loaded.
 */
function canDriverSortLocation(trip: DITOMaster): boolean {
  if (!trip.IsMobileTruckAllowDriverSortLocation_RunningTrip) return false
  if (!trip.IsMobileTruckAllowDriverSortLocation_RunningTrip_WhenNotLeavingAllStock) return true
  // The comparison relies on the status numbers rising as a stop proceeds. With two pick-ups, one
  // still loading and one past it, sorting is allowed; once both are past loading it is not. A
  // trip without pick-ups gives `false` too.
  return trip.ListLocation.some(
    stop => stop.LocationType === stopKind.pickUp && stop.DITOLocationStatusID <= stopStatus.loading,
  )
}

function onPauseTrip(trip: DITOMaster) {
  dialogService.popup({
    title: 'Bạn có muốn tạm dừng chuyến không?',
    body: 'Chuyến sẽ giữ nguyên thông tin và chuyển về Lệnh mới. Bạn có thể tiếp tục chuyến vào thời điểm khác',
    buttons: [{ text: 'Đóng' }, { text: 'Xác nhận', main: true, onTap: pause }],
  })
  async function pause() {
    // The pause concerns the whole trip, but `act` is given a stop, for which the first one
    // serves. `letGoOfTrip` is tied to acceptance, so a refused pause leaves the running trip in
    // place.
    const how = { stop: trip.ListLocation[0], refusal: 'close', accepted: letGoOfTrip, once: {} } as const
    // Looks the trip up again, since it may have ended while the question was open. The empty
    // object says that no further fields are needed.
    const fields = ifOffered(async () => (await runningNow(trip)) && {})
    if (!(await act(trip, 'pauseTrip', fields, how))) return false
    // Runs only after the pause was accepted: the popups close first, then the app moves to the
    // new trips, where the paused one can be taken up again.
    dialogService.closeAllPopup()
    goState('distribution_new')
    loading.show({ template: 'Chuyến đã được tạm dừng' })
  }
}
