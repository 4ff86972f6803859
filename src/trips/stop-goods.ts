/*
 * Tells from a stop's kind, status and `IsReturn` how it stands, and picks the trip's goods lines
 * that belong to it. A cancelled delivery stop is either a cancelled delivery or a redelivery,
 * never both, and `stopGoods` builds on that split.
 */
import { stopKind, stopStatus, type DITOGroupProduct, type DITOLocation, type DITOMaster } from '@/records/distribution'

/** How a delivery that was not made ended. */
export const isCancelledDelivery = (stop: DITOLocation) => isCancelledAt(stop) && !stop.IsReturn
export const isRedelivery = (stop: DITOLocation) => isCancelledAt(stop) && !!stop.IsReturn
export const isRedeliveryInDay = (stop: DITOLocation) => isRedelivery(stop) && stop.RedeliveryStatusID === 1

const isCancelledAt = ({ LocationType, DITOLocationStatusID }: DITOLocation) =>
  LocationType === stopKind.delivery && DITOLocationStatusID === stopStatus.cancelled

/** Between arrival and departure. */
export const isOpen = ({ DITOLocationStatusID: status }: DITOLocation) => status >= stopStatus.arrived && status <= stopStatus.loaded
export const isFinished = ({ DITOLocationStatusID: status }: DITOLocation) => status === stopStatus.left || status === stopStatus.cancelled

/** The goods lines that are picked up or delivered at a stop. */
export function stopGoods({ ListGroupProduct: lines }: DITOMaster, stop: DITOLocation): DITOGroupProduct[] {
  if (stop.LocationType === stopKind.pickUp) return lines.filter(line => line.CATLocationFromID === stop.LocationID)
  if (stop.LocationType !== stopKind.delivery) return []
  // A redelivery with RedeliveryStatusID 1 gets the lines that are not cancelled, like an ordinary
  // delivery.
  const wantsCancelled = isCancelledDelivery(stop) || (isRedelivery(stop) && !isRedeliveryInDay(stop))
  // A line without OPSLocationID is matched by place alone, so two delivery stops at one place can
  // both show it.
  return lines.filter(line => line.CATLocationToID === stop.LocationID && (!line.OPSLocationID || line.OPSLocationID === stop.ID) && !!line.IsCancelDelivery === wantsCancelled)
}
