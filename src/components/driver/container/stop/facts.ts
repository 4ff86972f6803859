import { stopStatus, stopType, type COTOGroupProduct } from '@/records/container'
import { checkIsMobileConstraintKM, isMobileLocationTypeAllowUpdate } from '@/trips/rules'
import { isLeft } from '@/trips/container/stop-words'
import type { AtContainerStop, ContainerSession } from './container-kind'
import { isInspectionStand, isStock } from './stop-kinds'

/** What follows from trip, stop and settings. */

export const statusOf = ({ stop }: AtContainerStop) => stop.COTOLocationStatusID
export const hasArrived = (session: AtContainerStop) => statusOf(session) > stopStatus.planned

/**
 * Whether the departure is the next step. With gates, or with timed loading, it follows the loading, else the arrival.
 */
const isReadyToLeave = ({ stop, settings }: AtContainerStop) =>
  stop.COTOLocationStatusID ===
  (stop.IsMobileTime || (settings.IsMobileLoadingTime && stop.IsMobileLoadingTime)
    ? stopStatus.loaded
    : stopStatus.arrived)

/** Whether the next step is the last one of the trip. */
export const isLastComplete = (session: AtContainerStop) =>
  session.trip.ListLocation.every(other => other.ID === session.stop.ID || isLeft(other)) && isReadyToLeave(session)

/** Whether the stop can be left: with timed loading, only once that has ended. */
export function mayLeave({ stop }: AtContainerStop): boolean {
  const { COTOLocationStatusID: status, IsMobileLoadingTime } = stop
  return IsMobileLoadingTime
    ? status === stopStatus.loaded
    : status >= stopStatus.arrived && status <= stopStatus.loaded
}

/** A stop without coordinates can always be given some. */
export function mayUpdatePosition({ trip, stop }: AtContainerStop): boolean {
  const isAllowed =
    trip.IsMobileLocationAllowUpdate &&
    isMobileLocationTypeAllowUpdate(trip.ListMobileLocationAllowUpdateTypeID ?? undefined, stop.TypeOfTOLocationID) &&
    isMobileLocationTypeAllowUpdate(
      trip.ListMobileLocationAllowUpdateSysTypeOfPartnerID ?? undefined,
      stop.SysTypeOfPartnerID ?? undefined,
    )
  return !!isAllowed || !stop.Lat || !stop.Lng
}

export const demandsKM = ({ trip, settings }: Pick<ContainerSession, 'trip' | 'settings'>) =>
  checkIsMobileConstraintKM(trip, settings)

/** The driver enters real tons only where goods are delivered. */
export const countsTons = ({ trip, stop }: AtContainerStop) =>
  !!trip.IsTruckNotTonBBGN && trip.ListGroupProduct.some(line => line.LocationToID === stop.LocationID)

/** Some ports and depots want the containers themselves on photos. */
export const photographsContainers = ({ trip, stop }: AtContainerStop) =>
  !!trip.IsMobileContAllowLocationEmptyPODFile && stop.TypeOfTOLocationID === stopType.emptyWithPhotos

/** Whether a container that needs its number has none yet. */
export const lacksNumber = ({ containers }: Pick<ContainerSession, 'containers'>) =>
  containers.some(({ IsContFloor, ContainerNo }) => !IsContFloor && !ContainerNo?.trim())

/** Whether the server allows an action here. */
export const allows = ({ stop }: AtContainerStop, key: string) => !!stop.ActionConfigs?.includes(key)

/** 1 stands for a trailer that nobody has entered yet. */
export const hasTrailer = ({ trip }: ContainerSession) => (trip.RomoocID || 1) !== 1

// Goods that are scanned

const scanOf = (line: COTOGroupProduct, stock: boolean) =>
  stock ? line.ConstraintBarCodeStatusID : line.ConstraintBarCodeDeliveryStatusID

/**
 * The goods lines that are loaded at the stop (`stock`), or delivered there. Those of another stop at the same place are
 * left out: the scanner does not list them here.
 */
const goodsAt = ({ trip, stop }: AtContainerStop, stock: boolean) =>
  trip.ListGroupProduct.filter(line => {
    const [placeID, stopID] = stock
      ? [line.CATLocationFromID ?? line.LocationFromID, line.ReferOPSLocationFromID]
      : [line.CATLocationToID ?? line.LocationToID, line.ReferOPSLocationToID]
    const isOfOther = trip.IsNotMergeLocationTrip && stopID !== stop.ID
    return placeID === stop.LocationID && !isOfOther
  })

export function mayScan(session: AtContainerStop, stock: boolean): boolean {
  const { trip, stop } = session
  if (!hasArrived(session) || isLeft(stop) || !goodsAt(session, stock).some(line => scanOf(line, stock) !== 0))
    return false
  return !!(stock ? trip.IsMobileContUsingBarcode : trip.IsMobileContUsingBarcodeToDelivery)
}

/** Goods that are loaded at a stop, or delivered there, and are not confirmed yet. */
export interface Unscanned {
  isStock: boolean
  lines: COTOGroupProduct[]
}

/**
 * Goods that have to be scanned before the driver leaves. An inspection stand may have both kinds: loaded goods come
 * first.
 */
export function unscannedGoods(session: AtContainerStop): Unscanned | undefined {
  const { trip, stop } = session
  if (!trip.IsMobileContUsingBarcode) return undefined
  const asked = (stock: boolean) =>
    stock
      ? trip.IsMobileContScanBarcodeBeforeLeaveLocationStock
      : trip.IsMobileContScanBarcodeBeforeLeaveLocationDelivery
  return (isInspectionStand(stop) ? [true, false] : [isStock(stop)])
    .filter(asked)
    .map(stock => ({ isStock: stock, lines: goodsAt(session, stock).filter(line => scanOf(line, stock) === 1) }))
    .find(({ lines }) => lines.length)
}
