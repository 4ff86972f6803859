import { redelivery, stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerDate } from '@/records/reply'
import { dates, toDate } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import { distinct, hasValueString, sum, when } from '@/services/values'
import { stopDate } from '@/trips/cards/times'
import type { CardLine } from '@/trips/cards/trip-card'
import { stopGoods } from '@/trips/stop/stop-goods'
import { isCancelledDelivery, isRedelivery } from '@/trips/stop/stop-status'

/** A delivery in the list that the driver sorts. The derived fields are sent to the server, too. */
interface SortedStop extends DITOLocation {
  DateLocation?: ServerDate
  IsCancelDelivery: boolean
  IsReDelivery: boolean
  IsReDeliveryInDay: boolean
  currentListGroupProduct: DITOGroupProduct[]
  Ton: string
  CBM: string
  Quantity: number
  numOrder: number
  IsOverETARequest: boolean
  IsEqualETARequest: boolean
  /** The vehicle's weight on arrival in tonnes, if it is more than the place allows. */
  RemainVehicleWeight?: number
  IsVehicleHeightExceed: boolean
}

/**
 * The deliveries whose order can be changed: on the road those not reached yet, before the start all that are not
 * fixed.
 */
export const movableStops = ({ ListLocation }: DITOMaster, isRunning: boolean) =>
  ListLocation.filter(
    stop =>
      stop.LocationType === stopKind.delivery &&
      (isRunning ? stop.DITOLocationStatusID === stopStatus.planned : !stop.IsSkipSort),
  )

/** Sorts stops by the IDs in `named`. All others follow. */
export function inOrder(stops: DITOLocation[], named: number[]): DITOLocation[] {
  const places = new Map(named.map((ID, i) => [ID, i]))
  const placeOf = ({ ID }: DITOLocation) => places.get(ID) ?? named.length
  return [...stops].sort((a, b) => placeOf(a) - placeOf(b))
}

/**
 * The stops with their derived fields. The weight depends on the order, since the vehicle gets lighter from stop to
 * stop.
 */
export function sortedStops(trip: DITOMaster, stops: DITOLocation[]): SortedStop[] {
  let weight = (trip.VehicleBaseWeight ?? 0) + sum(trip.ListGroupProduct, 'Ton')
  return stops.map(stop => {
    const { LocationGrossWeight: maxWeight, LocationVehicleMaxHeight: maxHeight, RedeliveryStatusID } = stop
    const lines = stopGoods(trip, stop)
    const Ton = sum(lines, 'Ton').toFixed(2)
    const sorted: SortedStop = {
      ...stop,
      DateLocation: stopDate(stop, trip),
      IsCancelDelivery: isCancelledDelivery(stop),
      IsReDelivery: isRedelivery(stop),
      IsReDeliveryInDay: isRedelivery(stop) && RedeliveryStatusID === redelivery.sameDay,
      currentListGroupProduct: lines,
      Ton,
      CBM: sum(lines, 'CBM').toFixed(2),
      Quantity: sum(lines, 'Quantity'),
      numOrder: distinct(lines.map(({ OrderID }) => OrderID)).length,
      IsOverETARequest: timeSince(stop.ETARequest) > 0,
      IsEqualETARequest: timeSince(stop.ETARequest) === 0,
      RemainVehicleWeight: maxWeight && weight > maxWeight ? weight : undefined,
      IsVehicleHeightExceed: !!maxHeight && !!trip.VehicleMaxHeight && trip.VehicleMaxHeight > maxHeight,
    }
    weight -= Number(Ton)
    return sorted
  })
}

/** How long a day has been over: above 0 after it, 0 on the day itself. Without a day `NaN`, which is neither. */
function timeSince(day?: ServerDate): number {
  const date = toDate(day)
  return date ? dates.getDate(new Date()).getTime() - dates.getDate(date).getTime() : NaN
}

/** The facts by which the driver decides about a stop's place. */
export function stopLines(stop: SortedStop, { IsQuillbert }: TenantSettings): CardLine[] {
  const { OpsNote, TotalQuantity, RemainVehicleWeight: weight, LocationVehicleMaxHeight: maxHeight } = stop
  const request = dates.toDMY(stop.ETARequest)
  return [
    ...when(OpsNote, { text: `Ghi chú: ${OpsNote}` }),
    { text: `Ngày dự kiến giao hàng: ${dates.toDMYHM(stop.DateLocation)}` },
    ...when(IsQuillbert && hasValueString(TotalQuantity), { text: `${grouped(TotalQuantity)} sản phẩm` }),
    ...when(IsQuillbert && stop.IsEqualETARequest, { text: `Sắp hết hạn PO: ${request}`, level: 3 }),
    ...when(IsQuillbert && stop.IsOverETARequest, { text: `Đã hết hạn PO: ${request}`, warning: true }),
    ...when(weight, { text: `Trọng tải xe và hàng còn lại: ${grouped(weight, 3)} tấn`, warning: true }),
    ...when(stop.IsVehicleHeightExceed, {
      text: `Chiều cao tối đa của điểm: ${maxHeight?.toFixed(1)} m`,
      warning: true,
    }),
  ]
}
