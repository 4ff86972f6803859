import type { COTOContainer, COTOGroupProduct, COTOLocation, COTOMaster } from '@/records/container'
import { distinct, distinctByField } from '@/services/values'
import { isHub } from './stop-kinds'

/** A container as a stop shows it. */
export interface StopContainer extends COTOContainer {
  /** The container's number in the list, from 1. */
  STTCont: number
  /** Its goods that are loaded or delivered at the stop. */
  lines: COTOGroupProduct[]
}

type Trip = Pick<COTOMaster, 'ListContainer' | 'ListGroupProduct'>

/** The goods lines that come from a place or go there. */
const linesAt = ({ ListGroupProduct: lines }: Trip, { LocationID }: COTOLocation) =>
  lines.filter(line => line.LocationFromID === LocationID || line.LocationToID === LocationID)

/** The containers that are themselves handled at a stop, apart from their goods. */
export function containersByPlace(
  { ListContainer: containers }: Pick<Trip, 'ListContainer'>,
  stop: COTOLocation,
): COTOContainer[] {
  const places = ({ LocationFromID, LocationToID, LocationDepotID, LocationDepotReturnID }: COTOContainer) => [
    LocationFromID,
    LocationToID,
    LocationDepotID,
    LocationDepotReturnID,
  ]
  return containers.filter(
    container => isHub(stop) || container.IsContSwapped || places(container).includes(stop.LocationID),
  )
}

/** All containers that a stop concerns: those that are handled there, and those whose goods are. */
export function containersAt(trip: Trip, stop: COTOLocation): StopContainer[] {
  const lines = linesAt(trip, stop)
  const carriers = distinct(lines.map(line => line.OPSContainerID)).flatMap(
    id => trip.ListContainer.find(({ ID }) => ID === id) ?? [],
  )
  return numbered(distinctByField([...containersByPlace(trip, stop), ...carriers], 'ID'), lines)
}

export const numbered = (containers: COTOContainer[], lines: COTOGroupProduct[]): StopContainer[] =>
  containers.map((container, i) => ({
    ...container,
    STTCont: i + 1,
    lines: lines.filter(line => line.OPSContainerID === container.ID),
  }))
