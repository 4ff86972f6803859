/*
 * Builds the buttons for a trip row, each present only if a setting or a flag of the row lets it
 * in. Nothing is loaded here: the cost figures come with the row, and a press either goes to
 * another page with the trip's ID or hands over to openExtraCosts.
 */
import type { ContainerMasterRow } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { goState } from '@/services/navigation'
import { when } from '@/services/values'
import type { CardButton } from '@/trips/cards/trip-card'
import { openExtraCosts } from '@/trips/costs/open-extra-costs'
import { costLines } from '../../trip/cards/cost-lines'

/** The buttons on the card of a completed trip. */
export function completedButtons(trip: ContainerMasterRow, settings: SysSetting): CardButton[] {
  const { ID, Code } = trip
  return [
    ...when(settings.IsMobileAllowDriverRatingTripComplete, {
      text: trip.AllowRating ? 'Đánh giá chuyến' : 'Xem đánh giá chuyến',
      // ViewOnly comes from the same flag as the text, so the button and its page agree: without
      // AllowRating both are for looking only.
      run: () => goState('container_rating_trip', { ID, Code, ViewOnly: !trip.AllowRating }),
    }),
    ...when(!trip.IsMobileContainerDisableTrouble, {
      text: trip.StatusCOTOMasterTroubleName || 'Chi phí phát sinh',
      lines: costLines(trip.TotalTroubleCost, trip.TotalTroubleApprovedCost),
      run: () => openExtraCosts('CO', ID),
    }),
    ...when(!trip.IsMobileContainerDisableStation, {
      text: 'Xem phí trạm',
      lines: costLines(trip.TotalStationPrice, trip.TotalStationApprovedPrice),
      run: () => goState('container_station', { ID }),
    }),
    ...when(trip.IsMobileContAllowMasterFileCompletedTrip, {
      text: 'Hình ảnh chuyến',
      run: () =>
        goState('container_master_image', { ID, isNotAllowChange: trip.IsMobileConstraintPODImageLockedMaster }),
    }),
  ]
}
