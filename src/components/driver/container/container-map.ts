/*
 * Turns a container trip into what its map needs: a marker for each stop, the vehicle with its
 * track, and the rows of the list. Markers and rows keep the order of `ListLocation` and take
 * their time from one helper, while their icons come from two places, the table here and
 * `stopIcon`.
 */
import type { MarkerIcon } from '@/controls/map/pin'
import { stopKind, type COTOLocation, type COTOMaster } from '@/records/container'
import { dates } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'
import type { CardStop } from '@/trips/cards/trip-card'
import { stopInfo, type MapStop, type MapVehicle } from '@/trips/cards/trip-map'
import { hidesDate, returnBy, stopDate, stopIcon } from '@/trips/container/stop-words'

const icons: Record<number, MarkerIcon> = {
  [stopKind.pickUp]: 'LocationLeave',
  [stopKind.delivery]: 'LocationCome',
  [stopKind.trailer]: 'LocationStand',
  [stopKind.stand]: 'LocationStand',
  [stopKind.takeEmpty]: 'LocationTakeNull',
  [stopKind.returnEmpty]: 'LocationGiveNull',
  [stopKind.other]: 'LocationIcon2',
}

const timeOf = (stop: COTOLocation, trip: COTOMaster, tenant: TenantSettings) =>
  dates.toDMYAtHM(stopDate(stop, trip, tenant))

/**
 * A stop whose `isCheck` is not in the table above gets the pick-up icon, so no marker is left
 * without one.
 */
export const mapStops = (trip: COTOMaster, tenant: TenantSettings): MapStop[] =>
  trip.ListLocation.map(stop => ({
    Lat: stop.Lat,
    Lng: stop.Lng,
    icon: icons[stop.isCheck] ?? 'LocationLeave',
    color: 'blue',
    info: stopInfo(stop, timeOf(stop, trip, tenant), stop.TypeOfTOLocationName ?? ''),
  }))

/** The tractor, with its track since the first stop. Undefined until it has reached that. */
export function mapVehicle({
  ListLocation: stops,
  VehicleRegNo: plate = '',
  VehicleGPSCodeMobile: vehiclecode,
}: COTOMaster): MapVehicle | undefined {
  // The first stop in list order that has an arrival, which need not be the earliest date. Finding
  // one also proves that the list isn't empty, as `at(-1)!` below requires. Until the last stop
  // has a `DateLeave`, the track runs up to now.
  const dtfrom = stops.find(({ DateCome }) => DateCome)?.DateCome
  if (!dtfrom || !vehiclecode) return undefined
  return {
    plate,
    icon: 'NewTractor',
    color: 'orange',
    track: { vehiclecode, dtfrom, dtto: stops.at(-1)!.DateLeave || new Date(), isMobile: true },
  }
}

/** The stops in the list below the map. */
export const routeStops = (trip: COTOMaster, tenant: TenantSettings): CardStop[] =>
  trip.ListLocation.map(stop => {
    // Goes unused where `hidesDate` holds: the row then shows what `returnBy` makes of
    // `CutOffTime`.
    const time = timeOf(stop, trip, tenant)
    return {
      key: stop.ID,
      icon: stopIcon(stop),
      name: stop.LocationName,
      address: stop.LocationAddress,
      lines: [
        ...when(![stop.Lat, stop.Lng].every(Number.isFinite), { text: 'Chưa có tọa độ', warning: true }),
        ...(hidesDate(stop, tenant) ? returnBy(stop, stop.CutOffTime) : when(time, { text: time })),
      ],
    }
  })
