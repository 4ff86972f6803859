/*
 * Builds the buttons on the card of a completed trip from the tenant's settings and the flags of
 * the trip itself. Troubles and station fees show unless a flag of the trip turns them off, while
 * the others need a flag that turns them on. The order in the array is the order of the buttons.
 */
import { stillToCome } from '@/flows/still-to-come'
import type { DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { goState } from '@/services/navigation'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import type { CardButton, CardLine } from '@/trips/cards/trip-card'

/** What can be looked up or corrected of a trip that is over. */
export function completedButtons(trip: DITOMasterRow, settings: SysSetting, openTroubles: (trip: DITOMasterRow) => void): CardButton[] {
  // The rating page opens in both cases; a trip that may not be rated is passed as `ViewOnly`.
  const rating = { ID: trip.ID, Code: trip.Code, ViewOnly: !trip.AllowRating }
  return [
    ...when(settings.IsMobileTruckUseEPOD, { text: 'Chứng từ điện tử đã ký', run: stillToCome }),
    ...when(settings.IsMobileAllowDriverRatingTripComplete, {
      text: trip.AllowRating ? 'Đánh giá chuyến' : 'Xem đánh giá chuyến',
      run: () => goState('distribution_rating_trip', rating),
    }),
    ...when(!trip.IsMobileTruckDisableTrouble, {
      text: trip.StatusDITOMasterTroubleName || 'Chi phí phát sinh',
      lines: costs(trip.TotalTroubleCost, trip.TotalTroubleApprovedCost),
      run: () => openTroubles(trip),
    }),
    ...when(!trip.IsMobileTruckDisableStation, {
      text: 'Xem phí trạm',
      lines: costs(trip.TotalStationPrice, trip.TotalStationApprovedPrice),
      run: () => goState('distribution_station', { ID: trip.ID }),
    }),
    ...when(trip.IsMobileTruckAllowMasterFileCompletedTrip, {
      text: 'Hình ảnh chuyến',
      run: () => goState('rental_driver_vehicle_image_pod', { idPod: trip.ID, isNotAllowChange: trip.IsMobileConstraintPODImageLockedMaster }),
    }),
    ...when(settings.IsMobileTruckAllowEditInfoWhenTripCompleted, { text: 'Chỉnh sửa thông tin', run: stillToCome }),
    ...when(settings.IsMobileTruckShowDataCODWhenTripCompleted, { text: 'Thu COD', run: stillToCome }),
  ]
}

const costs = (total = 0, approved = 0): CardLine[] => [
  { text: `Đã duyệt: ${grouped(approved, 0)}` },
  { text: `Chưa duyệt: ${grouped(total - approved, 0)}`, warning: total > approved },
]
