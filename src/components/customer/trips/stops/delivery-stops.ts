/*
 * Turns the stops of a delivery trip into cards for the trip page and into markers for its map. A
 * card combines the time that `shownTime` picks with the stop's status, so a driver's confirmation
 * appears just when the two agree. Cancelled deliveries get warning lines from `undelivered`, and
 * tenant flags change the names, addresses and warnings.
 */
import { inLanguage, text, type TextKey } from '@/app/texts'
import type { MarkerColor } from '@/controls/map/pin'
import type { CustomerDITOLocation, CustomerDITOMaster } from '@/records/customer-trips'
import { redelivery, stopStatus, stopType } from '@/records/distribution'
import { dates } from '@/services/dates'
import { when } from '@/services/values'
import { shownTime, stopSteps } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import { stopInfo, type MapStop } from '@/trips/cards/trip-map'
import type { TripView } from '../trip-kinds'
import { mapTime, expected } from './stop-times'

const kinds: TextKey[] = [
  'StatusTruckLoadingwarehouse',
  'StatusTruckDeliverwarehouse',
  'StatusTruckFinishDepot',
  'StatusTruckStartingDepot',
]
const kindOf = ({ TypeOfLocationName }: CustomerDITOLocation) => inLanguage(TypeOfLocationName, kinds)

/** Whether the stop is the yard to which the truck returns. The server may send the number as a text. */
export const isStand = ({ TypeOfTOLocationID }: CustomerDITOLocation) =>
  Number(TypeOfTOLocationID) === stopType.returnStand

export const deliveryStops = ({ trip, tenant }: TripView<CustomerDITOMaster>): CardStop[] =>
  trip.ListLocation.map(stop => {
    const { DITOLocationStatusID: status, IsStock, IsCustomerConfirmed, IsCustomerStockConfirmed } = stop
    // The trip's times are a last resort. A stop without any time shows the trip's ATA, or failing
    // that its ETD, which `expected` then marks as an estimate.
    const { field, date } = shownTime([stop, ...stopSteps, 'DateComeEstimate'], [trip, 'ATA', 'ETD'])
    // A loading time also proves that the truck has come. With the status still at arrived, a
    // `LoadingStart` of 07:10 therefore gives the arrival line too; once the status has moved on,
    // the time stands alone.
    const hasCome = field === 'LoadingEnd' || field === 'LoadingStart' || field === 'DateCome'
    // The yard may be flagged as stock too, so it is excluded here to keep its own name.
    const isOurs = tenant.IsCorvanta && IsStock && !isStand(stop)
    return {
      key: stop.ID,
      kind: IsStock ? 'stock' : 'delivery',
      icon: isStand(stop) ? 'flag-o' : undefined,
      done: status === stopStatus.left,
      name: isOurs ? 'CÔNG TY TNHH CORVANTA (VIỆT NAM)' : stop.LocationName,
      address: tenant.IsCorvanta ? undefined : `${stop.LocationCode ?? ''} - ${kindOf(stop)}`,
      lines: [
        ...when(hasCome && status === stopStatus.arrived, { text: text('DetailMasterCome') }),
        ...when(field === 'DateLeave' && status === stopStatus.left, { text: text('DetailMasterLeave') }),
        ...undelivered(stop, tenant.IsQuillbert).map(text => ({ text, warning: true })),
        ...when(date, { text: expected(field, `${dates.toDMY(date)} ${dates.toHM(date)}`) }),
        ...when(IsCustomerConfirmed, { text: 'Đã xác nhận nhận hàng' }),
        ...when(IsCustomerStockConfirmed, { text: 'Đã xác nhận giao hàng' }),
      ],
    }
  })

/** What became of a delivery that was not made. */
function undelivered(stop: CustomerDITOLocation, tellsMore?: boolean): string[] {
  const { IsCancelDelivery, IsReturn, IsStock, DITOLocationStatusID: status, RedeliveryStatusID } = stop
  // Without `tellsMore` this is falsy, and a cancelled status alone gives no line;
  // `IsCancelDelivery` still does.
  const isUndelivered = tellsMore && !IsStock && !isStand(stop) && status === stopStatus.cancelled
  // The two lines do not exclude each other: a cancelled stop with both `IsCancelDelivery` and
  // `IsReturn` gets both. With `IsReturn` alone, the redelivery status chooses between a failed
  // delivery and a new appointment.
  return [
    ...when(IsCancelDelivery || (isUndelivered && !IsReturn), 'Hủy giao hàng'),
    ...when(
      isUndelivered && IsReturn,
      RedeliveryStatusID === redelivery.failed ? 'Giao hàng không thành công' : 'Đã hẹn giao',
    ),
  ]
}

function colourOf({ DITOLocationStatusID: status, IsStock }: CustomerDITOLocation): MarkerColor {
  if (status === stopStatus.left || status === stopStatus.cancelled) return 'deepblue'
  // The range relies on the status numbers rising from arrived to loaded. A status of 224 lies
  // within it and gives yellow, or brown for stock, while 222 lies outside and ends up orange.
  if (status >= stopStatus.arrived && status <= stopStatus.loaded) return IsStock ? 'brown' : 'yellow'
  return 'orange'
}

export const deliveryMapStops = ({ ListLocation }: CustomerDITOMaster): MapStop[] =>
  ListLocation.map(stop => ({
    Lat: stop.Lat,
    Lng: stop.Lng,
    icon: stop.IsStock ? 'NewGet' : 'NewDelivery',
    color: colourOf(stop),
    info: stopInfo(stop, mapTime(stop), kindOf(stop)),
  }))
