/*
 * Turns a loaded trip into what the map draws: markers for its stops and a vehicle with the track
 * it has driven. Container and delivery trips have their own functions, because their stops differ
 * in fields and colours, but both vehicles pass through `vehicleOf`. That one takes the real
 * departure and arrival if they are filled, and otherwise `since` and `now`. Nothing is loaded or
 * kept here.
 */
import type { MarkerColor } from '@/controls/map/pin'
import { stopStatus } from '@/records/distribution'
import type { ManagerCOTOMaster, ManagerDITOLocation, ManagerDITOMaster } from '@/records/managed-trips'
import type { ServerDate } from '@/records/reply'
import { dates } from '@/services/dates'
import { when } from '@/services/values'
import { shownTime, stopDate } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import {
  containerStopColour,
  listedStop,
  stopInfo,
  vehicleLook,
  type MapStop,
  type MapVehicle,
} from '@/trips/cards/trip-map'
import { isOpen } from '@/trips/stop/stop-status'

/** The vehicle at the end of its track. Before the trip has started, the track begins at the time `since`. */
const vehicleOf = (
  { VehicleRegNo: plate = '', VehicleGPSCode, ATD, ATA }: ManagerCOTOMaster | ManagerDITOMaster,
  { now, since, ...look }: { now: Date; since: Date } & Pick<MapVehicle, 'icon' | 'color'>,
): MapVehicle => ({
  plate,
  ...look,
  track: { vehiclecode: VehicleGPSCode, dtfrom: ATD || since, dtto: ATA || now, isMobile: true },
})

/**
 * The arrival is named before the departure, so a stop with both shows when the vehicle came. The
 * estimate comes last.
 */
export const containerStops = ({ ListLocation }: ManagerCOTOMaster): MapStop[] =>
  ListLocation.map(stop => ({
    Lat: stop.Lat,
    Lng: stop.Lng,
    icon: 'NewGet',
    color: containerStopColour(stop),
    info: stopInfo(
      stop,
      dates.toDMYAtHM(shownTime([stop, 'DateCome', 'DateLeave', 'DateComeEstimate']).date),
      stop.TypeOfLocationName ?? '',
    ),
  }))

/**
 * The track of a trip not yet started begins at midnight of the day it was five minutes ago: at
 * 00:03 that is the day before, at 00:10 the same day.
 */
export const containerVehicle = (trip: ManagerCOTOMaster, now = new Date()) =>
  vehicleOf(trip, { now, since: dates.getDate(dates.addMinute(now, -5)), icon: 'NewTruck', color: 'orange' })

/**
 * A stop that was left gets its colour first, whatever kind it is. Loading and delivery are told
 * apart only while the stop is open.
 */
function colourOf(stop: ManagerDITOLocation): MarkerColor {
  if (stop.DITOLocationStatusID === stopStatus.left) return 'deepblue'
  if (!isOpen(stop)) return 'orange'
  return stop.IsStock ? 'brown' : 'yellow'
}

/**
 * The trip is needed as well, since a stop without times of its own shows the planned departure of
 * the trip.
 */
const timeOf = (stop: ManagerDITOLocation, trip: ManagerDITOMaster) =>
  dates.toDMYAtHM(stopDate(stop, trip) as ServerDate)

export const deliveryStops = (trip: ManagerDITOMaster): MapStop[] =>
  trip.ListLocation.map(stop => ({
    Lat: stop.Lat,
    Lng: stop.Lng,
    icon: stop.IsStock ? 'NewGet' : 'NewDelivery',
    color: colourOf(stop),
    info: stopInfo(stop, timeOf(stop, trip)),
  }))

/**
 * `vehicleLook` supplies the icon and the colour, which `vehicleOf` passes on unchanged.
 */
export const deliveryVehicle = (trip: ManagerDITOMaster, now: Date) =>
  vehicleOf(trip, { now, since: dates.addMinute(now, -1), ...vehicleLook(trip) })

/** The stops in the list below the map. Their key is their place in the trip. */
export const listedStops = (trip: ManagerDITOMaster): CardStop[] =>
  trip.ListLocation.map((stop, key) => ({
    ...listedStop(stop, when(timeOf(stop, trip), { text: timeOf(stop, trip) })),
    key,
  }))
