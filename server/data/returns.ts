/*
 * Records goods that come back on a trip in two ways: addReturns appends new lines to a list held
 * per trip, while returnWithinOrder writes quantities and reasons straight into the trip's own
 * goods lines.
 */
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { ReturnLine } from '../../src/records/return-line.ts'
import type { Trip } from './distribution.ts'

const returnsByTrip = new WeakMap<Trip, ReturnLine[]>()

/** What the driver takes back on a trip, line by line. */
export function returnsOf(trip: Trip): ReturnLine[] {
  if (!returnsByTrip.has(trip)) returnsByTrip.set(trip, [])
  return returnsByTrip.get(trip)!
}

export function addReturns(trip: Trip, CATLocationFromID: number | undefined, lines: ReturnLine[]) {
  const stored = returnsOf(trip)
  // The length is read before each push, so a trip with ID 42 that holds two lines numbers the
  // next one 42003.
  for (const line of lines)
    stored.push({
      ...line,
      ID: trip.record.ID * 1000 + stored.length + 1,
      CATLocationFromID,
      ReturnID: null,
      IsNew: undefined,
    })
}

/** The fields of a goods line that a return within its order sets. */
export type ReturnedLine = Pick<
  DITOGroupProduct,
  'ID' | 'QuantityReturn' | 'QuantityBBGN' | 'ReasonDeliveryID' | 'ReasonDeliveryNote'
>

export function returnWithinOrder(trip: Trip, returned: ReturnedLine[]) {
  for (const { ID, QuantityReturn, QuantityBBGN, ReasonDeliveryID, ReasonDeliveryNote } of returned) {
    const line = trip.record.ListGroupProduct.find(line => line.ID === ID)
    // A field absent from the input overwrites the old value with undefined; an unknown ID is
    // skipped.
    if (line) Object.assign(line, { QuantityReturn, QuantityBBGN, ReasonDeliveryID, ReasonDeliveryNote })
  }
}
