/*
 * Leads to the extra costs of this stop, or of the whole trip if the profile says `ofTrip` and
 * `IsViewTroubleNew` is off.
 */
import { settingService } from '@/services/session/setting.service'
import { openExtraCosts } from '@/trips/costs/open-extra-costs'
import type { AtStop } from '../../trip/stop/stop-session'

/** Opens the extra costs from a delivery stop. */
export function openStopCosts({ trip, stop, profile }: AtStop) {
  const isOfTrip = profile.ways?.costs === 'ofTrip' && !settingService.data.IsViewTroubleNew
  openExtraCosts('DI', trip.ID, isOfTrip ? undefined : stop.ID)
}
