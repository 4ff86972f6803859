import { listStopKind, type TripListStop, type TripListRow } from '@/records/trip-list'
import type { TenantSettings } from '@/services/session/setting.service'

/** The date that shows for a trip in a list: the arrival, else the planned start. Some tenants want another one. */
export function rowDate(
  { ETD, ETA, ATA }: Pick<TripListRow, 'ETD' | 'ETA' | 'ATA'>,
  { IsTolveg, IsShowMasterETDMasterETA }: Pick<TenantSettings, 'IsTolveg' | 'IsShowMasterETDMasterETA'> = {},
) {
  if (IsTolveg) return ETA
  return IsShowMasterETDMasterETA ? ETD : ATA || ETD
}

/** The first pick-up and the first delivery of a trip. If it has no more than two stops, all of them. */
export function shortStops<Stop extends Pick<TripListStop, 'TypeOfLocationID'>>(stops?: Stop[] | null): Stop[] {
  if (!stops || stops.length < 3) return stops ?? []
  const first = (kind: number) => stops.find(({ TypeOfLocationID }) => Number(TypeOfLocationID) === kind)
  return [first(listStopKind.pickUp), first(listStopKind.delivery)].filter(stop => stop !== undefined)
}
