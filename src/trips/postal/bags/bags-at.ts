import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { bagStatus, type PostalBag } from '@/records/postal'
import { receiverOf } from '../bag-code'

export const listsOf = ({ ListBD10 }: DITOMaster) => (ListBD10 ?? []).filter(({ PackageType }) => !PackageType)
const formsOf = ({ ListBD10 }: DITOMaster) => (ListBD10 ?? []).filter(({ PackageType }) => PackageType)

/** The BD10 lists that have been scanned at a stop. One that names no stop belongs to every stop at its post office. */
export function listsAt(trip: DITOMaster, { ID, LocationID, LocationType }: DITOLocation): PostalBag[] {
  const isHere = (place?: number, stop?: number | null) => place === LocationID && (!stop || stop === ID)
  if (LocationType === stopKind.pickUp)
    return listsOf(trip).filter(bag => isHere(bag.LocationFromID, bag.ReferOPSLocationFromID))
  if (LocationType !== stopKind.delivery) return []
  return listsOf(trip).filter(
    bag => bag.StatusID === bagStatus.handedOver && isHere(bag.LocationToID, bag.ReferOPSLocationToID),
  )
}

/** The BD10 lists on board for one of these post offices. */
export const listsFor = (trip: DITOMaster, offices: (string | undefined)[]) =>
  listsOf(trip).filter(({ StatusID, Code }) => StatusID === bagStatus.onBoard && offices.includes(receiverOf(Code)))

/** The bags on forms of their own that have been scanned at a stop. */
export function formsAt(trip: DITOMaster, { ID, LocationType }: DITOLocation): PostalBag[] {
  if (LocationType === stopKind.pickUp) return formsOf(trip).filter(bag => bag.ReferOPSLocationFromID === ID)
  if (LocationType !== stopKind.delivery) return []
  return formsOf(trip).filter(bag => bag.StatusID === bagStatus.handedOver && bag.ReferOPSLocationToID === ID)
}

export const formsFor = (trip: DITOMaster, { LocationCode }: DITOLocation) =>
  formsOf(trip).filter(bag => bag.StatusID === bagStatus.onBoard && bag.LocationToCode === LocationCode)

/** The post offices that a stop serves, on the way out or on the way back. */
export const hubsOf = ({ ListLocationHub }: DITOMaster, { LocationID, IsReturn }: DITOLocation) =>
  (ListLocationHub ?? [])
    .filter(hub => hub.LocationParentID === LocationID && !!hub.IsReturn === !!IsReturn)
    .map(hub => hub.LocationHubCode)
