import { stopKind, stopStatus, stopType, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { keptOnBoard, lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import { handOver } from '@/records/warehouse'
import { isMobileLocationTypeAllowUpdate } from '@/trips/rules'
import { stopGoods } from '@/trips/stop/stop-goods'
import { isFinished } from '@/trips/stop/stop-status'
import type { AtStop, StopSession } from './stop-session'

/** What follows from trip, stop and settings: pure, so that no screen keeps a copy that can grow old. */

export const isPickUp = ({ stop }: AtStop) => stop.LocationType === stopKind.pickUp
export const isDelivery = ({ stop }: AtStop) => stop.LocationType === stopKind.delivery
export const statusOf = ({ stop }: AtStop) => stop.DITOLocationStatusID

/** The stand that the trip returns to. */
export const isReturnStand = ({ stop }: AtStop) => stop.TypeOfTOLocationID === stopType.returnStand

/** Whether the server allows an action here: "Redelivery", "CancelDelivery", … */
export const allows = ({ stop }: AtStop, ...keys: string[]) => keys.some(key => stop.ActionConfigs?.includes(key))

/** Whether an action goes to the dispatcher as a request instead of being carried out. */
export const needsRequest = (session: AtStop, key: string) => allows(session, `${key}_RequireRequest`)

export const mayRedeliver = (session: AtStop) =>
  isDelivery(session) && allows(session, 'Redelivery', 'ReturnDelivery', 'DeliveryFail')

/** An arrival can be taken back as long as nothing has been done at the stop. */
export const mayUndoArrival = ({ trip, stop }: AtStop) =>
  !!trip.IsMobileAllowUndoComeIn &&
  !stop.IsQuantityChanged &&
  !stop.IsBDScanned &&
  !stop.IsPODUploaded &&
  !stop.HasTrouble &&
  !!stop.IsDockRegisterCancel

/** Whether only one stop of the trip is still open: neither left nor cancelled. */
export const isLastLocationIncomplete = (stops: DITOLocation[]) => stops.filter(stop => !isFinished(stop)).length === 1

/** The papers of a delivery have to be photographed before the driver leaves. */
export const owesPhotos = (session: AtStop) =>
  isDelivery(session) && !!session.trip.IsMobilePODLocationLeave && !session.stop.IsPODUploaded

/** Whether this is the last unfinished stop, and only its departure is missing. */
export const isLastComplete = ({ trip, stop }: AtStop, isTimed = stop.IsMobileLoadingTime) =>
  trip.ListLocation.every(other => other.ID === stop.ID || isFinished(other)) &&
  stop.DITOLocationStatusID === (isTimed ? stopStatus.loaded : stopStatus.arrived)

/** Goods lines that a barcode has still to confirm, on board or as delivered. */
export const unscannedLines = ({ stop, lines }: AtStop) =>
  lines.filter(line => (stop.IsStock ? line.ConstraintBarCodeStatusID : line.ConstraintBarCodeDeliveryStatusID) === 1)

/** Goods lines that nobody has taken on board yet, or handed over. What has been cancelled stays where it is. */
export const unsettledLines = ({ stop, lines }: AtStop) =>
  lines.filter(
    ({ DITOGroupProductStatusID: status, IsCancelDelivery }) =>
      !IsCancelDelivery && status === (stop.IsStock ? lineStatus.waiting : lineStatus.picked),
  )

/** Whether the people who placed the orders, or sold them, can be called from here. */
export const showsContacts = ({ trip, stop, settings }: AtStop) =>
  !!settings.IsMobileTruckShowOrderGroupContact &&
  !!stop.ListContact?.length &&
  !!(trip.IsMobileUsingCustomerContactInformation || trip.IsMobileUsingContactOrder)

/** What the button of an inspection stand says: the task, or its result. */
export const hubStatusText = ({ stop: { HubStatusID } }: { stop: { HubStatusID?: number | null } }) =>
  HubStatusID ? `Kết quả kiểm hóa: ${HubStatusID === 1 ? 'Không đạt' : 'Đạt'}` : 'Cập nhật kết quả kiểm hóa'

/** Whether the driver may set the stop's coordinates where he stands. */
export function mayUpdatePosition({ trip, stop, tenant }: AtStop): boolean {
  if (tenant.IsQuillbert) return !!stop.IsAllowUpdatePosition && stop.DITOLocationStatusID <= stopStatus.planned
  const kindAllowed =
    isMobileLocationTypeAllowUpdate(trip.ListMobileLocationAllowUpdateTypeID, stop.TypeOfTOLocationID) &&
    isMobileLocationTypeAllowUpdate(trip.ListMobileLocationAllowUpdateSysTypeOfPartnerID, stop.SysTypeOfPartnerID)
  const isSet = (stop.Lat ?? 0) > 0 && (stop.Lng ?? 0) > 0
  return !!stop.IsAllowUpdatePosition || (!!trip.IsMobileLocationAllowUpdate && kindAllowed) || !isSet
}

/** Whether this delivery can be given up. Tenants may allow that for some customers. */
export function mayCancelOrder(session: AtStop): boolean {
  const { settings, lines } = session
  const isStarted = statusOf(session) > stopStatus.cancelled && statusOf(session) < stopStatus.left
  if (!isDelivery(session) || !isStarted || !settings.IsMobileTruckAllowCancelOrderConstraintCustomer) return false
  return !!settings.ListCustomerAllowCancelOrder?.some(({ CustomerID }) =>
    lines.some(line => line.CustomerID === CustomerID),
  )
}

/** The goods lines that count at a stop. Return orders made from one of them are not listed beside it. */
export function linesAt(trip: DITOMaster, stop: DITOLocation): DITOGroupProduct[] {
  const boundBy = (field: 'ReferOPSLocationFromID' | 'ReferOPSLocationToID') =>
    stopGoods(trip, stop).filter(line => !trip.IsNotMergeLocationTrip || line[field] === stop.ID)
  if (stop.LocationType === stopKind.pickUp)
    return boundBy('ReferOPSLocationFromID').filter(line => !line.IsCancelDelivery)
  const lines = boundBy('ReferOPSLocationToID')
  const returns = new Set(lines.flatMap(line => (line.IsCreateOrderReturn && line.OrderCodeReturn?.split(', ')) || []))
  return lines.filter(line => !returns.has(line.OrderCode ?? ''))
}

/** Whether the quantities at a pick-up are entered by delivery point. */
export const takesStockByDelivery = ({ trip }: StopSession) =>
  !!(trip.IsMobileTruckStockGetByDelivery || trip.IsMobileTruckStockGetByProductDelivery)

/** Whether the stop's page shows its orders one by one. */
export const namesOrders = ({ trip, settings }: StopSession) =>
  !!settings.IsMobileTruckShowListOrder ||
  !!trip.IsMobileTruckAllowDriverToConfirmCODByLineItem ||
  (!!trip.DitoGopInforToSetting?.length && !!trip.IsMobileTruckRunningShowDetailByOrder_InLocationTo)

/**
 * Whether cash is confirmed here, if any is owed. With one tenant the trip decides that, and only until everything has
 * been delivered.
 */
export function confirmsCOD({ trip, stop, lines, tenant }: AtStop): boolean {
  if (!tenant.Is7pk) return !!(stop.IsMobileTruckConfirmCODDelivery && stop.ListPaymentDirect?.length)
  const isOutstanding =
    stop.LocationType !== stopKind.delivery ||
    lines.some(line => line.DITOGroupProductStatusID !== lineStatus.delivered)
  return !!trip.IsMobileTruckConfirmCODDelivery && isOutstanding
}

/**
 * Whether goods at a scheduled pick-up are still to be checked: not confirmed by the driver, nor left on the vehicle
 * from before.
 */
export const needsCheckSO = ({ stop, lines }: AtStop) =>
  stop.ScheduleRun === 1 &&
  stop.DITOLocationStatusID === stopStatus.arrived &&
  !stop.IsMobileTruckConstraintDriverCheckSO &&
  lines.some(
    line =>
      !line.IsCancelDelivery &&
      line.StatusKeepInVehicleConfirmID !== keptOnBoard.agreed &&
      line.ConfirmStatusID !== handOver.byDriver,
  )

/** The places where a tenant may have products named instead of given by their codes. */
export type ProductView =
  | 'DetailTrip_Order'
  | 'RunningTrip_Location'
  | 'RunningTrip_InputTransfer'
  | 'RunningTrip_InputBBGN'
  | 'RunningTrip_InputReturn'
  | 'RunningTrip_ReturnSameOrder'
  | 'RunningTrip_ReturnOtherOrder'
  | 'RunningTrip_DriverConfirmPick'

/** Whether a view shows the names of products, not their codes. Trips that are over only show codes. */
export function namesProducts({ variant, settings }: StopSession, view: ProductView): boolean {
  const trip = {
    distribution_accept_detail: 'DetailTrip',
    distribution_running_detail: 'RunningTrip',
    distribution_ran_detail: undefined,
  }[variant]
  if (!settings.IsMobileTruckShowProductName || view.split('_')[0] !== trip) return false
  return !!settings.ListMobileTruckShowProductName?.some(({ ViewCode }) => ViewCode === view)
}
