import { stopKind, stopStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Trip } from './distribution.ts'
import { complete, driveToYard, hasStopsAhead } from './trip-course.ts'

/** What becomes of goods that are not delivered: nothing, or another delivery on this trip, from the stock, or by another vehicle. */
export type Instead = 'nothing' | 'sameTrip' | 'fromStock' | 'otherTrip'

const redelivery: Partial<Record<Instead, number>> = { sameTrip: 1, otherTrip: -4 }

function addStop(
  { ListLocation: stops }: Trip['record'],
  place: number,
  stop: DITOLocation,
  lines: DITOGroupProduct[],
) {
  const isOwed = ({ OrderID }: { OrderID: number }) => lines.some(line => line.OrderID === OrderID)
  const added = {
    ...stop,
    ID: Math.max(...stops.map(({ ID }) => ID)) + 1,
    ListPaymentDirect: stop.ListPaymentDirect?.filter(isOwed),
  }
  stops.splice(place, 0, added)
  stops.forEach((other, i) => (other.SortOrder = i + 1))
  for (const line of lines) line.OPSLocationID = added.ID
  return added
}

interface Agreed {
  orders?: number[]
  StandID?: number
  /** When the driver comes again. */
  DateFrom?: string
}

/** Ends the delivery of these orders, or of all, at a stop. The other orders get a stop of their own: answers its id. */
export function endDelivery(
  trip: Trip,
  stop: DITOLocation,
  instead: Instead,
  { orders, StandID, DateFrom = stop.DateComeEstimate as string }: Agreed = {},
): number | undefined {
  const { record } = trip
  const here = record.ListGroupProduct.filter(
    line => line.CATLocationToID === stop.LocationID && (!line.OPSLocationID || line.OPSLocationID === stop.ID),
  )
  const isMeant = ({ OrderID }: DITOGroupProduct) => !orders || orders.includes(OrderID)
  const ended = here.filter(isMeant)
  const others = here.filter(line => !isMeant(line) && !line.IsCancelDelivery)

  // Orders that were delivered here before need no new stop: the driver leaves this one as usual.
  const isLeft = others.length > 0 && others.every(line => line.DITOGroupProductStatusID === lineStatus.delivered)
  const next =
    others.length && !isLeft ? addStop(record, record.ListLocation.indexOf(stop) + 1, stop, others) : undefined
  if (instead === 'sameTrip')
    addStop(
      record,
      record.ListLocation.length,
      {
        ...stop,
        DITOLocationStatusID: stopStatus.planned,
        DateCome: null,
        DateComeEstimate: DateFrom,
        SortOrderReal: 0,
      },
      ended,
    )
  const isPutOff = instead !== 'nothing'
  for (const line of ended) {
    if (instead !== 'sameTrip')
      Object.assign(line, { IsCancelDelivery: true, IsRedelivery: isPutOff, CancelTypeID: isPutOff ? 1 : 0 })
    if (isPutOff) line.RescheduleCount = (line.RescheduleCount ?? 0) + 1
  }
  if (!isLeft)
    Object.assign(stop, {
      DITOLocationStatusID: stopStatus.cancelled,
      IsReturn: isPutOff,
      RedeliveryStatusID: redelivery[instead],
    })
  driveToYard(record, StandID)
  endIfOver(trip)
  return next?.ID
}

/** Cancels goods lines, and with them each stop that was only for these. */
export function cancelLines(trip: Trip, lines: DITOGroupProduct[]) {
  for (const line of lines) line.IsCancelDelivery = true
  const { ListLocation, ListGroupProduct } = trip.record
  for (const stop of ListLocation) {
    const stopLines = ListGroupProduct.filter(
      line =>
        stop.LocationID === (stop.LocationType === stopKind.pickUp ? line.CATLocationFromID : line.CATLocationToID),
    )
    if (
      stopLines.length &&
      stopLines.every(line => line.IsCancelDelivery) &&
      stop.DITOLocationStatusID !== stopStatus.left
    )
      stop.DITOLocationStatusID = stopStatus.cancelled
  }
  endIfOver(trip)
}

/** The trip ends with its last stop. */
function endIfOver(trip: Trip) {
  if (!hasStopsAhead(trip)) complete({ trip })
}
