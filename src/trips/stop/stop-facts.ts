import { lineStatus, stopKind, stopStatus, type DITOGroupProduct, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { dates, toDate } from '@/services/dates'
import { isMobileLocationTypeAllowUpdate } from '../rules'
import { isFinished, stopGoods } from '../stop-goods'
import type { AtStop, StopSession } from './stop-session'

/** What follows from trip, stop and settings: pure, so that no screen keeps a copy that can grow old. */

export const isPickUp = ({ stop }: AtStop) => stop.LocationType === stopKind.pickUp
export const isDelivery = ({ stop }: AtStop) => stop.LocationType === stopKind.delivery
export const statusOf = ({ stop }: AtStop) => stop.DITOLocationStatusID

/** The stand that the trip returns to. */
export const isReturnStand = ({ stop }: AtStop) => stop.TypeOfTOLocationID === 666

/** Whether the server allows an action here: "Redelivery", "CancelDelivery", … */
export const allows = ({ stop }: AtStop, ...keys: string[]) => keys.some(key => stop.ActionConfigs?.includes(key))

/** Whether an action goes to the dispatcher as a request instead of being carried out. */
export const needsRequest = (session: AtStop, key: string) => allows(session, `${key}_RequireRequest`)

export const mayRedeliver = (session: AtStop) => isDelivery(session) && allows(session, 'Redelivery', 'ReturnDelivery', 'DeliveryFail')

/** An arrival can be taken back as long as nothing has been done at the stop. */
export const mayUndoArrival = ({ trip, stop }: AtStop) =>
  !!trip.IsMobileAllowUndoComeIn && !stop.IsQuantityChanged && !stop.IsBDScanned && !stop.IsPODUploaded && !stop.HasTrouble && !!stop.IsDockRegisterCancel

/** One stop of the trip is neither left nor cancelled. */
export const isLastLocationIncomplete = (stops: DITOLocation[]) => stops.filter(stop => !isFinished(stop)).length === 1

/** The last unfinished stop, before its last step. */
export const isLastComplete = ({ trip, stop }: AtStop) =>
  trip.ListLocation.every(other => other.ID === stop.ID || isFinished(other)) && stop.DITOLocationStatusID === (stop.IsMobileLoadingTime ? stopStatus.loaded : stopStatus.arrived)

/** When something last happened at a stop. */
const lastStepDate = ({ stop }: AtStop) => stop.DateLeave || stop.LoadingEnd || stop.LoadingStart || stop.DateCome

/** What a stop shows as its time: the last thing that happened there, else what is planned. */
export const shownDate = (session: AtStop) => lastStepDate(session) || session.stop.DateComeEstimate || session.trip.ETD

/** The planned arrival is near, or past. */
export function warnsOfTime(session: AtStop): boolean {
  const { trip, stop } = session
  const planned = lastStepDate(session) ? undefined : toDate(stop.DateComeEstimate)
  return !!trip.IsMobileWarningEstimateTime && !!planned && Date.now() >= dates.addHour(planned, -(trip.MobileWarningEstimateTime ?? 0)).getTime()
}

/** The people who placed the orders, or sold them, can be called from here. */
export const showsContacts = ({ trip, stop, settings }: AtStop) =>
  !!(trip.IsMobileUsingCustomerContactInformation || trip.IsMobileUsingContactOrder) && !!stop.ListContact?.length && !!settings.IsMobileTruckShowOrderGroupContact

/** What the button of an inspection stand says: the task, or its result. */
export const hubStatusText = ({ stop: { HubStatusID } }: AtStop) =>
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

/** A tenant may let some customers' deliveries be given up. */
export const mayCancelOrder = (session: AtStop) => {
  const { settings, lines } = session
  const customers = settings.IsMobileTruckAllowCancelOrderConstraintCustomer ? (settings.ListCustomerAllowCancelOrder ?? []) : []
  const status = statusOf(session)
  return isDelivery(session) && status > stopStatus.cancelled && status < stopStatus.left && customers.some(({ CustomerID }) => lines.some(line => line.CustomerID === CustomerID))
}

/** The goods lines that count at a stop. Return orders made from one of them are not listed beside it. */
export function linesAt(trip: DITOMaster, stop: DITOLocation): DITOGroupProduct[] {
  const picksUp = stop.LocationType === stopKind.pickUp
  const isHere = (line: DITOGroupProduct) => !trip.IsNotMergeLocationTrip || (picksUp ? line.ReferOPSLocationFromID : line.ReferOPSLocationToID) === stop.ID
  const lines = stopGoods(trip, stop).filter(line => isHere(line) && !(picksUp && line.IsCancelDelivery))
  const returns = new Set(lines.flatMap(line => (line.IsCreateOrderReturn && line.OrderCodeReturn ? line.OrderCodeReturn.split(', ') : [])))
  return picksUp ? lines : lines.filter(line => !returns.has(line.OrderCode ?? ''))
}

/** Cash is confirmed here. One tenant decides that for the whole trip, and only until everything has been delivered. */
export function confirmsCOD({ trip, stop, lines, tenant }: AtStop): boolean {
  if (!tenant.Is7pk) return !!stop.IsMobileTruckConfirmCODDelivery
  return !!trip.IsMobileTruckConfirmCODDelivery && (stop.LocationType !== stopKind.delivery || lines.some(line => line.DITOGroupProductStatusID !== lineStatus.delivered))
}

/** Goods at a scheduled pick-up that nobody has released or kept on the vehicle yet. */
export const needsCheckSO = ({ stop, lines }: AtStop) =>
  stop.ScheduleRun === 1 && stop.DITOLocationStatusID === stopStatus.arrived && !stop.IsMobileTruckConstraintDriverCheckSO &&
  lines.some(line => line.StatusKeepInVehicleConfirmID !== 3 && line.ConfirmStatusID !== 2)

/** The places where a tenant may have products named instead of given by their codes. */
export type ProductView =
  | 'DetailTrip_Order' | 'RunningTrip_Location' | 'RunningTrip_InputTransfer' | 'RunningTrip_InputBBGN' | 'RunningTrip_InputReturn'
  | 'RunningTrip_ReturnSameOrder' | 'RunningTrip_ReturnOtherOrder' | 'RunningTrip_DriverConfirmPick'

/** The views of a trip that is over go by the codes. */
export function namesProducts({ variant, settings }: StopSession, view: ProductView): boolean {
  const trip = { distribution_accept_detail: 'DetailTrip', distribution_running_detail: 'RunningTrip', distribution_ran_detail: undefined }[variant]
  return !!settings.IsMobileTruckShowProductName && view.split('_')[0] === trip && !!settings.ListMobileTruckShowProductName?.some(({ ViewCode }) => ViewCode === view)
}
