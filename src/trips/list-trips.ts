import { listKind } from '@/records/distribution'
import type { ServerDate } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { unrefused, whileLoading } from '@/services/api/read'
import { dates } from '@/services/dates'
import { tripWindow } from './trip-window'

/** The lists of delivery and of container trips. */
export type TripsOf = 'Distribution_MasterList' | 'Container_MasterList'
export interface ListedTrip {
  ID: number
  ETD?: ServerDate
  VehicleID?: number
  TypeOfTripID?: number
}

/**
 * The driver's trips of one kind, around today. If `day` lies outside the usual period, the period is extended to it.
 */
export async function listTrips(list: TripsOf, kind: keyof typeof listKind, day?: Date): Promise<ListedTrip[]> {
  const { dtfrom, dtto } = tripWindow()
  const data = {
    dtfrom: day && day < dtfrom ? dates.getDate(day) : dtfrom,
    dtto: day && day > dtto ? dates.addDay(dates.getDate(day), 1) : dtto,
    TypeID: listKind[kind],
  }
  const answer = apiService.call<ListedTrip[] | undefined>({ url: apiService.url.DOD[list], data })
  return unrefused(await whileLoading(answer)) ?? []
}
