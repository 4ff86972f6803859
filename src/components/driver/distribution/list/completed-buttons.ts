/*
 * Builds the row of buttons for a completed trip's card from the settings and from flags on the
 * trip itself. Each entry pairs a text with an action, and the array's order is the order of the
 * buttons. The larger flows are imported only when they are needed.
 */
import type { DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { goState } from '@/services/navigation'
import { when } from '@/services/values'
import type { CardButton } from '@/trips/cards/trip-card'
import { openExtraCosts } from '@/trips/costs/open-extra-costs'
import { later } from '@/trips/stop/lazy-task'
import { costLines } from '../../trip/cards/cost-lines'

/**
 * The second argument names the export to call, so it has to change along with the function's name
 * in that module.
 */
const onUpdateOrderInfo = later(() => import('../completed/edit-quantities'), 'onUpdateOrderInfo')
const onShowCODInfo = later(() => import('../completed/cod-info'), 'onShowCODInfo')
const showPopupConfirmedEPOD = later(() => import('../completed/signed-epods'), 'showPopupConfirmedEPOD')

/** The buttons on the card of a completed trip. */
export function completedButtons(trip: DITOMasterRow, settings: SysSetting, reload: () => Promise<void>): CardButton[] {
  // A trip that may not be rated, or has no flag for it, opens its rating for viewing only. The
  // button's text follows the same flag.
  const rating = { ID: trip.ID, Code: trip.Code, ViewOnly: !trip.AllowRating }
  return [
    ...when(settings.IsMobileTruckUseEPOD, {
      text: 'Chứng từ điện tử đã ký',
      run: () => showPopupConfirmedEPOD(trip, settings),
    }),
    ...when(settings.IsMobileAllowDriverRatingTripComplete, {
      text: trip.AllowRating ? 'Đánh giá chuyến' : 'Xem đánh giá chuyến',
      run: () => goState('distribution_rating_trip', rating),
    }),
    ...when(!trip.IsMobileTruckDisableTrouble, {
      text: trip.StatusDITOMasterTroubleName || 'Chi phí phát sinh',
      lines: costLines(trip.TotalTroubleCost, trip.TotalTroubleApprovedCost),
      // Trouble and station costs are shown unless the trip disables them, so a missing flag
      // leaves both buttons in place.
      run: () => openExtraCosts('DI', trip.ID),
    }),
    ...when(!trip.IsMobileTruckDisableStation, {
      text: 'Xem phí trạm',
      lines: costLines(trip.TotalStationPrice, trip.TotalStationApprovedPrice),
      run: () => goState('distribution_station', { ID: trip.ID }),
    }),
    ...when(trip.IsMobileTruckAllowMasterFileCompletedTrip, {
      text: 'Hình ảnh chuyến',
      run: () =>
        goState('rental_driver_vehicle_image_pod', {
          idPod: trip.ID,
          isNotAllowChange: trip.IsMobileConstraintPODImageLockedMaster,
        }),
    }),
    ...when(settings.IsMobileTruckAllowEditInfoWhenTripCompleted, {
      text: 'Chỉnh sửa thông tin',
      // Takes `reload` because a correction changes figures that the card shows. No other button
      // here gets it.
      run: () => onUpdateOrderInfo(trip, settings, reload),
    }),
    ...when(settings.IsMobileTruckShowDataCODWhenTripCompleted, { text: 'Thu COD', run: () => onShowCODInfo(trip) }),
  ]
}
