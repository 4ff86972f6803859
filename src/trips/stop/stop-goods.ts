import { redelivery, stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { groupBy } from '@/services/values'
import { isCancelledDelivery, isRedelivery } from './stop-status'

/** Whether a goods line goes to this stop. A line names its place, and may name one of several stops there. */
export const goesTo = (stop: DITOLocation) => (line: DITOGroupProduct) =>
  line.CATLocationToID === stop.LocationID && (!line.OPSLocationID || line.OPSLocationID === stop.ID)

/** The goods lines that are picked up or delivered at a stop. */
export function stopGoods({ ListGroupProduct: lines }: DITOMaster, stop: DITOLocation): DITOGroupProduct[] {
  if (stop.LocationType === stopKind.pickUp) return lines.filter(line => line.CATLocationFromID === stop.LocationID)
  if (stop.LocationType !== stopKind.delivery) return []
  // What is delivered later on the same day is not cancelled.
  const wantsCancelled =
    isCancelledDelivery(stop) || (isRedelivery(stop) && stop.RedeliveryStatusID !== redelivery.sameDay)
  return lines.filter(goesTo(stop)).filter(line => !!line.IsCancelDelivery === wantsCancelled)
}

/** Groups lines by product and unit. Each cancelled line stays by itself. */
export const byProduct = (lines: DITOGroupProduct[]) =>
  groupBy(lines, line => (line.IsCancelDelivery ? line : JSON.stringify([line.ProductCode, line.Unit])))
