/*
 * Turns the stops of a container trip into cards for the trip page and into markers for its map.
 * Both ways start from the same `ListLocation` and share `kindOf` for the words on the kind of
 * stop. A card picks one time from the stop or the trip, and the field which gave that time
 * decides the words around it.
 */
import { inLanguage, text, type TextKey } from '@/app/texts'
import type { MarkerIcon } from '@/controls/map/pin'
import { stopKind, stopStatus } from '@/records/container'
import type { CustomerCOTOLocation, CustomerCOTOMaster } from '@/records/customer-trips'
import { dates } from '@/services/dates'
import { when } from '@/services/values'
import { shownTime, stopSteps } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import { containerStopColour, stopInfo, type MapStop } from '@/trips/cards/trip-map'
import { stopIcon } from '@/trips/container/stop-words'
import type { TripView } from '../trip-kinds'
import { mapTime, expected } from './stop-times'

const kinds: TextKey[] = [
  'StatusContStartingDepot',
  'StatusPickupCY',
  'StatusContDeliverwarehouse',
  'StatusReturnCY',
  'StatusContLoadingwarehouse',
  'StatusContPickupCY',
  'StatusDeliverCY',
  'StatusContFinishDepot',
]
const kindOf = ({ TypeOfLocationName }: CustomerCOTOLocation) => inLanguage(TypeOfLocationName, kinds)

export const containerStops = ({ trip }: TripView<CustomerCOTOMaster>): CardStop[] =>
  trip.ListLocation.map(stop => {
    // The server may send the number as a text such as '3', which would fail the strict
    // comparisons below. `stopIcon` gets the converted number as well.
    const isCheck = Number(stop.isCheck)
    // The truck is at the yard before the trip starts, so the trip's start time is not the time of that stop.
    const isYard = isCheck === stopKind.trailer || isCheck === stopKind.stand
    // The stop's own times go before those of the trip. If a stop has none and the trip has an ATD
    // of 06:30 and an ATA of 18:00, a warehouse shows 06:30 and a yard 18:00.
    const { field, date } = shownTime(
      [stop, ...stopSteps, 'DateComeEstimate'],
      [trip, ...when(!isYard, 'ATD' as const), 'ATA', 'ETD'],
    )
    const { COTOLocationStatusID: status } = stop
    return {
      key: stop.ID,
      icon: stopIcon({ ...stop, isCheck }),
      done: status === stopStatus.left,
      name: stop.LocationName,
      address: `${stop.LocationCode ?? ''} - ${kindOf(stop)}`,
      lines: [
        ...when(field === 'DateCome' && status === stopStatus.arrived, { text: text('DetailMasterCome') }),
        ...when(field === 'DateLeave' && status === stopStatus.left, { text: text('DetailMasterLeave') }),
        ...when(date, { text: expected(field, `${dates.toDMY(date)} ${text('Time')} ${dates.toHM(date)}`) }),
        ...when(stop.IsCustomerConfirmed, { text: 'Đã xác nhận nhận hàng' }),
      ],
    }
  })

/** The icons of the stops, by their `TypeID`, which starts at 1. */
const icons: MarkerIcon[] = [
  'NewEmpty',
  'NewGet',
  'NewDelivery',
  'NewStart',
  'NewEnd',
  'NewRomoocGet',
  'NewRomoocReturn',
  'NewSeaport',
  'NewSeaport',
  'NewStock',
  'NewStock',
  'NewDepot',
  'NewDepot',
  'NewEmptyInspection',
  'NewEmptyBreak',
  'NewEmptyDown',
]

/**
 * A `TypeID` of '14' reads index 13, `NewEmptyInspection`. A missing number, or one beyond the
 * list such as 99, falls back to `NewGet`.
 */
export const containerMapStops = ({ ListLocation }: CustomerCOTOMaster): MapStop[] =>
  ListLocation.map(stop => ({
    Lat: stop.Lat,
    Lng: stop.Lng,
    icon: icons[Number(stop.TypeID) - 1] ?? 'NewGet',
    color: containerStopColour(stop),
    info: stopInfo(stop, mapTime(stop), kindOf(stop)),
  }))
