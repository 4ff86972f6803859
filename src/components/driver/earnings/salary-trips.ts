/*
 * Describes the two kinds of paid trips, container and delivery, for one common list: where to
 * read them, whether to reverse them, and how to turn a trip into a card. Both cards choose their
 * stops and times through the same helpers, so folding works alike. Pay is not part of these
 * cards.
 */
import type { DITOLocation } from '@/records/distribution'
import type { ContainerSalaryTrip, DeliverySalaryTrip, SalaryTrip } from '@/records/earnings'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { when } from '@/services/values'
import { shownTime } from '@/trips/cards/times'
import type { CardStop, Fact, TripCard } from '@/trips/cards/trip-card'
import { cutOff, stopIcon, takeBy } from '@/trips/container/stop-words'
import { tripKinds } from '../container/list/container-card'

/** What differs between delivery and container trips in the list of paid trips. */
export interface SalaryTrips<Trip extends SalaryTrip> {
  kind: 'DI' | 'CO'
  url: string
  /** The server answers the oldest trip first, so the list is reversed. */
  reversed?: true
  /** The card of a trip, without its pay. */
  card(trip: Trip, folded: boolean): Pick<TripCard, 'badges' | 'code' | 'plate' | 'lines' | 'stops'> & { facts: Fact[] }
}

const { DOD } = apiService.url

/** The whole route or, on a folded card, its first and its last stop. */
const shownStops = <Stop>(stops: Stop[] | null | undefined, folded: boolean): Stop[] =>
  folded && stops && stops.length > 2 ? [stops[0], stops[stops.length - 1]] : (stops ?? [])

/**
 * The stop's own dates are tried first, and the ETD of the trip stands in when it has none.
 */
function timeOf(
  stop: Pick<DITOLocation, 'DateLeave' | 'DateCome' | 'DateComeEstimate'>,
  trip: SalaryTrip,
): CardStop['lines'] {
  const { date } = shownTime([stop, 'DateLeave', 'DateCome', 'DateComeEstimate'], [trip, 'ETD'])
  return when(date, { text: dates.toDMYAtHM(date) })
}

export const containerTrips: SalaryTrips<ContainerSalaryTrip> = {
  kind: 'CO',
  url: DOD.Mobile_Driver_COTOMasterSalary,
  reversed: true,
  // On a folded card the first stop leaves out its cut-off, unless it is the only one. With stops
  // A, B and C, A loses it, B is gone and C keeps it. The length is that of the shown stops, so a
  // route of one stop still tells its cut-off when folded.
  card: (trip, folded) => ({
    code: trip.Code,
    plate: '',
    badges: tripKinds(trip),
    lines: [],
    stops: shownStops(trip.ListLocation, folded).map((stop, i, { length }) => ({
      key: stop.ID,
      icon: stopIcon(stop),
      name: [stop.LocationName, stop.TypeOfTOLocationName].filter(Boolean).join(' - '),
      lines: [...timeOf(stop, trip), ...(folded && !i && length > 1 ? [] : cutOff(stop)), ...takeBy(stop)],
    })),
    facts: [
      ['ĐẦU KÉO', trip.VehicleRegNo ?? ''],
      ['ROMOOC', trip.RomoocRegNo ?? ''],
    ],
  }),
}

export const deliveryTrips: SalaryTrips<DeliverySalaryTrip> = {
  kind: 'DI',
  url: DOD.Mobile_Driver_DITOMasterSalary,
  // The plate has its own place on this card, whereas a container trip leaves that empty and names
  // its vehicle among the facts. A missing or empty service name gives no line at all.
  card: (trip, folded) => ({
    code: trip.Code,
    plate: trip.VehicleRegNo ?? '',
    badges: [],
    lines: trip.OrderServiceName ? [trip.OrderServiceName] : [],
    stops: shownStops(trip.ListLocation, folded).map(stop => ({
      key: stop.ID,
      kind: stop.IsStock ? 'stock' : 'delivery',
      name: stop.LocationName,
      lines: timeOf(stop, trip),
    })),
    facts: [],
  }),
}
