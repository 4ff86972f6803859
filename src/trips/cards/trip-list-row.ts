import { listStopKind, type TripListStop, type TripListRow } from '@/records/trip-list'
import type { TenantSettings } from '@/services/session/setting.service'

/** The date that stands for a trip in a list: when it arrived, else when it is to begin, where the tenant has no other wish. */
export function rowDate(
  { ETD, ETA, ATA }: Pick<TripListRow, 'ETD' | 'ETA' | 'ATA'>,
  { IsTolveg, IsShowMasterETDMasterETA }: Pick<TenantSettings, 'IsTolveg' | 'IsShowMasterETDMasterETA'> = {},
) {
  if (IsTolveg) return ETA
  return IsShowMasterETDMasterETA ? ETD : ATA || ETD
}

/** Where a trip first loads and first delivers; one of two stops shows both. */
export function shortStops<Stop extends Pick<TripListStop, 'TypeOfLocationID'>>(stops?: Stop[] | null): Stop[] {
  if (!stops || stops.length < 3) return stops ?? []
  const first = (kind: number) => stops.find(({ TypeOfLocationID }) => TypeOfLocationID === kind)
  return [first(listStopKind.pickUp), first(listStopKind.delivery)].filter(stop => stop !== undefined)
}
