import { stopKind, stopStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Trip } from './distribution.ts'
import { complete, driveToYard, isOpen } from './trip-course.ts'

/** What becomes of goods that are not delivered: nothing, or another delivery on this trip, from the stock, or by another vehicle. */
export type Instead = 'nothing' | 'sameTrip' | 'fromStock' | 'otherTrip'

const redelivery: Partial<Record<Instead, number>> = { sameTrip: 1, otherTrip: -4 }

function addStop(
  { ListLocation: stops }: Trip['record'],
  place: number,
  stop: DITOLocation,
  lines: DITOGroupProduct[],
) {
  const added = { ...stop, ID: Math.max(...stops.map(({ ID }) => ID)) + 1 }
  stops.splice(place, 0, added)
  stops.forEach((other, i) => (other.SortOrder = i + 1))
  for (const line of lines) line.OPSLocationID = added.ID
  return added
}

/** Ends the delivery of these orders, or of all, at a stop. The others go on at a stop of their own: answers which. */
export function endDelivery(
  trip: Trip,
  stop: DITOLocation,
  instead: Instead,
  { orders, StandID }: { orders?: number[]; StandID?: number } = {},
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
      { ...stop, DITOLocationStatusID: stopStatus.planned, DateCome: null, SortOrderReal: 0 },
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

/** These goods are not carried. A stop where nothing is left to do is none any more. */
export function cancelLines(trip: Trip, lines: DITOGroupProduct[]) {
  for (const line of lines) line.IsCancelDelivery = true
  const { ListLocation, ListGroupProduct } = trip.record
  for (const stop of ListLocation) {
    const own = ListGroupProduct.filter(
      line =>
        stop.LocationID === (stop.LocationType === stopKind.pickUp ? line.CATLocationFromID : line.CATLocationToID),
    )
    if (own.length && own.every(line => line.IsCancelDelivery) && stop.DITOLocationStatusID !== stopStatus.left)
      stop.DITOLocationStatusID = stopStatus.cancelled
  }
  endIfOver(trip)
}

/** The trip ends with its last stop. */
function endIfOver(trip: Trip) {
  if (!trip.record.ListLocation.some(stop => stop.DITOLocationStatusID === stopStatus.planned || isOpen(stop)))
    complete({ trip })
}
